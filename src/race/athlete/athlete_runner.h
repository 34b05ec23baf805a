#pragma once

#include "engine/task/load_ticket.h"
#include "race/units/unit_types.h"
#include "roster/model/soldier_run_base.h"

namespace response {
class AthleteInfo;
}

namespace racer::race {

class EffectColorHandler;
class EffectHandler;
class OperateHandler;

// An athlete's model with everything that a race adds: running, skills, operations and effects.
// Used for all species, also outside races.
class AthleteRunner : public roster::SoldierRunBase {
 public:
  AthleteRunner();
  ~AthleteRunner() override;

  // Passes the model to `complete` in one of the next frames, unless the ticket has expired.
  static void Create(const response::AthleteInfo& athlete, engine::LoadTicket ticket,
                     std::function<void(AthleteRunner&)> complete);

  bool GoldTrail = false;
  race::RunType RunType = race::RunType::None;
  race::SkillFlagType SkillFlagType = race::SkillFlagType::None;
  const std::unique_ptr<race::EffectHandler> EffectHandler;
  const std::unique_ptr<race::EffectColorHandler> EffectColorHandler;
  const std::unique_ptr<race::OperateHandler> OperateHandler;

  void AnimEventHandler(const std::string& animationEvent) override;

  void StartRun();
  void ChangeRunType(race::RunType type);
  void UpdateRunAnimatorSpeed();
  void Complete();  // called when the athlete has finished
  void ChangeSkillType(race::SkillFlagType type, float effectValue);
  // Whether the athlete is using its skill. Also true until the server has sent the first phase.
  bool InSkill() const { return SkillFlagType != race::SkillFlagType::SkillNormal; }

  void PlayTrailEffect();
  void HideTrailEffect();
  void PlayJumpEffect();
  void PlaySpeedUpEffect();
  // Shows an effect on a node of the model until it ends or the EffectHandler recycles it.
  void ShowEffect(const std::string& name, engine::SceneObject* node);
  virtual void RecycleBaseEffect(bool immediately);

 protected:
  void OnReset() override;
  // Shows the skill of a species.
  virtual void ApplySkillType(race::SkillFlagType type, float effectValue);
  virtual void SkillPrepare() {}
  virtual void SkillEnterEffect() {}
  virtual void SkillExit() {}
  virtual void SkillNormal() {}

 private:
  void ApplyRunType(race::RunType type);
  void OnImpactEnd();
  const std::string& GetTrailEffect() const;

  bool updateAnimatorSpeed = false;

  BOOST_DESCRIBE_CLASS(AthleteRunner, (SoldierRunBase), (), (), ())
};

}  // namespace racer::race
