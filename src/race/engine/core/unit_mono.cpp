// Bodies to come.
#pragma GCC diagnostic ignored "-Wunused-parameter"
#include "race/engine/core/unit_mono.h"

namespace racer::race {

// Takes the requests that shape how a unit looks, such as its model, tag, name, trait, effects and
// animations, and returns from each without touching the unit. The callback given to DoExistAnim
// is dropped without being called. State, effect and athlete data come in by reference and are not
// kept, so the caller stays their only owner.
void UnitMono::ShowEmoji(int emojiId) {}
void AthleteUnitMono::Setup(int modelId) {}
void AthleteUnitMono::SetHeadTop(const SoldierRunBase& model) {}
void AthleteUnitMono::SetPlayerListener() {}
void AthleteUnitMono::ShowPlayerTag() {}
void AthleteUnitMono::HidePlayerTag() {}
void AthleteUnitMono::ShowPlayerName(const std::string& name) {}
void AthleteUnitMono::SetTraitView(int traitType) {}
void AthleteUnitMono::CameraImpulse() {}
void AthleteUnitMono::UpdateUnitTips(const response::UnitState& unitState) {}
void AthleteUnitMono::OnEffectTrigger(const response::SkillAndBuffState& state) {}
void AthleteUnitMono::OnEffectOperate(const response::SkillAndBuffState& state,
                                      const AthleteUnitFullData& fullData) {}
void AthleteUnitMono::EffectTriggerTip(const response::SkillAndBuffState& state) {}
void AthleteUnitMono::HideAllEffect() {}
void AthleteUnitMono::StopAllAnim() {}
void AthleteUnitMono::DoLandingAnim(SoldierRunBase& model) {}
void AthleteUnitMono::DoExistAnim(engine::Vector3 target, float runTime,
                                  std::function<void()> complete) {}
void AthleteUnitMono::DoModelScaleAnim() {}

}  // namespace racer::race
