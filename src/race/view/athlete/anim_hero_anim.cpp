// Bodies to come.
#pragma GCC diagnostic ignored "-Wunused-parameter"
#include "race/view/athlete/anim_hero_anim.h"

namespace racer::race {

void AnimHeroAnim::Idle() {}
void AnimHeroAnim::IdleA() {}
void AnimHeroAnim::IdleB() {}
void AnimHeroAnim::IdleC() {}
void AnimHeroAnim::IdleD() {}
void AnimHeroAnim::IdleE() {}
void AnimHeroAnim::IdleF() {}
void AnimHeroAnim::Run() {}
void AnimHeroAnim::FinishMatch() {}
void AnimHeroAnim::Sprint() {}
void AnimHeroAnim::PunchB() {}
void AnimHeroAnim::PunchC() {}
void AnimHeroAnim::BoxingIdle() {}
void AnimHeroAnim::JumpRope() {}
void AnimHeroAnim::JumpFall() {}
void AnimHeroAnim::JumpFallRecover() {}
void AnimHeroAnim::PushUpDown() {}
void AnimHeroAnim::PushUpUp() {}
void AnimHeroAnim::PushUpFail() {}
void AnimHeroAnim::PushUpRecover() {}
void AnimHeroAnim::PushUpIdle() {}
void AnimHeroAnim::StretchIdle() {}
void AnimHeroAnim::Dance() {}
void AnimHeroAnim::WeightIdleDown() {}
void AnimHeroAnim::WeightFall() {}
void AnimHeroAnim::WeightFallRecover() {}
void AnimHeroAnim::WeightFromFloor() {}
void AnimHeroAnim::WeightDownToFloor() {}
void AnimHeroAnim::Sleep() {}
void AnimHeroAnim::Read() {}
void AnimHeroAnim::ReadToIdea() {}
void AnimHeroAnim::ExhaustedRun() {}
void AnimHeroAnim::Skill() {}
void AnimHeroAnim::SkillEnter() {}
void AnimHeroAnim::SkillExit() {}
void AnimHeroAnim::Impact() {}
void AnimHeroAnim::KnockOut() {}
void AnimHeroAnim::KnockOutRecover() {}
void AnimHeroAnim::NormalEating() {}
void AnimHeroAnim::EatingFavouriteFood() {}
void AnimHeroAnim::EatingLeastFavouriteFood() {}
void AnimHeroAnim::RingsIdle() {}
void AnimHeroAnim::RingsActionA() {}
void AnimHeroAnim::RingsActionB() {}
void AnimHeroAnim::RingsActionC() {}
void AnimHeroAnim::RingsActionD() {}
void AnimHeroAnim::PlayingGames() {}
void AnimHeroAnim::FallA() {}
void AnimHeroAnim::FallARecover() {}
void AnimHeroAnim::Victory() {}
void AnimHeroAnim::Lose() {}
void AnimHeroAnim::RunHasExitTime() {}
void AnimHeroAnim::Sit() {}
void AnimHeroAnim::CrossFadeToSit(float transition) {}
void AnimHeroAnim::CrossFadeToIdle(float transition) {}
void AnimHeroAnim::UpdateAnimatorSpeed() {}
void AnimHeroAnim::UpdateAnimSpeed(float speed) {}
void AnimHeroAnim::StartRandomIdleCoroutine() {}
void AnimHeroAnim::StopRandomIdleCoroutine() {}
void AnimHeroAnim::RandomIdle() {}
void AnimHeroAnim::RandomPunch() {}

}  // namespace racer::race
