#pragma once

#include "race/athlete/athlete_runner.h"

namespace racer::race {

// When a SkillStep runs. Prepare to SkillNormal: at the beginning of this skill phase. The others:
// when an animation clip reaches the event with this name.
enum class SkillTrigger {
  Prepare,
  SkillEnter,
  SkillExit,
  SkillNormal,
  skill,
  skill_enter,
  skill_enter_end,
  jump_up,
  landing_down
};
BOOST_DESCRIBE_ENUM(SkillTrigger, Prepare, SkillEnter, SkillExit, SkillNormal, skill, skill_enter,
                    skill_enter_end, jump_up, landing_down)

// What an athlete does at one moment of its skill. The actions run in the order of the members.
struct SkillStep {
  std::vector<SkillTrigger> at;
  // Runs only in this phase; None: in any phase.
  race::SkillFlagType during = race::SkillFlagType::None;
  std::string plays;              // the animation state to play
  std::vector<std::string> ends;  // effects that this step ends
  // Effects and their nodes: "." is the model itself, "free" leaves the effect in the world at the
  // body's current position.
  engine::OrderedMap<std::string, std::string> shows;
  bool speedsUp = false, jumps = false;  // whether to show these effects, which all species share

  BOOST_DESCRIBE_CLASS(SkillStep, (), (at, during, plays, ends, shows, speedsUp, jumps), (), ())
};

// An athlete whose skill is described step by step in its template.
class AnimalSkillBase : public AthleteRunner {
 public:
  std::vector<SkillStep> steps;

  void AnimEventHandler(const std::string& animationEvent) override;

 protected:
  void SkillPrepare() override { RunSteps(SkillTrigger::Prepare); }
  void SkillEnterEffect() override { RunSteps(SkillTrigger::SkillEnter); }
  void SkillExit() override { RunSteps(SkillTrigger::SkillExit); }
  void SkillNormal() override { RunSteps(SkillTrigger::SkillNormal); }

 private:
  void RunSteps(SkillTrigger moment);
  void Run(const SkillStep& step);
  void Show(const std::string& effect, const std::string& node);

  BOOST_DESCRIBE_CLASS(AnimalSkillBase, (AthleteRunner), (steps), (), ())
};

}  // namespace racer::race
