#include "race/athlete/animal_skill_base.h"

#include "engine/data/templates.h"
#include "race/athlete/effect_handler.h"
#include "race/effects/game_effect_manager.h"
#include "roster/model/anim_hero_anim.h"

namespace racer::race {

namespace {

// Names in steps are only looked up while the skill runs.
std::string FindMistake(const AnimalSkillBase& model) {
  for (const SkillStep& step : model.steps) {
    for (const auto& [effect, node] : step.shows) {
      if (!engine::FindTemplate<BaseEffect>("Race/effects/" + effect)) {
        return "there is no effect \"" + effect + "\"";
      }
      if (node != "." && node != "free" && !model.GetObject().Find(node)) {
        return "there is no node \"" + node + "\"";
      }
    }
  }
  return {};
}

}  // namespace

RACER_COMPONENT(AnimalSkillBase);
RACER_TEMPLATE_CHECK(AnimalSkillBase, &FindMistake);

void AnimalSkillBase::AnimEventHandler(const std::string& animationEvent) {
  AthleteRunner::AnimEventHandler(animationEvent);
  if (RunType != race::RunType::None) RunSteps(animationEvent);
}

void AnimalSkillBase::RunSteps(std::string_view moment) {
  for (const SkillStep& step : steps) {
    const bool isNow = std::find(step.at.begin(), step.at.end(), moment) != step.at.end();
    const bool isPhase = step.during == race::SkillFlagType::None || step.during == SkillFlagType;
    if (isNow && isPhase) Run(step);
  }
}

void AnimalSkillBase::Run(const SkillStep& step) {
  if (!step.plays.empty()) {
    // Sprint has a speed of its own; the states of the skill follow the run.
    if (step.plays == "Sprint") {
      anim->Sprint();
    } else {
      anim->PlayAtRunSpeed(step.plays);
    }
  }
  for (const std::string& effect : step.ends) EffectHandler->RecycleEffect(effect, false);
  for (const auto& [effect, node] : step.shows) Show(effect, node);
  if (step.speedsUp) PlaySpeedUpEffect();
  if (step.jumps) PlayJumpEffect();
}

void AnimalSkillBase::Show(const std::string& effect, const std::string& node) {
  if (node != "free") return ShowEffect(effect, node == "." ? &GetObject() : FindBone(node));
  const engine::Transform& place = body->GetTransform();
  BaseEffect* shown =
      GameEffectManager::Instance().ShowEffect(effect, place.GetPosition(), 1, place.GetRotation());
  if (shown) EffectHandler->AddEffect(effect, *shown);
}

}  // namespace racer::race
