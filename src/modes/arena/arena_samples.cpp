/*
 * Registers samples that open the arena's dialogs with made-up data. Each sample first puts the
 * data where its dialog looks for it: in the race room, in a pushed message or in the dialog's
 * context. The helpers build a finished race, a race result and a battle report, and the samples
 * then open the dialog as the last step. The attack sample is the exception in that it takes its
 * opponent from the arena's current data.
 */
#include "core/dialog/samples.h"
#include "core/events/race_events.h"
#include "core/kits/time_kit.h"
#include "core/services/context.h"
#include "modes/arena/arena_manager.h"
#include "modes/arena/arena_pipeline.h"
#include "modes/arena/arena_result_dialog.h"
#include "modes/arena/arena_screens.h"
#include "modes/arena/arena_util.h"
#include "net/account/login_helper.h"
#include "net/push/receive_push.h"
#include "proto/message_json.h"
#include "race/room/battle_room_manager.h"
#include "race/units/animals_run_manager.h"
#include "race/units/game_core_manager.h"

namespace racer::modes {
namespace {

// Enters a room with three athletes on each side, which have all finished.
void EnterRoom() {
  auto& manager = race::BattleRoomManager::Instance();
  response::InitRoomInfo room;
  // The map holds a single user, whom ArenaResultDialog shows as the rival as long as the player's
  // own ID isn't 7.
  FromJson(
      R"({"mapId": 101, "userInfoMap": {"7": {"userId": "7", "name": "김민준"}}, "athleteInfo": [
      {"entityNumber": 1, "athleteModelId": 2102, "athleteName": "Pip", "powerLv": 3},
      {"entityNumber": 2, "athleteModelId": 2202, "athleteName": "Momo", "powerLv": 4},
      {"entityNumber": 3, "athleteModelId": 102, "athleteName": "Sunny", "powerLv": 3},
      {"entityNumber": 4, "athleteModelId": 1902, "athleteName": "Rumble", "powerLv": 3},
      {"entityNumber": 5, "athleteModelId": 202, "athleteName": "Biscuit", "powerLv": 3},
      {"entityNumber": 6, "athleteModelId": 502, "athleteName": "Ash", "powerLv": 2}]})",
      room);
  manager.RoomInit(room, std::make_shared<race::RoomRule>());
  // Decides which side a finish counts for. Units 1, 3 and 5 bring the player 120 + 85 + 70 = 275
  // points, and units 2, 4 and 6 bring the rival 100 + 58 + 47 = 205.
  race::GameCoreManager::Instance().AthleteData.PlayerUnits = {1, 3, 5};
  response::FieldEvent finish;
  FromJson(R"({"eventType": 6, "finishList": [
      {"entityNumber": 1, "rank": 1, "relayScore": 120, "combatPower": 148000},
      {"entityNumber": 2, "rank": 2, "relayScore": 100, "combatPower": 170200},
      {"entityNumber": 3, "rank": 3, "relayScore": 85, "combatPower": 139500},
      {"entityNumber": 5, "rank": 4, "relayScore": 70, "combatPower": 134000},
      {"entityNumber": 4, "rank": 5, "relayScore": 58, "combatPower": 161000},
      {"entityNumber": 6, "rank": 6, "relayScore": 47, "combatPower": 118800}]})",
           finish);
  // Creates a race scene for a moment, because finishes are only reported in a race scene.
  engine::SceneObject& track = engine::SceneObject::Create("race");
  track.AddComponent<race::AnimalsRunManager>();
  // Has to stay between adding the component and destroying the track, which exists only for this
  // call.
  manager.FieldEventOnAdd(finish);
  engine::Destroy(&track);
}

// Opens the result for a score before the race and its change. 1420 and 28 give a victory with
// 1448 points, 1420 and -12 a defeat with 1408.
void ShowComplete(int before, int change) {
  pb::CommonFinishResp message;
  FromJson(R"({"changes": [{"itemId": 201, "itemCnt": 850}, {"itemId": 101, "itemCnt": 120},
                           {"itemId": 501, "itemCnt": 40}]})",
           message);
  auto result = std::make_shared<ArenaFinishResult>();
  race::FinishResultUtil::Parse(*result, message);
  // A change of 0 counts as a defeat.
  result->IsWin = change > 0;
  result->BeforeScore = before;
  result->AfterScore = before + change;
  result->ScoreChange = change;
  core::Open<ArenaCompleteDialog>(
      ArenaCompleteCtx{{}, std::make_shared<race::RoomDetail>(), std::move(result)});
}

