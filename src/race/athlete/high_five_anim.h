#pragma once

#include <functional>

#include "engine/animation/animator.h"
#include "engine/task/task.h"
#include "race/effects/base_effect.h"
#include "roster/model/soldier_run_base.h"

namespace racer::race {

// Offers the player a high five after a race, until they tap the hand. Added to an athlete's model
// for that time only.
class HighFiveAnim : public engine::Component {
 public:
  float radius = 100;    // of the area around the hand that can be tapped, in pixels
  float waiteCTime = 3;  // seconds between two invitations
  std::string effect = "HighFive_Flash_Star", tipEffect = "tipEffect";

  // Does nothing during a high five. `complete` runs after the athlete's cheer.
  void PlayHighFiveEnter(std::function<void()> complete);

  void OnUpdate() override;
  void OnLateUpdate() override;
  void OnDestroyed() override;

 private:
  enum class State { Default = 0, StartHighFive = 1, StartListen = 2 };

  void HighFiveA();
  void HighFiveC();
  void HighFiveD();
  void ShowTip();
  engine::Vector3 GetHandPosition() const;
  engine::Vector2 GetHandOnScreen() const;
  roster::AnimHeroAnim& GetAnim() const;
  engine::Animator& GetAnimator() const;

  std::function<void()> onComplete;
  engine::TaskId state2CCo = 0, tipEffDelayCo = 0;
  EffectHandle tipEff;
  State mState = State::Default;

  BOOST_DESCRIBE_CLASS(HighFiveAnim, (Component), (radius, waiteCTime, effect, tipEffect), (), ())
};

}  // namespace racer::race
