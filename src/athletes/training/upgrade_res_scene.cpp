#include "athletes/training/upgrade_res_scene.h"

#include "athletes/model/soldier_run_base.h"
#include "athletes/model/soldier_util.h"
#include "athletes/roster/athlete.h"
#include "core/services/context.h"
#include "engine/render/camera.h"

namespace racer::athletes {

RACER_COMPONENT(UpgradeResScene);

void UpgradeResScene::OnDestroyed() {
  if (RunBase) RunBase->ResetSoldier();
  SubSceneBase::OnDestroyed();
}

void UpgradeResScene::CreateAnimal(std::int32_t athleteId, std::function<void()> onComplete) {
  const auto athlete = core::Context::Services<Athlete>().Find(athleteId);
  if (!athlete) return;
  SoldierUtil::CreateAnimal(*athlete, {0, 0, 0}, animalContent.Get(),
                            engine::LoadTicket(*this, loads),
                            [this, onComplete = std::move(onComplete)](SoldierRunBase& model) {
                              RunBase = &model;
                              onComplete();
                            });
}

}  // namespace racer::athletes
