#pragma once

#include "net/config/player_records.h"
#include "ui/bubbles/tips_bubble.h"

namespace racer::ui {
class HomePanelBase;
}

namespace racer::home {

// Ways out of the lobby as a list in a bubble: "home/func_menu". It is there once the rankings are
// open.
class HomeFuncTipsBubble : public engine::Component {
 public:
  void Show() { bubble->ShowTips(bubblePos->GetTransform()); }
  void OnFuncEntryClick();
  void OnRankClick();
  void OnFriendsClick();

 private:
  ui::HomePanelBase* GoTo(net::ModuleType tab);

  engine::Ref<ui::TipsBubbleBase> bubble;
  engine::Ref<engine::SceneObject> bubblePos;  // what it points at

  BOOST_DESCRIBE_CLASS(HomeFuncTipsBubble, (Component),
                       (Show, OnFuncEntryClick, OnRankClick, OnFriendsClick), (),
                       (bubble, bubblePos))
};

}  // namespace racer::home
