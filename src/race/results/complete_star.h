#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/tween/tween.h"
#include "ui/pools/instantiate_pool.h"

namespace racer::engine {
class Image;
class Sprite;
class Text;
class VerticalLayout;
}  // namespace racer::engine

namespace racer::race {

class CompleteStarItem;

// A star and the condition for it.
struct CompleteStarVm {
  bool StarEnable = false;  // whether the star is earned
  engine::Ref<engine::Sprite> StarSprite;
  std::string DescTxt;
  bool NewStar = false;  // whether it was earned in this race
  std::function<void(CompleteStarItem&)> OnSetup;
};

class CompleteStarItem : public engine::Component {
 public:
  CompleteStarVm Vm;

  void Setup(const CompleteStarVm& vm);
  engine::RectTransform& GetStarRect() const { return *starRect; }

 private:
  engine::Ref<engine::Image> starImg, goalImg;  // the star once earned; the gray star until then
  engine::Ref<engine::RectTransform> starRect;
  engine::Ref<engine::Text> descText;

  BOOST_DESCRIBE_CLASS(CompleteStarItem, (Component), (), (),
                       (starImg, goalImg, starRect, descText))
};

// The stars of a race in its result: the rows slide in, then new stars pop up one by one.
class CompleteStarView : public engine::Component {
 public:
  void Setup(const std::vector<CompleteStarVm>& viewModels);
  engine::Tween ShowStarAnim();
  void OnDestroyed() override { animSeq.Kill(); }

 private:
  using Items = std::vector<CompleteStarItem*>;

  engine::Tween PlayItemShowAnim(const Items& items);
  engine::Tween PlayStarShowAnim(const Items& items);
  static void InitItemAnim(CompleteStarItem& item);
  static bool IsShowStarAnim(const CompleteStarVm& vm) { return vm.StarEnable && vm.NewStar; }

  engine::Ref<engine::VerticalLayout> layoutGroup;
  engine::Ref<engine::RectTransform> itemContent;
  engine::Ref<engine::SceneObject> starItemPre;  // a CompleteStarItem
  std::optional<ui::InstantiatePool<CompleteStarItem>> itemPool;
  engine::Tween animSeq;

  BOOST_DESCRIBE_CLASS(CompleteStarView, (Component), (), (),
                       (layoutGroup, itemContent, starItemPre))
};

}  // namespace racer::race
