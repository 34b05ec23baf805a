/*
 * Turns a frame's events into calls on the units they concern, by looking up the event's type in a
 * fixed table of small functions. Both entry points go through Handle and differ only in whether
 * the event counts as seen. A seen event runs the function of its type, while a missed one runs it
 * only if the table marks it as lasting, so a slide still starts or ends but an old hit or throw
 * is not replayed. Types without a row in the table are ignored.
 */
#include "race/units/server_event_handler.h"

#include "core/platform/reg.h"
#include "race/athlete/athlete_runner.h"
#include "race/athlete/operate_handler.h"
#include "race/units/carry_unit.h"
#include "race/units/game_core_manager.h"
#include "race/units/interact_unit.h"

namespace racer::race {

namespace {

using Trigger = response::EventTrigger;

// The attacker is on the trigger side of the event. EventAttacked and EventObjectDie look up the
// effect side instead.
void EventAttack(const Trigger& trigger) {
  if (InteractUnit* unit = GameCoreManager::Instance().FindInteract(trigger.triggerid())) {
    unit->TriggerToAttack(trigger);
  }
}

void EventAttacked(const Trigger& trigger) {
  if (InteractUnit* unit = GameCoreManager::Instance().FindInteract(trigger.effectid())) {
    unit->TriggerToBeHit(trigger);
  }
}

void EventObjectDie(const Trigger& trigger) {
  if (InteractUnit* unit = GameCoreManager::Instance().FindInteract(trigger.effectid())) {
    unit->TriggerToDie(trigger);
  }
}

// Lets a carried object fly from the thrower to the receiver.
void EventThrow(const Trigger& trigger) {
  // An id of 0 counts as not set, and a throw needs all three.
  if (!trigger.effectid() || !trigger.triggerid() || !trigger.objectid()) return;
  const AthleteCoreData& athletes = GameCoreManager::Instance().AthleteData;
  const AthleteUnitFullData receiver = athletes.GetFullData(trigger.effectid());
  if (!receiver.Data) return;
  // The object is looked up with the receiver, not the thrower, so the receiver's CarryUnitDict
  // must already hold it when the event arrives. Otherwise there is no flight.
  const auto carried = receiver.Data->CarryUnitDict.find(trigger.objectid());
  if (carried == receiver.Data->CarryUnitDict.end() || !carried->second) return;
  carried->second->OnReceive(athletes.GetFullData(trigger.triggerid()), receiver);
}

void EventEnterSlide(const Trigger& trigger) {
  if (AthleteRunner* model = GameCoreManager::Instance().FindAthlete(trigger.effectid())) {
    model->OperateHandler->OperateToSlide();
  }
}

void EventExitSlide(const Trigger& trigger) {
  if (AthleteRunner* model = GameCoreManager::Instance().FindAthlete(trigger.effectid())) {
    model->OperateHandler->OperateToSlideEnd();
  }
}

void EventManualSpeedFinish(const Trigger& trigger) {
  // The dispatched event carries no unit id, so finishes of other units must be dropped here.
  if (trigger.triggerid() != GameCoreManager::Instance().GetTrackedUnit()) return;
  core::Reg::EventDispatcher().DispatchEvent(core::AppEventType::Manual_Speed_Finish);
}

void EventModelScale(const Trigger& trigger) {
  const auto athlete = GameCoreManager::Instance().AthleteData.GetFullData(trigger.effectid());
  if (athlete.Mono) athlete.Mono->DoModelScaleAnim();
}

// Events without a Handler only show effects; see ServerEffectHandler.
struct Handler {
  response::EventTriggerType type;
  void (*handle)(const Trigger& trigger);
  bool lasts = false;  // starts or ends a lasting state
};
constexpr Handler HandlerDict[] = {
    {response::Attack, &EventAttack},
    {response::Throw, &EventThrow},
    {response::EnterSlide, &EventEnterSlide, true},
    {response::ExitSlide, &EventExitSlide, true},
    {response::Attacked, &EventAttacked},
    {response::ManualSpeedFinish, &EventManualSpeedFinish, true},
    {response::ObjectDie, &EventObjectDie},
    {response::ModelBigger, &EventModelScale},
    {response::ModelSmaller, &EventModelScale},
};

void Handle(const Trigger& trigger, bool isSeen) {
  for (const Handler& handler : HandlerDict) {
    if (handler.type != trigger.effecttype()) continue;
    // A missed EnterSlide still runs because its row has lasts set, but a missed Attack is
    // dropped.
    if (isSeen || handler.lasts) handler.handle(trigger);
    return;
  }
}

}  // namespace

void ServerEventHandler::EventByServer(const Trigger& trigger) { Handle(trigger, true); }
void ServerEventHandler::ApplyMissedEvent(const Trigger& trigger) { Handle(trigger, false); }

}  // namespace racer::race
