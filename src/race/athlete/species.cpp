/*
 * Adds visuals to three skills by overriding the phase methods of AnimalSkillBase. Cat plays
 * afterimages from the start of its skill until it exits, returns to normal or is recycled.
 * Wolfgang keeps the number that arrives with the Prepare phase, shows it on a die after a delay
 * and later chooses its trail by it. Bull adds a second material to its meshes and takes it away
 * again.
 */
#include "race/athlete/species.h"

#include "race/athlete/effect_handler.h"
#include "race/effects/dice_effect.h"
#include "roster/model/anim_hero_anim.h"

namespace racer::race {

RACER_COMPONENT(Cat);
RACER_COMPONENT(Wolfgang);
RACER_COMPONENT(Bull);

namespace {

const std::string Dice = "wolfgang_skill_dice_effect", DiceReveal = "502_Wolfgang_Dice_Show_Effect";
constexpr float RevealSeconds = 1;
constexpr engine::Vector3 RevealPlace{0, 0.63f, 0};

}  // namespace

void Cat::OnCreated() {
  AnimalSkillBase::OnCreated();
  afterimageControl = GetComponent<Afterimage_control>();
  for (engine::SkinnedMeshRenderer* mesh : GetSkinMeshes()) {
    afterimageControl->array_skinned_mesh_renderer.push_back(mesh);
  }
}

void Cat::SkillEnterEffect() {
  AnimalSkillBase::SkillEnterEffect();
  afterimageControl->play();
}

void Cat::SkillExit() {
  AnimalSkillBase::SkillExit();
  afterimageControl->stop();
}

void Cat::SkillNormal() {
  AnimalSkillBase::SkillNormal();
  afterimageControl->stop();
}

void Cat::RecycleBaseEffect(bool immediately) {
  AnimalSkillBase::RecycleBaseEffect(immediately);
  afterimageControl->stop();
}

void Wolfgang::ApplySkillType(race::SkillFlagType type, float effectValue) {
  // After a hit, the phase is repeated without a value. The die then rolls on.
  const bool isRolling = SkillFlagType == race::SkillFlagType::Prepare;
  // Only the animation is started again. Returning here keeps the number already rolled in point.
  if (type == race::SkillFlagType::Prepare && isRolling) return anim->Skill();
  AnimalSkillBase::ApplySkillType(type, effectValue);
  if (type == race::SkillFlagType::Prepare) point = static_cast<int>(effectValue);
}

void Wolfgang::SkillPrepare() {
  AnimalSkillBase::SkillPrepare();
  // Killing the earlier call leaves at most one reveal pending.
  diceShow.Kill();
  diceShow = engine::DelayedCall(*this, RevealSeconds, [this] { ShowDice(); }).SetUnscaled();
}

void Wolfgang::ShowDice() {
  engine::SceneObject* top = FindBone("topEffect");
  ShowEffect(DiceReveal, top);
  if (BaseEffect* reveal = EffectHandler->FindEffect(DiceReveal)) {
    reveal->GetTransform().SetLocalPosition(RevealPlace);
  }
  // If no die is found under this name, only the reveal effect is shown.
  auto* dice = dynamic_cast<DiceEffect*>(EffectHandler->FindEffect(Dice));
  if (dice) dice->StopRotation(point);
}

void Wolfgang::SkillEnterEffect() {
  AnimalSkillBase::SkillEnterEffect();
  // The old trail must be recycled before trail gets a new name, because it is found by that name.
  EffectHandler->RecycleEffect(trail, true);
  // A roll of 2 gives grade 1, a 4 gives grade 2 and a 5 gives grade 3.
  const int grade = point < 3 ? 1 : point <= 4 ? 2 : 3;
  trail = "502_Wolfgang_Trail_Effect_" + std::to_string(grade);
  ShowEffect(trail, body.Get());
}

void Wolfgang::SkillNormal() {
  // Cancels a pending reveal, so that no result appears after the skill has ended.
  diceShow.Kill();
  AnimalSkillBase::SkillNormal();
  EffectHandler->RecycleEffect(trail, false);
}

void Bull::SkillEnterEffect() {
  AnimalSkillBase::SkillEnterEffect();
  for (engine::SkinnedMeshRenderer* mesh : GetSkinMeshes()) {
    // After a hit, this is called again.
    if (mesh->materials.size() < 2) mesh->materials.push_back(EffectMaterial);
  }
}

void Bull::RecycleBaseEffect(bool immediately) {
  for (engine::SkinnedMeshRenderer* mesh : GetSkinMeshes()) {
    if (mesh->materials.size() > 1) mesh->materials.resize(1);
  }
  AnimalSkillBase::RecycleBaseEffect(immediately);
}

}  // namespace racer::race
