/*
 * Leads the player from the menu into a run and out again, and checks that a song can be played
 * before its dialog opens.
 */
#include "home/beat_run/beat_run_flow_manager.h"

#include "core/dialog/common_msg_dialog.h"
#include "core/dialog/tips_dialog.h"
#include "core/services/context.h"
#include "engine/data/localisation.h"
#include "engine/loop/time_freeze.h"
#include "home/beat_run/beat_run_battle_manager.h"
#include "home/beat_run/beat_run_manager.h"
#include "home/beat_run/beat_run_screens.h"

namespace racer::home {

using core::Context;
using engine::Localise;

void BeatRunFlowManager::EnterMenu() {
  BeatRunManager& activity = Context::Services<BeatRunManager>();
  // A table that yielded no rows is read again on the next visit.
  if (activity.LevelConfigs.empty()) {
    activity.LoadLevelConfigData();
    SelectedLevelIndex = 0;
  }
  core::Open<MenuDialog>();
}

bool BeatRunFlowManager::EnterRaceScene(std::int32_t levelId) {
  const bool isReady = Context::Services<BeatRunManager>().OnRaceLevelResp(levelId);
  if (isReady) {
    core::Open<BeatRunDialog>();
  } else {
    core::TipsDialog::ShowDialog(Localise("unknown_error"));
  }
  return isReady;
}

void BeatRunFlowManager::QuitClick() {
  core::CommonMsgDialogCtx question;
  question.Msg = Localise("confirm_quit_game");
  question.BtnTxtPositive = Localise("ui_leave");
  question.BtnTxtNegative = Localise("ui_stay");
  // The action owns the freeze, so time stands still until its last copy is destroyed, whichever
  // button is chosen. The run is looked up only on the click, because it may have ended by then.
  question.PositiveAction = [standstill = std::make_shared<engine::TimeFreeze>()] {
    if (const auto run = BeatRunBattleManager::Instance()) run->QuitGame();
  };
  core::Open<core::CommonMsgDialog>(std::move(question));
}

}  // namespace racer::home
