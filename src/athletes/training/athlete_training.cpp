/*
 * Runs one level of training from the button's request to the end of its animation. The button
 * calls DoLvUpgrade(), which locks the screen, starts the waiting animation and asks the roster
 * for a level. The answer arrives on the event bus in OnUpgradeLv(), and OnPointsShown() follows
 * once the increases have been shown. There the button may request the next level, which starts
 * the cycle again. A refusal or a lost answer leaves this path through OnRequestFailed() or
 * ShowRecoveredLevel().
 */
#include "athletes/training/athlete_training.h"

#include "athletes/training/athlete_attr_panel.h"
#include "athletes/training/athlete_upgrade_btn.h"
#include "core/events/event_bus.h"
#include "core/services/context.h"
#include "core/settings/timer.h"
#include "engine/effects/particle_system.h"
#include "engine/scene/copy.h"
#include "net/push/refusals.h"
#include "net/push/ws_client_events.h"
#include "roster/athletes/athlete.h"
#include "roster/model/soldier_run_base.h"

namespace racer::athletes {

using core::Context;

RACER_COMPONENT(AthleteTraining);

namespace {

roster::Athlete& GetRoster() { return Context::Services<roster::Athlete>(); }

}  // namespace

void AthleteTraining::OnCreated() {
  core::Bus().Subscribe(engine::Bind<&AthleteTraining::OnUpgradeLv>(this));
}

void AthleteTraining::Setup(Screen value) {
  screen = std::move(value);
  upgradeBtn->Setup([this](float animScale) { DoLvUpgrade(animScale); }, screen.LongClick);
}

std::shared_ptr<roster::AthleteInfo> AthleteTraining::GetAthlete() const {
  return GetRoster().Find(curAthleteId);
}

void AthleteTraining::Show(std::int32_t athleteId) {
  curAthleteId = athleteId;
  const auto athlete = GetAthlete();
  if (!athlete) return;
  upgradeBtn->UpdateBtn(athlete);
  attrPanel->Show(*athlete);
}

// The request and the animations overlap only in part, so both are checked. LevelUp belongs to the
// roster and is not tied to the athlete shown here.
bool AthleteTraining::IsBusy() const {
  return GetRoster().LevelUp.IsExpected() || attrPanel->IsMoving();
}
bool AthleteTraining::IsPressed() const { return upgradeBtn->IsPressed(); }

void AthleteTraining::PlayLevelUp(const engine::ParticleSystem& effect,
                                  const roster::SoldierRunBase& model) {
  engine::ParticleSystem& played = engine::Instantiate(effect, &model.GetObject());
  engine::Transform& place = played.GetTransform();
  place.SetLocalScale(0.6f);
  place.SetLocalPosition(place.GetLocalPosition() - engine::Vector3(0, 0.2f, 0));
  // The copy is a child of the model, so it is removed by a timer after 3 seconds instead of
  // staying there.
  core::Timer::Schedule(
      3, [spent = engine::Ref(&played.GetObject())] { engine::Destroy(spent); }, played);
}

void AthleteTraining::DoLvUpgrade(float animScale) {
  const auto athlete = GetAthlete();
  roster::Athlete& roster = GetRoster();
  if (!athlete || roster.LevelUp.WarnIfUnderWay()) return upgradeBtn->Cancel();
  screen.Lock(true);
  attrPanel->ShowPrepareAnim(animScale);
  // The lock and the animation start before the request, so that OnRequestFailed() can undo both
  // if it is refused at once.
  if (!roster.UpgradeAthleteLv(curAthleteId)) {
    OnRequestFailed();
    return net::ShowFailure(net::WsClientEvents::AthUpAttrReq);
  }
  roster.LevelUp.Begin(*this, net::WsClientEvents::AthUpAttrReq, [this] { OnRequestFailed(); });
  isAwaiting = true;
  roster.LevelUp.FindAfterReconnect(
      [panel = engine::Ref(this), id = athlete->Id, level = athlete->Lv] {
        const auto now = GetRoster().Find(id);
        // A higher level than at the time of the request proves that it succeeded. If it was sent
        // at level 7, finding 8 counts as the answer, and finding 7 does not.
        if (!now || now->Lv <= level) return false;
        if (panel) panel->ShowRecoveredLevel(id);
        return true;
      });
}

// Shows the new level after the server's answer was lost. The individual increases were only in
// that answer.
void AthleteTraining::ShowRecoveredLevel(std::int32_t athleteId) {
  isAwaiting = false;
  if (athleteId != curAthleteId) return;
  // Ends the long press first, so that LongNextClick() in OnPointsShown() requests nothing.
  upgradeBtn->Cancel();
  Show(curAthleteId);
  OnPointsShown(false);
}

void AthleteTraining::OnRequestFailed() {
  isAwaiting = false;
  upgradeBtn->Cancel();
  attrPanel->CancelPrepareAnim();
  screen.Lock(false);
  // The level before this one may have announced a successor with `complete` = false, so the power
  // display is told here that none follows.
  screen.ShowPower(1, true);
}

// Only animates levels that this screen has requested. When the details cover the race preparation,
// both receive the answer, and the sounds of both would be heard.
void AthleteTraining::OnUpgradeLv(const pb::AthleteUpgradeLvResp& resp) {
  const bool isExpected = std::exchange(isAwaiting, false);
  const auto athlete = resp.athleteid() == curAthleteId ? GetAthlete() : nullptr;
  if (!athlete) return;
  // Read now, because LongNextClick() lowers the count behind IsLongClick() before the power is
  // shown.
  const bool wasLongClick = upgradeBtn->IsLongClick();
  upgradeBtn->UpdateBtn(athlete);
  if (isExpected) {
    attrPanel->ShowReadyAnim(resp, [this, wasLongClick] { OnPointsShown(wasLongClick); });
  } else if (!attrPanel->IsRising()) {  // the answer came too late to be animated
    attrPanel->Show(*athlete);
    screen.ShowPower(1, true);
  }
}

void AthleteTraining::OnPointsShown(bool wasLongClick) {
  constexpr float HoldSpeed = 1.6f;
  // Unlocks before LongNextClick(), which may request the next level within the call and lock the
  // screen again.
  screen.Lock(false);
  screen.Celebrate();
  // LongNextClick() also returns true if the request was refused at once, so the roster is asked
  // whether a level is really expected.
  const bool goesOn = upgradeBtn->LongNextClick() && GetRoster().LevelUp.IsExpected();
  screen.ShowPower(wasLongClick ? HoldSpeed : 1, !(wasLongClick && goesOn));
}

}  // namespace racer::athletes
