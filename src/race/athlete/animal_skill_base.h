#pragma once

#include "race/athlete/athlete_runner.h"

namespace racer::race {

// A phase of the skill begins, or its clips pass an event of that name.
enum class SkillMoment {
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
BOOST_DESCRIBE_ENUM(SkillMoment, Prepare, SkillEnter, SkillExit, SkillNormal, skill, skill_enter,
                    skill_enter_end, jump_up, landing_down)

// What an athlete does at one moment of its skill, in this order.
struct SkillStep {
  std::vector<SkillMoment> at;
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
  void SkillPrepare() override { RunSteps(SkillMoment::Prepare); }
  void SkillEnterEffect() override { RunSteps(SkillMoment::SkillEnter); }
  void SkillExit() override { RunSteps(SkillMoment::SkillExit); }
  void SkillNormal() override { RunSteps(SkillMoment::SkillNormal); }

 private:
  void RunSteps(SkillMoment moment);
  void Run(const SkillStep& step);
  void Show(const std::string& effect, const std::string& node);

  BOOST_DESCRIBE_CLASS(AnimalSkillBase, (AthleteRunner), (steps), (), ())
};

}  // namespace racer::race
