#pragma once

#include "engine/animation/animator.h"
#include "engine/text/text.h"
#include "engine/tween/tween.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/shape.h"
#include "progression/career_road/career_road_bg_vm.h"
#include "ui/widgets/wrapped_slider.h"

namespace racer::progression {

// A path for objects that fly across the interface.
struct BezierPathData {
  engine::Ref<engine::RectTransform> StartPoint;
  std::vector<engine::Ref<engine::RectTransform>> BezierPathList;  // two control points and the end
};
BOOST_DESCRIBE_STRUCT(BezierPathData, (), (StartPoint, BezierPathList))

// Flies trophies to the player's position on the road.
class CareerRoadTrophyAnim : public engine::Component {
 public:
  float GetAnimDuration() const { return animDuration; }
  void PlayAnim(std::int32_t trophyCount);
  // Vibrates five times within a second.
  void PlayVibrateSeq();

 private:
  void Fly(int number);

  engine::Ref<engine::SceneObject> animItemPre, trophyContent;
  std::vector<BezierPathData> bezierPath;
  std::int32_t minItemCount = 3, maxItemCount = 10;
  float itemInternal = 0.06f;  // seconds between two trophies
  float itemShowTime = 0.2f, itemHideTime = 0.2f, animDuration = 0.9f;

  BOOST_DESCRIBE_CLASS(CareerRoadTrophyAnim, (Component), (), (),
                       (animItemPre, trophyContent, bezierPath, minItemCount, maxItemCount,
                        itemInternal, itemShowTime, itemHideTime, animDuration))
};

// The player's progress: the golden part of the track, with an athlete at its end.
class CareerRoadBgSlider : public engine::Component {
 public:
  void Setup(const CareerRoadBgVm& vm);
  void SetExp(std::int32_t exp);
  // Animates from the shown count to `exp`. If they are equal, does nothing and does not call
  // `onComplete`.
  void SmoothScrollTo(std::int32_t exp, float animDelay, float duration,
                      std::function<void()> onComplete);

 private:
  void ShowValue(float value);
  void ShowExp(std::int32_t exp);

  engine::Ref<ui::WrappedSlider> slider;
  engine::Ref<engine::RectTransform> runner;  // drawn in front of the rows
  // Both show the trophies: one next to the athlete, the other at a fixed place on the screen.
  engine::Ref<engine::Text> expText, countText;
  engine::Ref<CareerRoadTrophyAnim> trophyAnim;
  engine::Ref<engine::Animator> figure;
  std::int32_t currentExp = 0;
  CareerRoadBgVm roadBgVm;
  engine::Tween sliderAnimSeq;

  BOOST_DESCRIBE_CLASS(CareerRoadBgSlider, (Component), (), (),
                       (slider, runner, expText, countText, trophyAnim, figure))
};

// The background behind the road's rows and the track in front of them. Both scroll with the list.
class CareerRoadBg : public engine::Component {
 public:
  static constexpr int executionOrder = 2;  // updates after the list has scrolled

  CareerRoadBgSlider& GetBgSlider() const { return *bgSlider; }
  void Setup(const CareerRoadBgVm& vm);

  void OnLateUpdate() override;

 private:
  engine::Ref<engine::RectTransform> listContent, frontRect;
  engine::Ref<engine::SceneObject> itemRoot;
  engine::Ref<engine::SceneObject> itemPre;  // a band of color
  engine::Ref<CareerRoadBgSlider> bgSlider;

  BOOST_DESCRIBE_CLASS(CareerRoadBg, (Component), (), (),
                       (listContent, frontRect, itemRoot, itemPre, bgSlider))
};

}  // namespace racer::progression
