/*
 * Lets the player pick an athlete for the race on the ticket and asks the PvP manager to start it.
 * The ticket in dialogContext is the shared state: DescribeRace builds the panel's context from
 * it, OnTicket replaces it, and StarGame sends it with the selected items. StarGame hides the
 * panel but leaves the dialog open, so OnMatchCancel can bring the selection back.
 */
#include "modes/pvp/pvp_select_dialog.h"

#include "core/events/event_bus.h"
#include "core/events/race_events.h"
#include "core/services/context.h"
#include "engine/data/localisation.h"
#include "modes/pvp/pvp_manager.h"
#include "modes/selection/athlete_select_panel.h"
#include "progression/stages/stage_display_item.h"
#include "progression/stages/stage_handler.h"

namespace racer::modes {

RACER_COMPONENT(PvpSelectDialog);

void PvpSelectDialog::OnCreated() {
  core::Bus().Subscribe(engine::Bind<&PvpSelectDialog::OnMatchCancel>(this));
  core::Context::Services<PvPManager>().Listener.Ticket +=
      engine::Bind<&PvpSelectDialog::OnTicket>(this);
}

void PvpSelectDialog::Show() {
  Dialog::Show();
  InitView();
}

// Runs on Show and again after a canceled match, so the stage is worked out from the current
// trophies each time.
void PvpSelectDialog::InitView() {
  stageItem->Setup(progression::StageHandler::CalStage(progression::StageHandler::Trophy()));
  selectPanel->SetUp(DescribeRace());
}

AthleteSelectCtx PvpSelectDialog::DescribeRace() {
  const GameTicket& ticket = dialogContext.GameTicket;
  return {.Title = engine::Localise(ticket.TitleKey, ticket.TitleParam),
          .MapId = ticket.MapId,
          .SuggestPower = ticket.RecommendPower,
          .AthleteRecommend = AthleteSelectPanel::Recommends(net::CompetitionType::SinglePvp),
          .OnConfirm = [this] { StarGame(); }};
}

// Shows the new race on offer, for example after the player has raced on another device.
void PvpSelectDialog::OnTicket() {
  const GameTicket* const ticket = core::Context::Services<PvPManager>().GetTicket();
  // Without a ticket the dialog keeps the one it has.
  if (!ticket) return;
  // Has to come before Follow, because DescribeRace reads the ticket from the context.
  dialogContext.GameTicket = *ticket;
  selectPanel->Follow(DescribeRace());
}

void PvpSelectDialog::StarGame() {
  // Set before the request, so that a cancel which arrives during the call is still taken as ours.
  isMatching = true;
  core::Context::Services<PvPManager>().StartGameReq(dialogContext.GameTicket,
                                                     selectPanel->GetSelectItems());
  selectPanel->Hide();
}

// Ignores the matchmaking of other races. The wardrobe, which covers this screen, leads to some.
void PvpSelectDialog::OnMatchCancel(const core::EventMatchCancel&) {
  // Reads and clears the flag in one step. A second cancel does nothing until StarGame has run
  // again.
  if (std::exchange(isMatching, false)) InitView();
}

void PvpSelectDialog::ActiveDialog() {
  Dialog::ActiveDialog();
  selectPanel->OnPanelShow();
}

void PvpSelectDialog::InactiveDialog() {
  Dialog::InactiveDialog();
  selectPanel->OnPanelHide();
}

}  // namespace racer::modes
