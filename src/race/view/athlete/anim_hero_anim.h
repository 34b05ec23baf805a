#pragma once

#include "engine/scene/scene_object.h"

namespace racer::race {

class ISoldierRunBase;

// Plays the states of an athlete's model, one operation for each.
class AnimHeroAnim : public engine::Component {
 public:
  ISoldierRunBase* IRunBase = nullptr;  // the model, on the same object tree

  void Idle();
  void IdleA();
  void IdleB();
  void IdleC();
  void IdleD();
  void IdleE();
  void IdleF();
  void Run();
  void FinishMatch();
  void Sprint();
  void PunchB();
  void PunchC();
  void BoxingIdle();
  void JumpRope();
  void JumpFall();
  void JumpFallRecover();
  void PushUpDown();
  void PushUpUp();
  void PushUpFail();
  void PushUpRecover();
  void PushUpIdle();
  void StretchIdle();
  void Dance();
  void WeightIdleDown();
  void WeightFall();
  void WeightFallRecover();
  void WeightFromFloor();
  void WeightDownToFloor();
  void Sleep();
  void Read();
  void ReadToIdea();
  void ExhaustedRun();
  void Skill();
  void SkillEnter();
  void SkillExit();
  void Impact();
  void KnockOut();
  void KnockOutRecover();
  void NormalEating();
  void EatingFavouriteFood();
  void EatingLeastFavouriteFood();
  void RingsIdle();
  void RingsActionA();
  void RingsActionB();
  void RingsActionC();
  void RingsActionD();
  void PlayingGames();
  void FallA();
  void FallARecover();
  void Victory();
  void Lose();
  void RunHasExitTime();
  void Sit();

  // Cross-fades of a part of the state's length.
  void CrossFadeToSit(float transition);
  void CrossFadeToIdle(float transition);
  // Follows the run speed where the state does.
  void UpdateAnimatorSpeed();
  void UpdateAnimSpeed(float speed);
  // Changes the idle pose every few seconds.
  void StartRandomIdleCoroutine();
  void StopRandomIdleCoroutine();
  void RandomIdle();
  void RandomPunch();
};

}  // namespace racer::race