// Parses a report and dates it the given number of minutes before the current server time, so its
// age is the same whenever the sample runs. For example, 70 minutes put it 4200 seconds back.
pb::BattleLogInfo MakeReport(int minutes, const char* json) {
  pb::BattleLogInfo report;
  FromJson(json, report);
  report.set_ts(core::TimeKit::GetServerTime() - 60 * minutes);
  return report;
}

}  // namespace

RACER_SAMPLE(ArenaResultDialog) {
  // The room must be filled before the dialog opens, because Show reads the rival's name from it.
  EnterRoom();
  core::Open<ArenaResultDialog>(ArenaResultCtx{});
}

RACER_SAMPLE(ArenaCompleteDialog) { ShowComplete(1420, 28); }
RACER_SAMPLE(ArenaCompleteDialog, Lost) { ShowComplete(1420, -12); }

RACER_SAMPLE(ArenaBattleReportDialog) {
  // The reports combine both log types with both results. Their ages of 4 minutes, 70 minutes, 5
  // hours and 25 hours cover short and long times. Those with logType 1 carry the power in
  // defTeamInfo, those with logType 2 in atkTeamInfo.
  pb::BattleLogSync reports;
  *reports.add_battleloglist() = MakeReport(4, R"({"logType": 1, "result": 1, "scoreChange": 28,
      "curOtherScore": 1502, "defTeamInfo": {"teamPower": 421500}, "otherInfo":
      {"userID": "3", "nickname": "Amara", "faceURL": "local://avatar_animal_102"}})");
  *reports.add_battleloglist() = MakeReport(70, R"({"logType": 2, "result": 0, "scoreChange": -6,
      "curOtherScore": 1611, "atkTeamInfo": {"teamPower": 603000}, "otherInfo":
      {"userID": "4", "nickname": "김민준", "faceURL": "local://avatar_animal_2202"}})");
  *reports.add_battleloglist() = MakeReport(300, R"({"logType": 2, "result": 1, "scoreChange": 4,
      "curOtherScore": 1140, "atkTeamInfo": {"teamPower": 348000}, "otherInfo":
      {"userID": "5", "nickname": "Juniper", "faceURL": "local://avatar_animal_202"}})");
  *reports.add_battleloglist() = MakeReport(1500, R"({"logType": 1, "result": 0, "scoreChange": -8,
      "curOtherScore": 1760, "defTeamInfo": {"teamPower": 521200}, "otherInfo":
      {"userID": "6", "nickname": "Мария", "faceURL": "local://avatar_animal_502"}})");
  // Takes the route of a pushed message instead of handing the reports to the dialog, whose
  // context stays empty.
  net::ReceivePush("game.arena.battle.log.sync", ToJson(reports));
  core::Open<ArenaBattleReportDialog>();
}
RACER_SAMPLE(ArenaBattleReportDialog, Empty) {
  // An empty JSON object is a message without any reports.
  net::ReceivePush("game.arena.battle.log.sync", "{}");
  core::Open<ArenaBattleReportDialog>();
}

RACER_OPENING_TIME(ArenaSelectAttackDialog, 4);
RACER_OPENING_TIME(ArenaSelectDefenseDialog, 4);
RACER_SAMPLE(ArenaSelectAttackDialog) {
  const auto& opponents = core::Context::Services<ArenaManager>().ArenaMatchData.OpponentList;
  // Calling front on an empty list is undefined, so a default opponent stands in when none are on
  // offer.
  core::Open<ArenaSelectAttackDialog>(
      ArenaSelectAttackCtx{{}, opponents.empty() ? ArenaMatchOpponent() : opponents.front()});
}

RACER_OPENING_TIME(ArenaStagePromotionDialog, 7);
RACER_SAMPLE(ArenaStagePromotionDialog) {
  const auto* const before = ArenaUtil::GetStageByScore(1590);
  const auto* const after = ArenaUtil::GetStageByScore(1624);
  // Both stages are dereferenced below, so a missing one ends the sample with a clear message.
  // Whether the two stages differ isn't checked.
  if (!before || !after) throw std::runtime_error("the arena has no such stages");
  core::Open<ArenaStagePromotionDialog>(
      ArenaStagePromotionDialogCtx{{}, {1590, 1624, *before, *after, {}}});
}

RACER_OPENING_TIME(ArenaSeasonEndDialog, 4);
RACER_SAMPLE(ArenaSeasonEndDialog) {
  // Three rewards are enough to see the cells appear one after another.
  core::Open<ArenaSeasonEndDialog>(
      ArenaSeasonEndDialogCtx{{}, {1420, 994, {{901, 150}, {1301, 5}, {401, 20}}}});
}

}  // namespace racer::modes
