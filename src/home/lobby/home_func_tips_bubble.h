#pragma once

#include "ui/bubbles/tips_bubble.h"

namespace racer::home {

// What the home offers beside its tabs, as a list in a bubble: "home/func_menu".
class HomeFuncTipsBubble : public engine::Component {
 public:
  void Show() { bubble->ShowTips(bubblePos->GetTransform()); }
  void OnFuncEntryClick();
  void OnRankClick();
  void OnFriendsClick();

 private:
  engine::Ref<ui::TipsBubbleBase> bubble;
  engine::Ref<engine::SceneObject> bubblePos;  // what it points at

  BOOST_DESCRIBE_CLASS(HomeFuncTipsBubble, (Component),
                       (Show, OnFuncEntryClick, OnRankClick, OnFriendsClick), (),
                       (bubble, bubblePos))
};

}  // namespace racer::home
