#pragma once

#include "net/config/player_records.h"
#include "ui/bubbles/tips_bubble.h"

namespace racer::ui {
class HomePanelBase;
}

namespace racer::home {

// A bubble with a menu of shortcuts from the lobby. Available once the rankings are unlocked.
// Template: home/func_menu.
class HomeFuncTipsBubble : public engine::Component {
 public:
  void Show() { bubble->ShowTips(bubblePos->GetTransform()); }
  void OnFuncEntryClick();
  void OnRankClick();
  void OnFriendsClick();

 private:
  ui::HomePanelBase* GoTo(net::ModuleType tab);

  engine::Ref<ui::TipsBubbleBase> bubble;
  engine::Ref<engine::SceneObject> bubblePos;  // what the bubble points at

  BOOST_DESCRIBE_CLASS(HomeFuncTipsBubble, (Component),
                       (Show, OnFuncEntryClick, OnRankClick, OnFriendsClick), (),
                       (bubble, bubblePos))
};

}  // namespace racer::home
