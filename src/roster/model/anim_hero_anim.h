#pragma once

#include <string>

#include "engine/animation/animator.h"
#include "engine/task/task.h"

namespace racer::roster {

class ISoldierRunBase;

// Plays the states of an athlete's model, one operation for each.
class AnimHeroAnim : public engine::Component {
 public:
  ISoldierRunBase* IRunBase = nullptr;  // the model, on the same object

  void Idle();  // and another pose every few seconds
  void IdleA();
  void IdleB() { Play("Idle_b", 1, "Idle"); }
  void IdleC() { Play("Idle_c", 1, "Idle"); }
  void IdleD() { Play("Idle_d", 1, "Idle"); }
  void IdleE() { Play("Idle_e", 1, "Idle"); }
  void IdleF() { Play("Idle_f", 1, "Idle"); }
  void Run();     // as fast as the athlete runs
  void Sprint();  // as fast as it ran before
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

  // Cross-fades of a part of the state's length.
  void CrossFadeToSit(float transition) { CrossFade("Sit", transition); }
  void CrossFadeToIdle(float transition) { CrossFade("Idle", transition); }
  // Follows the run speed, in the states that do.
  void UpdateAnimatorSpeed();
  void UpdateAnimSpeed(float speed);
  float GetAnimatorSpeed() const;

  // Changes the idle pose every few seconds.
  void StartRandomIdleCoroutine();
  void StopRandomIdleCoroutine();
  void RandomIdle();
  void RandomPunch();
  // Winces, and stands idle again.
  void ImpactIdle();

  // When the model comes from its pool, and when it goes back.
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
  engine::StateKey currentKey;  // the kind of state asked for last; all idle poses are one kind
  bool lockAnimatorSpeed = false;
  engine::TaskId autoRandomIdle = 0, impactIdle = 0;

  BOOST_DESCRIBE_CLASS(AnimHeroAnim, (Component), (), (), ())
};

}  // namespace racer::roster
