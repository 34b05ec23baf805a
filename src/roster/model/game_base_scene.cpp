/*
 * Puts one of the player's athletes on a stage and passes animation requests on to it. The model
 * loads asynchronously: until RunBase is set, Animate and SetAnimSpeed drop their requests and do
 * not repeat them later, so a first state belongs in onComplete.
 */
#include "roster/model/game_base_scene.h"

#include "core/services/context.h"
#include "engine/physics/collider.h"
#include "roster/athletes/athlete.h"
#include "roster/model/anim_hero_anim.h"
#include "roster/model/soldier_run_base.h"
#include "roster/model/soldier_util.h"

namespace racer::roster {

RACER_COMPONENT(GameBaseScene);

void GameBaseScene::CreateAnimal(std::int32_t athId, std::function<void()> onComplete) {
  animalContent->SetActive(true);
  const auto athlete = core::Context::Services<Athlete>().Find(athId);
  // The content stays active and onComplete is not called.
  if (!athlete) return;
  SoldierUtil::CreateAnimal(*athlete, {}, animalContent.Get(), engine::LoadTicket(*this, loads),
                            [this, onComplete = std::move(onComplete)](SoldierRunBase& model) {
                              model.GetTransform().SetLocalRotation({1, 0, 0, 0});
                              // Disables the collider, because the athlete cannot be tapped here.
                              model.Require<engine::Collider>().SetEnabled(false);
                              // Set before the callback, which may then call Animate.
                              RunBase = &model;
                              if (onComplete) onComplete();
                            });
}

void GameBaseScene::Animate(void (AnimHeroAnim::*state)()) const {
  if (RunBase) ((*RunBase->anim).*state)();
}

void GameBaseScene::SetAnimSpeed(float speed) const {
  if (RunBase) RunBase->anim->UpdateAnimSpeed(speed);
}

void GameBaseScene::OnDestroyed() {
  // Returns the model to its pool before the base class does its own cleanup.
  if (RunBase) RunBase->ResetSoldier();
  SubSceneBase::OnDestroyed();
}

}  // namespace racer::roster
