#pragma once

#include "race/athlete/athlete_runner.h"

namespace racer::race {

// What an athlete does at one moment of its skill, in this order.
struct SkillStep {
  // Phases of the skill ("Prepare", "SkillEnter", …), or events of its clips.
  std::vector<std::string> at;
  race::SkillFlagType during = race::SkillFlagType::None;  // only in that phase; None: in all
  std::string plays;                                       // a state
  std::vector<std::string> ends;                           // effects
  // Effects, each with the node that carries it: "." is the model itself, "free" leaves it in the
  // world where the body is now.
  engine::OrderedMap<std::string, std::string> shows;
  bool speedsUp = false, jumps = false;  // the common effects for that

  BOOST_DESCRIBE_CLASS(SkillStep, (), (at, during, plays, ends, shows, speedsUp, jumps), (), ())
};

// An athlete whose skill looks as its template tells, step by step.
class AnimalSkillBase : public AthleteRunner {
 public:
  std::vector<SkillStep> steps;

  void AnimEventHandler(const std::string& animationEvent) override;

 protected:
  void SkillPrepare() override { RunSteps("Prepare"); }
  void SkillEnterEffect() override { RunSteps("SkillEnter"); }
  void SkillExit() override { RunSteps("SkillExit"); }
  void SkillNormal() override { RunSteps("SkillNormal"); }

 private:
  void RunSteps(std::string_view moment);
  void Run(const SkillStep& step);
  void Show(const std::string& effect, const std::string& node);

  BOOST_DESCRIBE_CLASS(AnimalSkillBase, (AthleteRunner), (steps), (), ())
};

}  // namespace racer::race
