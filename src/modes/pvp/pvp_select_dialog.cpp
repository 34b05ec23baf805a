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
}

void PvpSelectDialog::Show() {
  Dialog::Show();
  InitView();
}

void PvpSelectDialog::InitView() {
  const GameTicket& ticket = dialogContext.GameTicket;
  stageItem->Setup(progression::StageHandler::CalStage(progression::StageHandler::Trophy()));
  selectPanel->SetUp(
      {.Title = engine::Localise(ticket.TitleKey, ticket.TitleParam),
       .MapId = ticket.MapId,
       .SuggestPower = ticket.RecommendPower,
       .AthleteRecommend = AthleteSelectPanel::Recommends(net::CompetitionType::SinglePvp),
       .OnConfirm = [this] { StarGame(); }});
}

void PvpSelectDialog::StarGame() {
  core::Context::Services<PvPManager>().StartGameReq(dialogContext.GameTicket,
                                                     selectPanel->GetSelectItems());
  selectPanel->Hide();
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
