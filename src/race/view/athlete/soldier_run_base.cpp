// Bodies to come.
#pragma GCC diagnostic ignored "-Wunused-parameter"
#include "race/view/athlete/soldier_run_base.h"

#include "race/view/athlete/dress_up_handler.h"
#include "race/view/athlete/effect_color_handler.h"
#include "race/view/athlete/effect_handler.h"
#include "race/view/athlete/operate_handler.h"

namespace racer::race {

// The members have the same names as their types, so the types need the race:: prefix here. Three
// of the handlers receive *this while the object is still being built. Their constructors only
// store the reference and must not call the model yet. EffectHandler does not know its model.
SoldierRunBase::SoldierRunBase()
    : EffectHandler(std::make_unique<race::EffectHandler>()),
      EffectColorHandler(std::make_unique<race::EffectColorHandler>(*this)),
      OperateHandler(std::make_unique<race::OperateHandler>(*this)),
      DressUpHandler(std::make_unique<race::DressUpHandler>(*this)) {}
// Defined in this file because destroying the handlers needs their complete types, which the
// includes above provide.
SoldierRunBase::~SoldierRunBase() {}
void SoldierRunBase::AnimEventHandler(const std::string& animationEvent) {}
void SoldierRunBase::InitData(const race::BigAnimalData& data) {}
void SoldierRunBase::SetDynamicBones(bool isOutside) {}
void SoldierRunBase::DisableDynamicBones() {}
// Returns a null pointer, so a caller must test the result before it uses the bone.
engine::SceneObject* SoldierRunBase::FindBone(std::string_view name) const { return {}; }
void SoldierRunBase::StartRun() {}
void SoldierRunBase::ChangeRunType(race::RunType type) {}
void SoldierRunBase::UpdateRunAnimatorSpeed() {}
void SoldierRunBase::Complete() {}
void SoldierRunBase::ChangeSkillType(race::SkillFlagType type, float effectValue) {}
void SoldierRunBase::PlayTrailEffect() {}
void SoldierRunBase::HideTrailEffect() {}
void SoldierRunBase::PlayJumpEffect() {}
void SoldierRunBase::PlaySpeedUpEffect() {}
void SoldierRunBase::RecycleBaseEffect(bool immediately) {}
void SoldierRunBase::ResetSoldier() {}
void SoldierRunBase::ApplySkillType(race::SkillFlagType type, float effectValue) {}

}  // namespace racer::race
