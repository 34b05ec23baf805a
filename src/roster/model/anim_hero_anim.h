#pragma once

#include <string>

#include "engine/animation/animator.h"
#include "engine/task/task.h"

namespace racer::roster {

class ISoldierRunBase;

// Plays the animation states of an athlete's model, with a method for each.
class AnimHeroAnim : public engine::Component {
 public:
  ISoldierRunBase* IRunBase = nullptr;  // the model, on the same object

  void Idle();  // changes the pose every few seconds
  void IdleA();
  void IdleB() { Play("Idle_b", 1, "Idle"); }
  void IdleC() { Play("Idle_c", 1, "Idle"); }
  void IdleD() { Play("Idle_d", 1, "Idle"); }
  void IdleE() { Play("Idle_e", 1, "Idle"); }
  void IdleF() { Play("Idle_f", 1, "Idle"); }
  void Run();     // at the athlete's run speed
  void Sprint();  // at the current speed
  void FinishMatch() { Play("FinishMatch"); }
  void PunchB() { Play("PunchB", PunchSpeed); }
  void PunchC() { Play("PunchC", PunchSpeed); }
  void BoxingIdle() { Play("BoxingIdle"); }
  void JumpRope() { Play("JumpRope"); }
  void JumpFall() { Play("JumpFall"); }
  void JumpFallRecover() { Play("JumpFallRecover"); }
  void PushUpDown() { Play("PushUpDown"); }
  void PushUpUp() { Play("PushUpUp"); }
  void PushUpFail() { Play("PushUpFail"); }
  void PushUpRecover() { Play("PushUpRecover"); }
  void PushUpIdle() { Play("PushUpIdle"); }
  void StretchIdle() { Play("StretchIdle"); }
  void Dance() { Play("Dance"); }
  void WeightIdleDown() { Play("WeightIdleDown"); }
  void WeightFall() { Play("WeightFall"); }
  void WeightFallRecover() { Play("WeightFallRecover"); }
  void WeightFromFloor() { Play("WeightFromFloor"); }
  void WeightDownToFloor() { Play("WeightDownToFloor"); }
  void Sleep() { Play("Sleep"); }
  void Read() { Play("Read"); }
  void ReadToIdea() { Play("ReadToIdea"); }
  void ExhaustedRun() { Play("ExhaustedRun"); }
  void Skill() { PlayAtRunSpeed("Skill"); }
  void SkillEnter() { PlayAtRunSpeed("SkillEnter"); }
  void SkillExit() { PlayAtRunSpeed("SkillExit"); }
  void Impact() { Play("Impact"); }
  void KnockOut() { Play("KnockOut"); }
  void KnockOutRecover() { Play("KnockOutRecover"); }
  void NormalEating() { Play("NormalEating"); }
  void EatingFavouriteFood() { Play("EatingFavouriteFood"); }
  void EatingLeastFavouriteFood() { Play("EatingLeastFavouriteFood"); }
  void RingsIdle() { Play("RingsIdle"); }
  void RingsActionA() { Play("RingsActionA"); }
  void RingsActionB() { Play("RingsActionB"); }
  void RingsActionC() { Play("RingsActionC"); }
  void RingsActionD() { Play("RingsActionD"); }
  void PlayingGames() { Play("PlayingGames"); }
  void FallA() { Play("FallA"); }
  void FallARecover() { Play("FallARecover"); }
  void Victory() { Play("Victory"); }
  void Lose() { Play("Lose"); }
  void RunHasExitTime() { Play("Run_HasExitTime"); }
  void Sit() { Play("Sit"); }
  // Any other state, by its name, at normal speed.
  void Play(engine::StateKey state) { Play(state, 1, state); }
  void PlayAtRunSpeed(engine::StateKey state);

  // `transition` is the length of the cross-fade, as a fraction of the state's length.
  void CrossFadeToSit(float transition) { CrossFade("Sit", transition); }
  void CrossFadeToIdle(float transition) { CrossFade("Idle", transition); }
  // Matches the animation speed to the run speed, in states that depend on it.
  void UpdateAnimatorSpeed();
  void UpdateAnimSpeed(float speed);
  float GetAnimatorSpeed() const;

  // Changes the idle pose every few seconds.
  void StartRandomIdleCoroutine();
  void StopRandomIdleCoroutine();
  void RandomIdle();
  void RandomPunch();
  // Plays the impact, then returns to idle.
  void ImpactIdle();

  // Called when the model is taken from its pool, and when it is returned.
  void StartAnimator();
  void StopAnimator();
  engine::Animator& GetAnimator() const { return *animator; }

  void OnCreated() override;

 private:
  static constexpr float PunchSpeed = 1.2f;

  void Play(engine::StateKey state, float speed) { Play(state, speed, state); }
  void Play(engine::StateKey state, float speed, engine::StateKey key);
  void CrossFade(engine::StateKey state, float transition);
  void AnimationCallBack(const std::string& animationEvent);
  engine::Task<> VaryIdle();
  engine::Task<> RecoverFromImpact();

  engine::Ref<engine::Animator> animator;
  engine::StateKey currentKey;  // last requested state; "Idle" for all idle poses
  bool lockAnimatorSpeed = false;
  engine::TaskId autoRandomIdle = 0, impactIdle = 0;

  BOOST_DESCRIBE_CLASS(AnimHeroAnim, (Component), (), (), ())
};

}  // namespace racer::roster
