/*
 * Registers samples that open the beat run's dialogs with fixed data. The menu and run samples
 * start from OpenMenu, which feeds the player's results through ReceivePush, loads the songs, and
 * then enters the menu. That order matters because the menu reads the songs and the total score as
 * it opens. The result sample fills a record by hand and then pushes an answer.
 */
#include "core/dialog/dialog.h"
#include "core/dialog/samples.h"
#include "core/services/context.h"
#include "home/beat_run/beat_run_flow_manager.h"
#include "home/beat_run/beat_run_manager.h"
#include "home/beat_run/beat_run_screens.h"
#include "net/push/receive_push.h"
#include "ui/widgets/tab_button_hub.h"

namespace racer::home {
namespace {

void OpenMenu() {
  // The two best scores add up to 91480 + 57440 = 148920, the selfTrophy that the World sample
  // pushes.
  net::ReceivePush(
      "game.beat.run.sync",
      R"({"activityId": 1801, "levelScore": {"1": 91480, "2": 57440}, "basicInfo": {"lockState": 1}})");
  core::Context::Services<BeatRunManager>().LoadLevelConfigData();
  // An index is the level's ID less one, so 2 selects level 3, which has no score in the push.
  BeatRunFlowManager::Instance().SelectedLevelIndex = 2;
  BeatRunFlowManager::Instance().EnterMenu();
}

}  // namespace

RACER_SAMPLE(MenuDialog) { OpenMenu(); }
RACER_SAMPLE(MenuDialog, World) {
  OpenMenu();
  const engine::Ref dialog = core::FindOpenNamed("MenuDialog");
  // The ranking tab is opened before its page is pushed, because the panel drops rows of a page it
  // does not expect.
  engine::Ref(dialog->GetComponentInChildren<ui::TabButtonHub>())->Select(1);
  net::ReceivePush("game.beat.run.rank.sync", R"({"page": 1, "pageCount": 1, "selfTrophy": 148920,
      "selfRank": 214, "list": [
      {"rank": 1, "score": 452310, "userInfo": {"userID": "1", "nickname": "Haruka",
       "faceURL": "local://avatar_animal_2502", "groupInfo": {"groupName": "Night Owls"}}},
      {"rank": 2, "score": 447905, "userInfo": {"userID": "2", "nickname": "João",
       "faceURL": "local://avatar_animal_1002", "groupInfo": {"groupName": "Sunny Striders"}}},
      {"rank": 3, "score": 441220, "userInfo": {"userID": "3", "nickname": "김민준",
       "faceURL": "local://avatar_animal_802"}},
      {"rank": 4, "score": 438664, "userInfo": {"userID": "4", "nickname": "Zoë",
       "faceURL": "local://avatar_animal_402"}}]})");
}
RACER_SAMPLE(BeatRunDialog) {
  OpenMenu();
  // MenuDialog::EnterLevel would close the menu itself, but the run is entered directly here.
  core::CloseNamed("MenuDialog");
  (void)BeatRunFlowManager::Instance().EnterRaceScene(1);
}
RACER_SAMPLE(GameOverDialog) {
  GameOverDialogCtx result;
  result.Record = {.LevelId = 3,
                   .Score = 78240,
                   .Grade = 2,
                   .LevelName = "Savanna Hop",
                   .MaxCombo = 96,
                   .FullCombo = 112,
                   .IsNewRecord = true};
  core::Open<GameOverDialog>(std::move(result));
  // Pushed after Open because the dialog subscribes to EventGameOver in Show.
  net::ReceivePush("game.beat.run.sync", "{}");
}

}  // namespace racer::home
