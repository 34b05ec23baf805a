#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/model/athlete.h"
#include "race/athlete/big_animal_data.h"
#include "race/stage/game_in_out.h"
#include "race/units/unit_types.h"

namespace racer::race {

class AnimHeroAnim;
class DressUpHandler;
class EffectColorHandler;
class EffectHandler;
class OperateHandler;

// What the animation driver asks of the model that it moves.
class ISoldierRunBase {
 public:
  virtual ~ISoldierRunBase() = default;
  virtual float GetRunSpeed() const = 0;
  // An event of a clip, by name.
  virtual void AnimEventHandler(const std::string& animationEvent) = 0;
};

// The 3D model of an athlete, in a race and everywhere else. Made and pooled by SoldierUtil; each
// species has a template in Race/athletes.
class SoldierRunBase : public engine::Component,
                       public ISoldierRunBase,
                       public GameInOut::IClick,
                       public GameInOut::ILongClick {
 public:
  SoldierRunBase();
  ~SoldierRunBase() override;

  // Nodes of the model.
  engine::Ref<engine::SceneObject> body;      // scaled and spun; carries most effects
  engine::Ref<engine::SceneObject> boneBody;  // carries trail and acceleration cue
  engine::Ref<engine::SceneObject> modelRoot, headTop, barbell, gameConsole;
  std::vector<engine::Ref<engine::SceneObject>> hands;  // right, left
  engine::Ref<AnimHeroAnim> anim;

  race::BigAnimalData BigAnimalData;
  bool SoldierReset = true;  // rests in its pool
  bool CantClick = false;
  bool GoldTrail = false;
  float RunSpeed = 0;  // set by the frame engine
  race::RunType RunType = race::RunType::None;
  race::SkillFlagType SkillFlagType = race::SkillFlagType::None;
  const std::unique_ptr<race::EffectHandler> EffectHandler;
  const std::unique_ptr<race::EffectColorHandler> EffectColorHandler;
  const std::unique_ptr<race::OperateHandler> OperateHandler;
  const std::unique_ptr<race::DressUpHandler> DressUpHandler;

  float GetRunSpeed() const override { return RunSpeed; }
  void AnimEventHandler(const std::string& animationEvent) override;
  void Click3D() override;
  void LongClick3D() override {}

  // Comes to life: out of the pool, dressed and idle. Outside a race it can be tapped.
  void InitData(const race::BigAnimalData& data, bool isOutside);
  engine::SceneObject* FindBone(std::string_view name) const;  // or null
  engine::Athlete& GetAthlete() const { return *athlete; }
  std::vector<engine::SkinnedMeshRenderer*> GetSkinMeshes() const;

  void StartRun();
  void ChangeRunType(race::RunType type);
  void UpdateRunAnimatorSpeed();
  void Complete();  // beyond the finish line
  void ChangeSkillType(race::SkillFlagType type, float effectValue);
  // Also before the first phase has arrived.
  bool InSkill() const { return SkillFlagType != race::SkillFlagType::SkillNormal; }

  void PlayTrailEffect();
  void HideTrailEffect();
  void PlayJumpEffect();
  void PlaySpeedUpEffect();
  // Shows an effect on a node of the model until it ends or its name is recycled.
  void ShowEffect(const std::string& name, engine::SceneObject* node);
  virtual void RecycleBaseEffect(bool immediately);
  // Gives the model back to its pool.
  virtual void ResetSoldier();

  void OnCreated() override;

 protected:
  // The look of a species' skill.
  virtual void ApplySkillType(race::SkillFlagType type, float effectValue);
  virtual void SkillPrepare() {}
  virtual void SkillEnterEffect() {}
  virtual void SkillExit() {}
  virtual void SkillNormal() {}

 private:
  void ApplyRunType(race::RunType type);
  void OnImpactEnd();
  const std::string& GetTrailEffect() const;

  engine::Ref<engine::Athlete> athlete;
  bool updateAnimatorSpeed = false;

  BOOST_DESCRIBE_CLASS(SoldierRunBase, (Component), (), (), ())
};

}  // namespace racer::race
