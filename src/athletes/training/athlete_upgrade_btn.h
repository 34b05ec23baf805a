#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "core/items/reward_data.h"
#include "engine/scene/transform.h"
#include "engine/tween/tween.h"
#include "engine/ui/pointer_events.h"

namespace racer::roster {
struct AthleteInfo;
}  // namespace racer::roster
namespace racer::economy {
struct EventBalanceChanged;
}
namespace racer::engine {
class Icon;
class Text;
}  // namespace racer::engine

namespace racer::athletes {

// The cost of the next level, or a note that there is none. Items that the player lacks are red.
class AthleteUpgradeItem : public engine::Component {
 public:
  void Setup(const roster::AthleteInfo& athlete);

  void OnCreated() override;

 private:
  void OnBalance(const economy::EventBalanceChanged&) { ShowCosts(); }
  void ShowCosts();

  engine::Ref<engine::SceneObject> costView, maxView;
  std::vector<engine::Ref<engine::Icon>> costIcons;
  std::vector<engine::Ref<engine::Text>> costTexts;
  engine::Color warningColor;
  std::vector<core::RewardData> costs;

  BOOST_DESCRIBE_CLASS(AthleteUpgradeItem, (Component), (), (),
                       (costView, maxView, costIcons, costTexts, warningColor))
};

// Trains an athlete: one level per tap, or level after level during a long press. In a long press,
// each level is requested when the one before has been shown, so the owner must call
// LongNextClick() then. The template binds an AnimatedButton's OnPointDown and OnPointUp.
class AthleteUpgradeBtn : public engine::Component {
 public:
  // Requests a level from the server. `animScale` is the speed of the animations.
  std::function<void(float animScale)> onLvUpgrade;
  std::function<void()> onLongClick;  // called on a press, if the player can afford a level

  void Setup(std::function<void(float)> lvUpgrade, std::function<void()> longClickAction);
  void UpdateBtn(std::shared_ptr<const roster::AthleteInfo> info);
  // Returns whether a level was requested. `preLongClick` marks the first one of a long press.
  bool DoLvUpgrade(bool preLongClick);
  // Called when a level has been shown. Returns whether the next one was requested.
  bool LongNextClick();
  bool IsLongClick() const { return longClickNum > 0 || longClick; }
  // Whether the button is pressed, or a long press is in progress.
  bool IsPressed() const { return click || longClick; }
  void OnLongClick();
  void StopLongClick() { click = longClick = false; }
  // Ends a long press. Called when no further level will arrive.
  void Cancel();
  // While locked, taps are ignored.
  void SetReqLock(bool lock) { reqLock = lock; }
  bool ResEnough() const;

  void PointDown();
  void PointUp();
  void OnUpdate() override;
  // Ends a long press, because the player must not buy levels without seeing them.
  void OnDisabled() override { StopLongClick(); }

 private:
  static constexpr float pressDurationTime = 0.3f;  // seconds until a press becomes a long press
  void OfferCost() const;

  engine::Ref<AthleteUpgradeItem> item;

  std::shared_ptr<const roster::AthleteInfo> athleteInfo;
  std::vector<core::RewardData> costList;  // of the next level
  bool click = false, longClick = false, reqLock = false;
  int longClickNum = 0;  // levels requested by this long press and not shown yet
  float downTime = 0;

  BOOST_DESCRIBE_CLASS(AthleteUpgradeBtn, (Component), (PointDown, PointUp), (), (item))
};

// Tells whether its object is pressed. Not used yet.
class PointerDownListener : public engine::Component,
                            public engine::PointerDownHandler,
                            public engine::PointerUpHandler {
 public:
  bool SelfDown = false;

  void OnPointerDown(engine::PointerEvent&) override { SelfDown = true; }
  void OnPointerUp(engine::PointerEvent&) override { SelfDown = false; }

 private:
  BOOST_DESCRIBE_CLASS(PointerDownListener, (Component), (), (), ())
};

// Makes the button pulse while the player can afford a level.
class AthleteUpgradeBtnAnim : public engine::Component {
 public:
  void BtnAni(const roster::AthleteInfo& info);
  void AnimKill() { btnAnim.Kill(); }

  void OnCreated() override { btnScale = GetTransform().GetLocalScale(); }
  void OnDestroyed() override { AnimKill(); }

 private:
  engine::Ref<AthleteUpgradeBtn> btn;
  engine::Vector3 btnScale{1};
  engine::Tween btnAnim;

  BOOST_DESCRIBE_CLASS(AthleteUpgradeBtnAnim, (Component), (), (), (btn))
};

}  // namespace racer::athletes
