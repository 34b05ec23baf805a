/*
 * Runs an athlete's skill from a list of steps set up in its template. An animation event whose
 * name matches a SkillTrigger reaches RunSteps, which picks the steps for that moment and the
 * current skill phase. Run then changes the animation, ends and shows effects, and plays the extra
 * ones. FindTemplateError checks the same steps for names that do not exist, and reports the first
 * it finds.
 */
#include "race/athlete/animal_skill_base.h"

#include "engine/animation/animator.h"
#include "engine/data/templates.h"
#include "race/athlete/effect_handler.h"
#include "race/effects/game_effect_manager.h"
#include "roster/model/anim_hero_anim.h"

namespace racer::race {

namespace {

// Returns null if the model has no animator or the animator has no animations.
const engine::AnimationSet* GetAnimations(const AnimalSkillBase& model) {
  const auto* animator = model.GetObject().GetComponent<engine::Animator>();
  return animator ? animator->animations.Get() : nullptr;
}

bool HasEvent(const engine::AnimationSet& animations, const std::string& name) {
  return std::ranges::any_of(animations.GetStates(), [&](const engine::AnimationState& state) {
    return std::ranges::count(state.clip->events, name, &engine::ClipEvent::name) > 0;
  });
}

// Checks the names in the steps, because a wrong name would otherwise only be noticed during the
// skill.
std::string FindTemplateError(const AnimalSkillBase& model) {
  const engine::AnimationSet* animations = GetAnimations(model);
  // A model without steps passes without an animator. Past this line, animations is not null
  // inside the loop.
  if (!model.steps.empty() && !animations) return "steps of a skill need an athlete";
  for (const SkillStep& step : model.steps) {
    for (const SkillTrigger moment : step.at) {
      const std::string event = boost::describe::enum_to_string(moment, "");
      // Moments up to SkillNormal in the enum's order need no clip event, so the order of its
      // values matters here.
      if (moment > SkillTrigger::SkillNormal && !HasEvent(*animations, event)) {
        return "no clip of the athlete has the event \"" + event + "\"";
      }
    }
    if (!step.plays.empty() && !animations->Find(step.plays)) {
      return "there is no state \"" + step.plays + "\"";
    }
    for (const std::string& effect : step.ends) {
      if (!GameEffectManager::HasEffect(effect)) return "there is no effect \"" + effect + "\"";
    }
    for (const auto& [effect, node] : step.shows) {
      if (!GameEffectManager::HasEffect(effect)) return "there is no effect \"" + effect + "\"";
      // "." stands for the athlete itself and "free" for a place in the world, so neither is
      // looked up as a node.
      if (node != "." && node != "free" && !model.GetObject().Find(node)) {
        return "there is no node \"" + node + "\"";
      }
    }
  }
  // An empty text means that no error was found.
  return {};
}

}  // namespace

RACER_COMPONENT(AnimalSkillBase);
RACER_TEMPLATE_CHECK(AnimalSkillBase, &FindTemplateError);

void AnimalSkillBase::AnimEventHandler(const std::string& animationEvent) {
  AthleteRunner::AnimEventHandler(animationEvent);
  SkillTrigger moment;
  // Clips also carry events that are not skill moments. The conversion fails for those, and moment
  // is only read after it has succeeded. Nothing runs while RunType is None.
  if (RunType != race::RunType::None &&
      boost::describe::enum_from_string(animationEvent.c_str(), moment)) {
    RunSteps(moment);
  }
}

void AnimalSkillBase::RunSteps(SkillTrigger moment) {
  for (const SkillStep& step : steps) {
    const bool isNow = std::ranges::find(step.at, moment) != step.at.end();
    // A step with during set to None fits every phase. Any other value must equal the current
    // SkillFlagType.
    const bool isPhase = step.during == race::SkillFlagType::None || step.during == SkillFlagType;
    if (isNow && isPhase) Run(step);
  }
}

void AnimalSkillBase::Run(const SkillStep& step) {
  if (!step.plays.empty()) {
    // Sprint() keeps the animation's current speed. All other states play at the running speed.
    if (step.plays == "Sprint") {
      anim->Sprint();
    } else {
      anim->PlayAtRunSpeed(step.plays);
    }
  }
  // Ending comes before showing, so an effect named in both lists is recycled and then started
  // anew.
  for (const std::string& effect : step.ends) EffectHandler->RecycleEffect(effect, false);
  for (const auto& [effect, node] : step.shows) Show(effect, node);
  if (step.speedsUp) PlaySpeedUpEffect();
  if (step.jumps) PlayJumpEffect();
}

void AnimalSkillBase::Show(const std::string& effect, const std::string& node) {
  if (node != "free") return ShowEffect(effect, node == "." ? &GetObject() : FindBone(node));
  // A free effect gets the body's position and rotation of this moment instead of a parent to hang
  // on.
  const engine::Transform& place = body->GetTransform();
  BaseEffect* shown =
      GameEffectManager::Instance().ShowEffect(effect, place.GetPosition(), 1, place.GetRotation());
  // Registered under its name, the key that a later step's ends passes to RecycleEffect.
  // ShowEffect may return null, and then there is nothing to add.
  if (shown) EffectHandler->AddEffect(effect, *shown);
}

}  // namespace racer::race
