/*
 * Turns run types and skill phases into animations and effects on one athlete's model.
 * ChangeRunType and ChangeSkillType drop a repeated value and pass a new one to ApplyRunType or
 * ApplySkillType, which store it and start its look; ApplySkillType does so through hooks that a
 * species overrides. The phase gates the run type, since ChangeRunType turns its argument into
 * Skill while InSkill is true. On the clip event impact_end, the Apply methods are called directly
 * to replay the current state. Complete and OnReset clear both values and recycle the effects.
 */
#include "race/athlete/athlete_runner.h"

#include "net/push/map_entries.h"
#include "proto/battle_response.pb.h"
#include "race/athlete/effect_color_handler.h"
#include "race/athlete/effect_handler.h"
#include "race/athlete/operate_handler.h"
#include "race/effects/game_effect_manager.h"
#include "race/units/game_core_setting.h"
#include "roster/model/anim_hero_anim.h"
#include "roster/model/dress_up_util.h"
#include "roster/model/soldier_util.h"

namespace racer::race {

RACER_COMPONENT(AthleteRunner);

namespace {

const std::string RunTrail = "Run_Trailing", GoldRunTrail = "Run_Trailing_Gold",
                  JumpEffect = "run_jump_effect", SpeedUpEffect = "run_speed_up_effect";

}  // namespace

AthleteRunner::AthleteRunner()
    : EffectHandler(std::make_unique<race::EffectHandler>()),
      EffectColorHandler(std::make_unique<race::EffectColorHandler>(*this)),
      OperateHandler(std::make_unique<race::OperateHandler>(*this)) {}

// Defined here because the unique_ptr members need the complete handler types, which the header
// only declares.
AthleteRunner::~AthleteRunner() = default;

void AthleteRunner::Create(const response::AthleteInfo& athlete, engine::LoadTicket ticket,
                           std::function<void(AthleteRunner&)> complete) {
  roster::BigAnimalData data{.AthleteId = athlete.athleteid(),
                             .ModelId = athlete.athletemodelid(),
                             .SkinId = athlete.skinid(),
                             .FashionDict = roster::DressUpUtil::ToFashionPart(athlete.clothes())};
  for (const auto& [id, trait] : net::UniqueEntries(athlete.traitmap())) {
    data.TraitDict[id] = trait->value();
  }
  roster::SoldierUtil::CreateAnimal(
      data, {}, nullptr, false, std::move(ticket),
      [complete = std::move(complete)](roster::SoldierRunBase& model) {
        // Throws std::bad_cast if the created model isn't an AthleteRunner.
        complete(dynamic_cast<AthleteRunner&>(model));
      });
}

void AthleteRunner::StartRun() {
  updateAnimatorSpeed = true;
  if (RunType == race::RunType::Normal) anim->Run();
}

void AthleteRunner::ChangeRunType(race::RunType type) {
  // A skill overrides the run type.
  if (InSkill()) type = race::RunType::Skill;
  if (RunType != type) ApplyRunType(type);
}

void AthleteRunner::ApplyRunType(race::RunType type) {
  RunType = type;
  switch (type) {
    case race::RunType::Normal:
      anim->Run();
      return HideTrailEffect();
    case race::RunType::Sprint:
      anim->Sprint();
      return PlayTrailEffect();
    case race::RunType::SlowRun:
      anim->ExhaustedRun();
      return HideTrailEffect();
    default:
      return;
  }
}

void AthleteRunner::UpdateRunAnimatorSpeed() {
  if (updateAnimatorSpeed) anim->UpdateAnimatorSpeed();
}

void AthleteRunner::Complete() {
  anim->Idle();
  // With the phase at None, InSkill is true, so a late ChangeRunType(Normal) ends up as Skill and
  // can't start the run animation again.
  RunType = race::RunType::None;
  SkillFlagType = race::SkillFlagType::None;
  RecycleBaseEffect(false);
}

void AthleteRunner::ChangeSkillType(race::SkillFlagType type, float effectValue) {
  // A repeated phase stops here, so it doesn't call the species' hook again.
  if (type != SkillFlagType) ApplySkillType(type, effectValue);
}

void AthleteRunner::ApplySkillType(race::SkillFlagType type, float) {
  SkillFlagType = type;
  switch (type) {
    case race::SkillFlagType::Prepare:
      return SkillPrepare();
    case race::SkillFlagType::SkillEnter:
      return SkillEnterEffect();
    case race::SkillFlagType::SkillExit:
      return SkillExit();
    case race::SkillFlagType::SkillNormal:
      return SkillNormal();
    case race::SkillFlagType::None:
      return;
  }
}

void AthleteRunner::AnimEventHandler(const std::string& animationEvent) {
  if (animationEvent == "impact_end") OnImpactEnd();
}

void AthleteRunner::OnImpactEnd() {
  if (RunType == race::RunType::None) return;
  const bool runs = SkillFlagType == race::SkillFlagType::SkillExit ||
                    SkillFlagType == race::SkillFlagType::SkillNormal;
  if (runs) {
    // For Sprint in SkillNormal this calls anim->Sprint() again and replaces the trail;
    // ChangeRunType would see an unchanged type and do nothing.
    ApplyRunType(RunType);
  } else {
    ApplySkillType(SkillFlagType, 0);
  }
}

void AthleteRunner::ShowEffect(const std::string& name, engine::SceneObject* node) {
  BaseEffect* effect = GameEffectManager::Instance().ShowEffect(name, {}, node);
  if (effect) EffectHandler->AddEffect(name, *effect);
}

const std::string& AthleteRunner::GetTrailEffect() const {
  // GoldTrail must not change while a trail is showing: HideTrailEffect asks for the name again
  // and would miss the effect stored under the other one.
  return GoldTrail ? GoldRunTrail : RunTrail;
}

void AthleteRunner::PlayTrailEffect() {
  const auto& without = GameCoreSetting::NotSkillEffect;
  const bool hasNone = std::ranges::find(without, BigAnimalData.ModelId) != without.end();
  // Models listed in NotSkillEffect get a trail only in SkillNormal; for the others the phase
  // doesn't matter.
  if (!hasNone || !InSkill()) ShowEffect(GetTrailEffect(), boneBody.Get());
}

void AthleteRunner::HideTrailEffect() { EffectHandler->RecycleEffect(GetTrailEffect(), false); }

void AthleteRunner::PlayJumpEffect() { ShowEffect(JumpEffect, body.Get()); }

void AthleteRunner::PlaySpeedUpEffect() { ShowEffect(SpeedUpEffect, body.Get()); }

void AthleteRunner::RecycleBaseEffect(bool immediately) {
  OperateHandler->StopAllOperate();
  EffectHandler->RecycleAllEffect(immediately);
  EffectColorHandler->ResetAllColor();
}

void AthleteRunner::OnReset() {
  // Runs the species' hook whatever the phase is, and before the recycling, so that effects the
  // hook adds to the EffectHandler go through it too.
  SkillNormal();
  RecycleBaseEffect(true);
  updateAnimatorSpeed = GoldTrail = false;
  RunType = race::RunType::None;
  SkillFlagType = race::SkillFlagType::None;
}

}  // namespace racer::race
