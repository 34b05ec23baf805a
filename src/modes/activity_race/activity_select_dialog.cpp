/*
 * Lets the player pick an athlete and start an activity race, with the kind of race supplied by
 * subclasses. Race data flows from the manager through DescribeRace into the panel, and the
 * panel's confirmation comes back through StarGame to the manager. The flag isMatching links a
 * start to a later cancellation, which sets the panel up again.
 */
#include "modes/activity_race/activity_select_dialog.h"

#include "core/dialog/tips_dialog.h"
#include "core/events/event_bus.h"
#include "core/events/race_events.h"
#include "engine/data/localisation.h"
#include "modes/selection/athlete_select_panel.h"

namespace racer::modes {

using progression::ActivityDataUtil;

void ActivitySelectDialog::OnCreated() {
  core::Bus().Subscribe(engine::Bind<&ActivitySelectDialog::OnMatchCancel>(this));
  core::Bus().Subscribe(engine::Bind<&ActivitySelectDialog::OnActivityUpdate>(this));
}

void ActivitySelectDialog::Show() {
  Dialog::Show();
  InitView();
}

// Also resets the panel after a refused start or a cancellation. Without data for the activity
// there is nothing to select, so the dialog closes.
void ActivitySelectDialog::InitView() {
  const auto data = GetManager().GetRaceData(dialogContext.ActivityId);
  if (!data) return Close();
  selectPanel->SetUp(DescribeRace(*data));
}

AthleteSelectCtx ActivitySelectDialog::DescribeRace(const ActivityRaceData& data) {
  AthleteSelectCtx ctx{.MapId = data.GameTicket.MapId,
                       .SuggestPower = data.GameTicket.RecommendPower,
                       .AthleteRecommend = AthleteSelectPanel::Recommends(type),
                       .OnConfirm = [this] { StarGame(); }};
  // Runs last, so a subclass can also replace the values set above.
  FillContext(data, ctx);
  return ctx;
}

// Updates the panel, because the server may have counted a round that the player left, or a new
// week may have begun.
void ActivitySelectDialog::OnActivityUpdate(const progression::EventActivityUpdate& update) {
  if (update.ActivityId != dialogContext.ActivityId) return;
  if (const auto data = GetManager().GetRaceData(update.ActivityId))
    selectPanel->Follow(DescribeRace(*data));
}

void ActivitySelectDialog::StarGame() {
  const std::int32_t id = dialogContext.ActivityId;
  const auto& time = GetManager().GetActivityTotalData(id)->ActivityBasicData.ActivityTime;
  // The race may have ended while the dialog was open, so both periods are tested again before a
  // request is sent.
  if (!ActivityDataUtil::InActive(time) || !ActivityDataUtil::InRegisterActive(time)) {
    InitView();
    return core::TipsDialog::ShowDialog(engine::Localise("label_event_relay_rest"));
  }
  // Set before the request, so that a cancellation published during the call is not ignored.
  isMatching = true;
  GetManager().StartGameReq(id, *GetManager().GetRaceData(id), selectPanel->GetSelectItems());
  selectPanel->Hide();
}

// Ignores the matchmaking of other races, as PvpSelectDialog does.
void ActivitySelectDialog::OnMatchCancel(const core::EventMatchCancel&) {
  // Clears the flag while reading it, so a second cancellation does nothing.
  if (std::exchange(isMatching, false)) InitView();
}

void ActivitySelectDialog::ActiveDialog() {
  Dialog::ActiveDialog();
  selectPanel->OnPanelShow();
}

void ActivitySelectDialog::InactiveDialog() {
  Dialog::InactiveDialog();
  selectPanel->OnPanelHide();
}

ActivityRaceCtx ActivitySelectDialog::Leave() {
  // Copied before Close, so the returned context does not depend on the closed dialog. The value
  // true below marks the way back.
  const std::int32_t id = dialogContext.ActivityId;
  Close();
  return {{}, id, true};
}

bool ActivitySelectDialog::HandleBackEvent() {
  ClickClose();
  return true;
}

}  // namespace racer::modes
