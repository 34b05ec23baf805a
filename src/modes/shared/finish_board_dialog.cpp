/*
 * Fills the board with one row per finisher, from two sources: the finishers that the room already
 * holds when the board opens, and the events that arrive later. Both go through
 * CompleteAthleteAdd, which uses ShownRank to drop repeats. The way onward depends on the finish
 * result: until it has been received, a tap does nothing; after that, a tap closes the board and
 * runs OnClose from the context.
 */
#include "modes/shared/finish_board_dialog.h"

#include "core/audio/audio_controller.h"
#include "core/events/event_bus.h"
#include "core/events/race_events.h"
#include "engine/base/find_value.h"
#include "engine/task/waits.h"
#include "race/flow/game_flow_manager.h"
#include "race/room/battle_room_manager.h"
#include "race/units/game_core_manager.h"
#include "roster/model/dress_up_util.h"
#include "roster/model/portrait.h"

namespace racer::modes {

using engine::Bind;
using race::BattleRoomManager;

void FinishBoardDialog::OnCreated() {
  core::Bus().Subscribe(Bind<&FinishBoardDialog::OnAthleteReachFinish>(this));
  core::Bus().Subscribe(Bind<&FinishBoardDialog::OnReceiveFinishResult>(this));
}

void FinishBoardDialog::Show() {
  Dialog::Show();
  // The result may have arrived before the board opened, so its state is read here and not only on
  // the event.
  SetContinueView();
  for (const auto& [rank, finish] : BattleRoomManager::Room().SingleFinishData) {
    CompleteAthleteAdd(finish);
  }
  if (ShownRank.empty()) engine::StartTask(LeaveWhenEmpty(engine::Ref(this)));
}

// After a reconnect, the result may arrive before the finishers. If no finisher has arrived after
// half a second, the player has missed the end of the race, and the board is skipped.
engine::Task<> FinishBoardDialog::LeaveWhenEmpty(engine::Ref<FinishBoardDialog> board) {
  co_await engine::Seconds(0.5f);
  const auto race = race::GameFlowManager::Instance().GamePipeline;
  // The board or the race may be gone after the wait, so both are checked again. Without a result
  // there is nothing to move on to, and the board stays.
  if (!board || !board->ShownRank.empty() || !race || !race->GameData->FinishResult) co_return;
  race->HideFinishView();
  race->ShowResultView();
}

void FinishBoardDialog::OnAthleteReachFinish(const core::EventAthleteReachFinish& event) {
  CompleteAthleteAdd(event.FinishState);
}

void FinishBoardDialog::SetContinueView() {
  continueView->SetActive(race::GameFlowManager::Instance().ReceivedFinishResult());
}

void FinishBoardDialog::CompleteAthleteAdd(const response::SingleFinishState& finish) {
  // A finisher that comes both from the room and by event gets one row, because insert reports
  // false for a rank that is already in the set.
  if (!ShownRank.insert(finish.rank()).second) return;
  const int unit = finish.entitynumber();
  race::LeaderBoardItem& row = scroll->InstanceItem();
  const auto& units = race::GameCoreManager::Instance();
  row.Setup(finish.rank(), unit == units.GetTrackedUnit() || units.IsPlayerUnit(unit));
  // An athlete that the room does not know still gets a row with rank and extra text, but no name
  // or portrait is set.
  if (const auto* const athlete = engine::FindValue(BattleRoomManager::Room().Animals, unit)) {
    const response::AthleteInfo& info = *athlete;
    const auto& items = finish.selectitems();
    const bool hasWhistle = std::ranges::any_of(items, [](const auto& item) {
      return item.itemid() == static_cast<int>(core::ResType::ItemGoldWhistle);
    });
    row.SetText(info.athletemodelid(), info.skinid(), GetName(info),
                finish.combatpower() / core::GameConfig::INT_HUNDRED, info.powerlv(), hasWhistle);
    row.SetPortrait(roster::GetPortrait(info.athletemodelid(), info.skinid(),
                                        roster::DressUpUtil::ToFashionPart(info.clothes())));
  }
  row.SetExtraText(GetExtraText(finish));
  row.ItemDoMove();
  OnAdded(finish);
}

// Reports the event as handled even when the tap has no effect, so that going back cannot skip the
// wait for the result.
bool FinishBoardDialog::HandleBackEvent() {
  OnViewClick();
  return true;
}

void FinishBoardDialog::OnViewClick() {
  if (!race::GameFlowManager::Instance().ReceivedFinishResult()) return;
  core::AudioController::StopMusicFade();
  // Taken out of the context before Close, so that the call below does not depend on what closing
  // does to this dialog.
  const auto next = std::move(dialogContext.OnClose);
  Close();
  if (next) next();
}

}  // namespace racer::modes
