/*
 * Turns the effect lists that come with a server event into visuals, sounds and camera shakes. An
 * event names the unit that triggers it and the unit that is affected, each with its own list of
 * view ids. For each id, React looks up a function in the table for athletes or for track objects
 * and calls it with the unit's data. Units without a model are filtered out before that, so the
 * functions use the model without a check.
 */
#include "race/units/server_effect_handler.h"

#include "core/audio/audio_controller.h"
#include "core/kits/collection_kit.h"
#include "engine/math/random.h"
#include "race/athlete/athlete_runner.h"
#include "race/athlete/effect_color_handler.h"
#include "race/athlete/operate_handler.h"
#include "race/effects/game_effect_manager.h"
#include "race/units/game_core_manager.h"
#include "race/units/game_core_setting.h"
#include "race/units/interact_unit.h"
#include "roster/model/anim_hero_anim.h"

namespace racer::race {

namespace {

// The functions below are only called for units that have a model.
engine::SceneObject* GetPlace(const AthleteUnitFullData& data) { return data.Model->body.Get(); }
engine::SceneObject* GetPlace(const InteractUnitFullData& data) { return &data.Model->GetObject(); }

// Works for both kinds of units, because the overloads of GetPlace pick the body of an athlete or
// the scene object of a track object.
void ShowOn(const auto& data, const std::string& effect) {
  GameEffectManager::Instance().ShowEffect(effect, {}, GetPlace(data));
}

void EffectAppearStar(const auto& data) { ShowOn(data, "operate_slow_down"); }
void EffectBang(const auto& data) { ShowOn(data, "operate_collision"); }
void EffectBeHitLight(const auto& data) { ShowOn(data, "operate_be_hit"); }

void EffectLean(const AthleteUnitFullData& data) { data.Model->anim->Impact(); }
void EffectAttackTurn(const AthleteUnitFullData& data) {
  data.Model->OperateHandler->OperateToAttack();
}
void EffectBeAttackTurn(const AthleteUnitFullData& data) {
  data.Model->OperateHandler->OperateBeAttack();
}
void EffectHealStream(const AthleteUnitFullData& data) { ShowOn(data, "HealStream_Effect"); }

void EffectBoomBlack(const AthleteUnitFullData& data) {
  constexpr engine::Color Soot{0x5E / 255.0f, 0x5E / 255.0f, 0x5E / 255.0f, 1};
  constexpr float Seconds = 2;
  ShowOn(data, "interact_boom");
  data.Model->EffectColorHandler->ChangeColor(Soot, Seconds);
}

// Shows a random emoji in [minValue, maxValue), or none. In the emoji list of icons.json, 0 is
// cheeky, 1 to 5 are angry, and 6 to 10 are proud.
void EffectRandomEmoji(const AthleteUnitFullData& data, int minValue, int maxValue) {
  constexpr int SarcasticEmoji = 0;
  const auto percent = static_cast<float>(GameCoreSetting::CoreConfig().EmoProbability);
  // EmoProbability is in percent: with 30, only draws below 0.3 show an emoji.
  if (!data.Mono || engine::Random::Shared().Value() >= percent * 0.01f) return;
  const bool isSarcastic = data.Model->BigAnimalData.TraitDict.contains(
      static_cast<int>(net::TraitType::SarcasticDisposition));
  // The trait replaces the range, so a sarcastic athlete shows emoji 0 whether the event calls for
  // a proud or an angry one.
  data.Mono->ShowEmoji(isSarcastic ? SarcasticEmoji
                                   : engine::Random::Shared().Range(minValue, maxValue));
}
// The upper bound is excluded, so 11 is needed to include emoji 10.
void EffectEmojiProud(const AthleteUnitFullData& data) { EffectRandomEmoji(data, 6, 11); }
void EffectEmojiAngry(const AthleteUnitFullData& data) { EffectRandomEmoji(data, 1, 6); }

// Whether the camera follows the athlete. Only then do effects shake the camera and make a sound.
bool IsFollowed(const AthleteUnitFullData& data) {
  return data.Data->UnitId == GameCoreManager::Instance().GetTrackedUnit();
}
// Mono is checked here, because the callers only guarantee the model.
void EffectCameraShake(const AthleteUnitFullData& data) {
  if (data.Mono && IsFollowed(data)) data.Mono->CameraImpulse();
}
void EffectKnockPlayer(const AthleteUnitFullData& data) {
  if (!IsFollowed(data)) return;
  core::AudioController::PlayShotWithLoad(
      core::CollectionKit::GetRandomValue(core::AudioConstant::SfxHitPlayers));
}

// True if the tracked athlete caused the event and the affected unit's list contains the light
// hit. The trigger's own list does not count.
bool IsOwnHit(const response::EventTrigger& trigger) {
  return trigger.triggerid() == GameCoreManager::Instance().GetTrackedUnit() &&
         std::ranges::count(trigger.effectactiveviewlist(), response::Attacked_Hit_Light,
                            &response::ActiveView::activeviewid) > 0;
}

// One row of a lookup table. The parameter keeps functions that need athlete data out of the table
// for track objects.
template <class FullData>
struct Reaction {
  response::ActiveViewId view;
  void (*show)(const FullData& data);
};
constexpr Reaction<AthleteUnitFullData> AthleteHandler[] = {
    {response::Attacked_Appear_Star, &EffectAppearStar},
    {response::Attacked_Lean, &EffectLean},
    {response::Attacked_Bang, &EffectBang},
    {response::Attack_Turn, &EffectAttackTurn},
    {response::Attacked_Hit_Light, &EffectBeHitLight},
    {response::Boom_Black, &EffectBoomBlack},
    {response::Proud_Emo, &EffectEmojiProud},
    {response::Anger_Emo, &EffectEmojiAngry},
    {response::Camera_Shake, &EffectCameraShake},
    {response::Common_Turn, &EffectBeAttackTurn},
    {response::Knock_Player, &EffectKnockPlayer},
    {response::HealStream, &EffectHealStream},
};
// Holds just the effects that need no more than a place to appear. Views without a row here, such
// as Camera_Shake, do nothing on a track object.
constexpr Reaction<InteractUnitFullData> InteractHandler[] = {
    {response::Attacked_Appear_Star, &EffectAppearStar},
    {response::Attacked_Bang, &EffectBang},
    {response::Attacked_Hit_Light, &EffectBeHitLight},
};

void React(const auto& handler, const auto& data, response::ActiveViewId view) {
  for (const auto& reaction : handler) {
    // Stops at the first match, so a second row with the same view would have no effect.
    if (reaction.view == view) return reaction.show(data);
  }
}

}  // namespace

void ServerEffectHandler::EffectsByServer(const response::EventTrigger& trigger) {
  // Comes on top of the regular effects below. The model check skips targets without an athlete
  // model, such as track objects.
  if (IsOwnHit(trigger)) {
    const auto rival = GameCoreManager::Instance().AthleteData.GetFullData(trigger.effectid());
    if (rival.Model) ShowOn(rival, "own_hit");
  }
  EffectsByServer(trigger.effectid(), trigger.effectactiveviewlist());
  EffectsByServer(trigger.triggerid(), trigger.triggeractiveviewlist());
}

void ServerEffectHandler::EffectsByServer(
    int unitId, const google::protobuf::RepeatedPtrField<response::ActiveView>& effectViews) {
  if (effectViews.empty()) return;
  const GameCoreManager& core = GameCoreManager::Instance();
  // The same id is looked up among athletes and track objects, and the model checks below decide
  // which table applies.
  const AthleteUnitFullData athlete = core.AthleteData.GetFullData(unitId);
  const InteractUnitFullData object = core.InteractData.GetFullData(unitId);
  for (const response::ActiveView& view : effectViews) {
    if (athlete.Model) React(AthleteHandler, athlete, view.activeviewid());
    if (object.Model) React(InteractHandler, object, view.activeviewid());
  }
}

}  // namespace racer::race
