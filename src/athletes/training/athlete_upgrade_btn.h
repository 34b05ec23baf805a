#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "core/items/reward_data.h"
#include "engine/scene/transform.h"
#include "engine/tween/tween.h"

namespace racer::roster {
struct AthleteInfo;
}  // namespace racer::roster
namespace racer::economy {
struct EventBalance;
}
namespace racer::engine {
class Icon;
class Text;
}  // namespace racer::engine

namespace racer::athletes {

// What the next level costs, or that there is none. What the player has too little of is red.
class AthleteUpgradeItem : public engine::Component {
 public:
  void Setup(const roster::AthleteInfo& athlete);

  void OnCreated() override;

 private:
  void OnBalance(const economy::EventBalance&) { ShowCosts(); }
  void ShowCosts();

  engine::Ref<engine::SceneObject> costView, maxView;
  std::vector<engine::Ref<engine::Icon>> costIcons;
  std::vector<engine::Ref<engine::Text>> costTexts;
  engine::Color warningColor;
  std::vector<core::RewardData> costs;

  BOOST_DESCRIBE_CLASS(AthleteUpgradeItem, (Component), (), (),
                       (costView, maxView, costIcons, costTexts, warningColor))
};

// Trains an athlete: one level for a tap, level after level while it is held. Each further level of
// a hold is asked for when the last one has been shown, so the owner calls LongNextClick then. Its
// template binds an AnimatedButton's OnPointDown and OnPointUp.
class AthleteUpgradeBtn : public engine::Component {
 public:
  // Asks the server for a level. The number is how much quicker the animations run.
  std::function<void(float animScale)> onLvUpgrade;
  std::function<void()> onLongClick;  // pressed, and there is enough to pay

  void Setup(std::function<void(float)> lvUpgrade, std::function<void()> longClickAction);
  void UpdateBtn(std::shared_ptr<const roster::AthleteInfo> info);
  // True when a level was asked for. `preLongClick` marks the first one of a hold.
  bool DoLvUpgrade(bool preLongClick);
  // The level has been shown; true when the next one was asked for.
  bool LongNextClick();
  bool IsLongClick() const { return longClickNum > 0 || longClick; }
  // A finger is on it, or was when a hold began.
  bool IsPressed() const { return click || longClick; }
  void OnLongClick();
  void StopLongClick() { click = longClick = false; }
  // No level comes any more: whatever was asked for is forgotten.
  void Cancel();
  // While it is locked a tap does nothing.
  void SetReqLock(bool lock) { reqLock = lock; }
  bool ResEnough() const;

  void PointDown();
  void PointUp();
  void OnUpdate() override;
  // Nobody buys levels that he does not see.
  void OnDisabled() override { StopLongClick(); }

 private:
  static constexpr float pressDurationTime = 0.3f;  // seconds until a press is a hold
  void OfferCost() const;

  engine::Ref<AthleteUpgradeItem> item;

  std::shared_ptr<const roster::AthleteInfo> athleteInfo;
  std::vector<core::RewardData> costList;  // of the next level
  bool click = false, longClick = false, reqLock = false;
  int longClickNum = 0;  // levels of this hold that have been asked for and not shown yet
  float downTime = 0;

  BOOST_DESCRIBE_CLASS(AthleteUpgradeBtn, (Component), (PointDown, PointUp), (), (item))
};

// Makes the button pulse while the player could use it.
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
