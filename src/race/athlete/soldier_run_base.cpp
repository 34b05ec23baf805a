/*
 * Carries an athlete's model through one use after another: OnCreated finds the nodes and connects
 * the animation driver, InitData wakes the model with its data, and ResetSoldier strips it and
 * parks it far away. In between, run types and skill phases each pass through a Change method,
 * which skips a repeated value, and an Apply method, which stores the value and starts its look.
 * OnImpactEnd uses the Apply methods directly to replay the current state. The skill phase takes
 * precedence: outside SkillNormal, a requested run type becomes Skill.
 */
#include "race/athlete/soldier_run_base.h"

#include "engine/physics/collider.h"
#include "engine/tween/tween.h"
#include "race/athlete/anim_hero_anim.h"
#include "race/athlete/dress_up_handler.h"
#include "race/athlete/effect_color_handler.h"
#include "race/athlete/effect_handler.h"
#include "race/athlete/operate_handler.h"
#include "race/effects/game_effect_manager.h"
#include "race/units/game_core_setting.h"
#include "ui/loading/loading_base.h"

namespace racer::race {

RACER_COMPONENT(SoldierRunBase);

namespace {

const std::string RunTrail = "Run_Trailing", GoldRunTrail = "Run_Trailing_Gold",
                  JumpEffect = "run_jump_effect", SpeedUpEffect = "run_speed_up_effect";

}  // namespace

// The handlers receive this model while it is still being built, so their constructors must not
// use its nodes, which OnCreated fills in later.
SoldierRunBase::SoldierRunBase()
    : EffectHandler(std::make_unique<race::EffectHandler>()),
      EffectColorHandler(std::make_unique<race::EffectColorHandler>(*this)),
      OperateHandler(std::make_unique<race::OperateHandler>(*this)),
      DressUpHandler(std::make_unique<race::DressUpHandler>(*this)) {}

SoldierRunBase::~SoldierRunBase() = default;

void SoldierRunBase::OnCreated() {
  // Must come first, since FindBone looks up joints through athlete.
  athlete = GetComponent<engine::Athlete>();
  body = FindBone("body");
  boneBody = FindBone("boneBody");
  modelRoot = FindBone("modelRoot");
  headTop = FindBone("headTop");
  barbell = FindBone("barbell");
  gameConsole = FindBone("gameConsole");
  hands = {FindBone("right_Hand"), FindBone("left_Hand")};
  anim = &GetObject().GetOrAddComponent<AnimHeroAnim>();
  anim->IRunBase = this;
}

engine::SceneObject* SoldierRunBase::FindBone(std::string_view name) const {
  const engine::Transform* joint = athlete->FindJoint(name);
  return joint ? &joint->GetObject() : nullptr;
}

std::vector<engine::SkinnedMeshRenderer*> SoldierRunBase::GetSkinMeshes() const {
  using engine::AthletePart;
  std::vector<engine::SkinnedMeshRenderer*> meshes;
  for (const AthletePart part : {AthletePart::Body, AthletePart::Eye, AthletePart::Hair}) {
    // Parts without a mesh are left out, so callers get no null pointers but can't tell a part by
    // its position in the list.
    if (auto* mesh = athlete->GetMesh(part)) meshes.push_back(mesh);
  }
  return meshes;
}

void SoldierRunBase::InitData(const race::BigAnimalData& data, bool isOutside) {
  SetEnabled(true);
  anim->StartAnimator();
  BigAnimalData = data;
  // Arms ResetSoldier, which returns early as long as this is true.
  SoldierReset = false;
  DressUpHandler->RefreshDressUp();
  if (auto* collider = GetComponent<engine::Collider>()) collider->SetEnabled(isOutside);
}

void SoldierRunBase::StartRun() {
  updateAnimatorSpeed = true;
  if (RunType == race::RunType::Normal) anim->Run();
}

void SoldierRunBase::ChangeRunType(race::RunType type) {
  // A skill moves the athlete in its own way.
  if (InSkill()) type = race::RunType::Skill;
  // In SkillEnter, for example, a request for Sprint has become Skill by now; if RunType is Skill
  // already, nothing happens.
  if (RunType != type) ApplyRunType(type);
}

void SoldierRunBase::ApplyRunType(race::RunType type) {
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

void SoldierRunBase::UpdateRunAnimatorSpeed() {
  if (updateAnimatorSpeed) anim->UpdateAnimatorSpeed();
}

void SoldierRunBase::Complete() {
  anim->Idle();
  RunType = race::RunType::None;
  SkillFlagType = race::SkillFlagType::None;
  RecycleBaseEffect(false);
}

void SoldierRunBase::ChangeSkillType(race::SkillFlagType type, float effectValue) {
  if (type != SkillFlagType) ApplySkillType(type, effectValue);
}

void SoldierRunBase::ApplySkillType(race::SkillFlagType type, float) {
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

void SoldierRunBase::AnimEventHandler(const std::string& animationEvent) {
  if (animationEvent == "impact_end") OnImpactEnd();
}

void SoldierRunBase::OnImpactEnd() {
  // After Complete or a reset there is no movement to return to.
  if (RunType == race::RunType::None) return;
  // In these two phases the run type is replayed; in Prepare and SkillEnter the phase is, which
  // calls its hook a second time.
  const bool runs = SkillFlagType == race::SkillFlagType::SkillExit ||
                    SkillFlagType == race::SkillFlagType::SkillNormal;
  if (runs) {
    ApplyRunType(RunType);
  } else {
    // An override that uses effectValue gets 0 on this replay; the version in this class ignores
    // it.
    ApplySkillType(SkillFlagType, 0);
  }
}

void SoldierRunBase::Click3D() {
  if (!CantClick) anim->ImpactIdle();
}

void SoldierRunBase::ShowEffect(const std::string& name, engine::SceneObject* node) {
  BaseEffect* effect = GameEffectManager::Instance().ShowEffect(name, {}, node);
  if (effect) EffectHandler->AddEffect(name, *effect);
}

const std::string& SoldierRunBase::GetTrailEffect() const {
  // The name is also the key in the EffectHandler, so switching GoldTrail between play and hide
  // would leave the old trail running.
  return GoldTrail ? GoldRunTrail : RunTrail;
}

void SoldierRunBase::PlayTrailEffect() {
  const auto& without = GameCoreSetting::NotSkillEffect;
  const bool hasNone =
      std::find(without.begin(), without.end(), BigAnimalData.ModelId) != without.end();
  // A model in NotSkillEffect gets no trail in SkillEnter, for example, but does in SkillNormal.
  if (!hasNone || !InSkill()) ShowEffect(GetTrailEffect(), boneBody.Get());
}

void SoldierRunBase::HideTrailEffect() { EffectHandler->RecycleEffect(GetTrailEffect(), false); }

void SoldierRunBase::PlayJumpEffect() { ShowEffect(JumpEffect, body.Get()); }

void SoldierRunBase::PlaySpeedUpEffect() { ShowEffect(SpeedUpEffect, body.Get()); }

void SoldierRunBase::RecycleBaseEffect(bool immediately) {
  OperateHandler->StopAllOperate();
  EffectHandler->RecycleAllEffect(immediately);
  EffectColorHandler->ResetAllColor();
}

void SoldierRunBase::ResetSoldier() {
  // A second reset does nothing, nor does one before the first InitData, as the flag starts out
  // true.
  if (std::exchange(SoldierReset, true)) return;
  // Tweens go first; one still running could overwrite the scale and rotation set below.
  engine::Tween::KillAll(*body);
  body->GetTransform().SetLocalScale(1);
  SkillNormal();
  // Follows the hook, so that lasting effects it adds to the EffectHandler aren't carried into the
  // next use.
  RecycleBaseEffect(true);
  DressUpHandler->ClearDressUp();
  body->GetTransform().SetLocalRotation({1, 0, 0, 0});
  CantClick = updateAnimatorSpeed = GoldTrail = false;
  RunSpeed = 0;
  BigAnimalData = {};
  RunType = race::RunType::None;
  SkillFlagType = race::SkillFlagType::None;
  anim->StopAnimator();
  SetEnabled(false);
  GetTransform().SetPosition(engine::Vector3(9999));
  if (auto* loadingBase = GetComponent<ui::LoadingBase>()) loadingBase->Recycle();
}

}  // namespace racer::race
