/*
 * Applies a frame's events to the units and shows how those units react. EventByServer makes one
 * change chosen by the event's type, while EffectsByServer plays the event's two lists of cues,
 * one for each side. Both find units by id at the moment of the call and keep no unit afterwards,
 * so an event for a unit that is gone or has no model yet simply does nothing. Cues go through
 * ShowCues, which serves athletes and track objects alike, though athletes know many more of them.
 */
#include "race/units/server_handlers.h"

#include "athletes/model/anim_hero_anim.h"
#include "core/audio/audio_controller.h"
#include "core/kits/collection_kit.h"
#include "core/platform/reg.h"
#include "engine/math/random.h"
#include "race/athlete/athlete_runner.h"
#include "race/athlete/effect_color_handler.h"
#include "race/athlete/operate_handler.h"
#include "race/effects/game_effect_manager.h"
#include "race/units/carry_unit.h"
#include "race/units/game_core_manager.h"
#include "race/units/game_core_setting.h"
#include "race/units/interact_unit.h"

namespace racer::race {

namespace {

const AthleteCoreData& Athletes() { return GameCoreManager::Instance().AthleteData; }
const InteractCoreData& Interacts() { return GameCoreManager::Instance().InteractData; }

// These are null when there is no such unit, or it has no model yet.
AthleteRunner* FindAthlete(int unitId) {
  const auto found = Athletes().ModelDict.find(unitId);
  return found == Athletes().ModelDict.end() ? nullptr : found->second->RunBase.Get();
}
InteractUnit* FindInteract(int unitId) {
  const auto found = Interacts().ModelDict.find(unitId);
  return found == Interacts().ModelDict.end() ? nullptr : found->second->InteractUnit.Get();
}
AthleteUnitMono* FindAthleteMono(int unitId) {
  const auto found = Athletes().MonoDict.find(unitId);
  return found == Athletes().MonoDict.end() ? nullptr : found->second.Get();
}

bool IsTracked(int unitId) { return unitId == GameCoreManager::Instance().GetTrackedUnit(); }

// A carried object flies from the one who throws it to the one who now has it.
void Throw(const response::EventTrigger& trigger) {
  if (!trigger.effectid() || !trigger.triggerid() || !trigger.objectid()) return;
  const AthleteUnitFullData receiver = Athletes().GetFullData(trigger.effectid());
  if (!receiver.Data) return;
  // The receiver must already own the object in its CarryUnitDict, since the flight is started on
  // the receiver's entry. The thrower only supplies the data passed along with it.
  const auto carried = receiver.Data->CarryUnitDict.find(trigger.objectid());
  if (carried == receiver.Data->CarryUnitDict.end() || !carried->second) return;
  carried->second->OnReceive(Athletes().GetFullData(trigger.triggerid()), receiver);
}

void ShowEffect(const std::string& name, engine::SceneObject* parent) {
  GameEffectManager::Instance().ShowEffect(name, {}, parent);
}

// The effect that a cue shows on whatever gets it; null for other cues.
const std::string* FindCueEffect(response::ActiveViewId view) {
  // The names are static so that the returned pointers stay valid after the call. Callers must not
  // free them.
  static const std::string slowDown = "operate_slow_down", collision = "operate_collision",
                           beHit = "operate_be_hit";
  switch (view) {
    case response::Attacked_Appear_Star:
      return &slowDown;
    case response::Attacked_Bang:
      return &collision;
    case response::Attacked_Hit_Light:
      return &beHit;
    default:
      return nullptr;
  }
}

struct EmojiRange {
  int first, last;
};
// Both ends are included. Emoji 0 lies outside both ranges because ShowRandomEmoji keeps it for
// sarcastic athletes.
constexpr EmojiRange AngryEmoji{1, 5}, ProudEmoji{6, 10};

void ShowRandomEmoji(int unitId, const AthleteRunner& model, EmojiRange range) {
  constexpr int SarcasticEmoji = 0;
  AthleteUnitMono* mono = FindAthleteMono(unitId);
  // The setting is a percentage: 30 gives 0.3, so a draw of 0.2 shows an emoji and a draw of 0.5
  // does not. With 0 nothing is shown, because a draw must be strictly below the limit.
  const float probability =
      static_cast<float>(GameCoreSetting::CoreConfig().EmoProbability) * 0.01f;
  if (!mono || engine::Random::Shared().Value() >= probability) return;
  // The trait overrides the range, so such an athlete shows the same emoji whether the cue is
  // proud or angry.
  const bool isSarcastic = model.BigAnimalData.TraitDict.contains(
      static_cast<int>(net::TraitType::SarcasticDisposition));
  // Range leaves out its upper end, hence the + 1: ProudEmoji calls Range(6, 11) and gets 6 to 10.
  mono->ShowEmoji(isSarcastic ? SarcasticEmoji
                              : engine::Random::Shared().Range(range.first, range.last + 1));
}

void ShowOnAthlete(int unitId, AthleteRunner& model, response::ActiveViewId view) {
  // 0x5E is 94, and 94 / 255 is about 0.37 in each channel, which makes an opaque dark grey.
  static const engine::Color soot{0x5E / 255.0f, 0x5E / 255.0f, 0x5E / 255.0f, 1};
  constexpr float SootSeconds = 2;
  engine::SceneObject* body = model.body.Get();
  switch (view) {
    case response::Attacked_Lean:
      return model.anim->Impact();
    case response::Attack_Turn:
      return model.OperateHandler->OperateToAttack();
    case response::Common_Turn:
      return model.OperateHandler->OperateBeAttack();
    case response::Boom_Black:
      ShowEffect("interact_boom", body);
      return model.EffectColorHandler->ChangeColor(soot, SootSeconds);
    case response::HealStream:
      return ShowEffect("HealStream_Effect", body);
    case response::Proud_Emo:
      return ShowRandomEmoji(unitId, model, ProudEmoji);
    case response::Anger_Emo:
      return ShowRandomEmoji(unitId, model, AngryEmoji);
    case response::Camera_Shake:
      // The shake is limited to the tracked unit, so that the view does not jolt for events that
      // happen to others.
      if (AthleteUnitMono* mono = FindAthleteMono(unitId); mono && IsTracked(unitId)) {
        mono->CameraImpulse();
      }
      return;
    case response::Knock_Player:
      // Unlike the effects above, the sound needs no scene object, only that the tracked unit is
      // the one concerned.
      if (IsTracked(unitId)) {
        core::AudioController::PlayShotWithLoad(
            core::CollectionKit::GetRandomValue(core::AudioConstant::SfxHitPlayers));
      }
      return;
    default:
      // Cues that track objects share are resolved in FindCueEffect, so both kinds of unit show
      // the same effect for them. A cue known to neither place is ignored.
      if (const std::string* effect = FindCueEffect(view)) ShowEffect(*effect, body);
  }
}

void ShowCues(int unitId,
              const google::protobuf::RepeatedPtrField<response::ActiveView>& effectViews) {
  // Saves both lookups for a side of the event that has no cues.
  if (effectViews.empty()) return;
  if (AthleteRunner* model = FindAthlete(unitId)) {
    for (const response::ActiveView& view : effectViews) {
      ShowOnAthlete(unitId, *model, view.activeviewid());
    }
  }
  // This is checked even if an athlete was found. Athletes and track objects share one range of
  // ids, so an id should match only one of the two.
  if (InteractUnit* unit = FindInteract(unitId)) {
    for (const response::ActiveView& view : effectViews) {
      // Track objects have no emoji, camera or turning, so cues such as Camera_Shake give null
      // here and are skipped.
      const std::string* effect = FindCueEffect(view.activeviewid());
      if (effect) ShowEffect(*effect, &unit->GetObject());
    }
  }
}

}  // namespace

// Which id matters depends on the type: an attack and a finished manual speed-up concern the
// trigger side, and the other types handled here act on the effect side. Throw needs both sides
// and the object.
void ServerEventHandler::EventByServer(const response::EventTrigger& trigger) {
  switch (trigger.effecttype()) {
    case response::Attack:
      if (InteractUnit* unit = FindInteract(trigger.triggerid())) unit->TriggerToAttack(trigger);
      return;
    case response::Attacked:
      if (InteractUnit* unit = FindInteract(trigger.effectid())) unit->TriggerToBeHit(trigger);
      return;
    case response::ObjectDie:
      if (InteractUnit* unit = FindInteract(trigger.effectid())) unit->TriggerToDie(trigger);
      return;
    case response::Throw:
      return Throw(trigger);
    case response::EnterSlide:
      if (AthleteRunner* model = FindAthlete(trigger.effectid())) {
        model->OperateHandler->OperateToSlide();
      }
      return;
    case response::ExitSlide:
      if (AthleteRunner* model = FindAthlete(trigger.effectid())) {
        model->OperateHandler->OperateToSlideEnd();
      }
      return;
    case response::ManualSpeedFinish:
      if (IsTracked(trigger.triggerid())) {
        core::Reg::EventDispatcher().DispatchEvent(core::AppEventType::Manual_Speed_Finish);
      }
      return;
    // Both directions play the same animation, which does not depend on whether the model grows or
    // shrinks.
    case response::ModelBigger:
    case response::ModelSmaller:
      if (AthleteUnitMono* mono = FindAthleteMono(trigger.effectid())) mono->DoModelScaleAnim();
      return;
    default:
      return;
  }
}

// The two sides are handled independently, so one may be missing while the other still reacts. If
// both ids are the same, that unit plays both lists, the effect side's first.
void ServerEffectHandler::EffectsByServer(const response::EventTrigger& trigger) {
  ShowCues(trigger.effectid(), trigger.effectactiveviewlist());
  ShowCues(trigger.triggerid(), trigger.triggeractiveviewlist());
}

}  // namespace racer::race
