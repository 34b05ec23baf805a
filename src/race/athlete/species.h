#pragma once

#include "engine/tween/tween.h"
#include "race/athlete/animal_skill_base.h"
#include "race/effects/afterimage_control.h"

// Athletes whose skill needs code, not only the SkillSteps of a template.
namespace racer::race {

// Leaves afterimages behind.
class Cat : public AnimalSkillBase {
 public:
  void RecycleBaseEffect(bool immediately) override;
  void OnCreated() override;

 protected:
  void SkillEnterEffect() override;
  void SkillExit() override;
  void SkillNormal() override;

 private:
  engine::Ref<Afterimage_control> afterimageControl;

  BOOST_DESCRIBE_CLASS(Cat, (AnimalSkillBase), (), (), ())
};

// Rolls a die: the higher the number, the better the trail.
class Wolfgang : public AnimalSkillBase {
 public:
  void OnDestroyed() override { diceShow.Kill(); }

 protected:
  void ApplySkillType(race::SkillFlagType type, float effectValue) override;
  void SkillPrepare() override;
  void SkillEnterEffect() override;
  void SkillExit() override { SkillNormal(); }
  void SkillNormal() override;

 private:
  void ShowDice();

  int point = 0;
  engine::Tween diceShow;
  std::string trail;  // name of the trail effect now shown

  BOOST_DESCRIBE_CLASS(Wolfgang, (AnimalSkillBase), (), (), ())
};

// Glows during its skill.
class Bull : public AnimalSkillBase {
 public:
  engine::Ref<engine::Material> EffectMaterial;

  void RecycleBaseEffect(bool immediately) override;

 protected:
  void SkillEnterEffect() override;
  void SkillExit() override { SkillNormal(); }
  void SkillNormal() override { RecycleBaseEffect(false); }

 private:
  BOOST_DESCRIBE_CLASS(Bull, (AnimalSkillBase), (EffectMaterial), (), ())
};

}  // namespace racer::race
