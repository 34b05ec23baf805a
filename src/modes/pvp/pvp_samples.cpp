/*
 * Registers samples that open the trophy race screens, the rankings and the stage promotion with
 * prepared data. Race results and league states are written as JSON and go through the same
 * message types that the dialogs use. ReceiveResult also changes shared state, the tracked unit
 * and the room, which the result screens read while they open, so it has to run before them.
 */
#include "core/dialog/open.h"
#include "core/dialog/samples.h"
#include "core/events/event_bus.h"
#include "core/events/race_events.h"
#include "modes/pvp/pvp_complete_dialog.h"
#include "modes/pvp/pvp_screens.h"
#include "modes/pvp/pvp_select_dialog.h"
#include "modes/pvp/pvp_statistical_dialog.h"
#include "net/push/receive_push.h"
#include "progression/guide/guide_pipeline.h"
#include "progression/stages/stage_screens.h"
#include "proto/message_json.h"
#include "race/room/battle_room_manager.h"
#include "race/units/game_core_manager.h"
#include "roster/athletes/sample_roster.h"

namespace racer::modes {
namespace {

// Must match an entityNumber in the room and a key in allRankResult. Otherwise the statistical
// dialog finds neither the athlete's name nor the rank.
constexpr int PlayerUnit = 4;

// The player's race result, as the server sends it.
std::shared_ptr<const PvPFinishResult> ReceiveResult() {
  race::GameCoreManager::Instance().AthleteData.TrackedUnit = PlayerUnit;
  response::InitRoomInfo room;
  FromJson(R"({"mapId": 101, "athleteInfo": [{"entityNumber": 4, "athleteName": "Pip"}]})", room);
  race::BattleRoomManager::Instance().RoomInit(room, std::make_shared<race::RoomRule>());
  pb::CommonFinishResp message;
  // The key "4" in allRankResult is the player's unit. Its rank of 2 is below 4, so the
  // statistical dialog treats the race as won and plays the winning animation.
  FromJson(R"({"battleTime": 64820, "allRankResult": {"4": {"rank": 2}},
               "changes": [{"itemId": 601, "itemCnt": 24}, {"itemId": 201, "itemCnt": 1700},
                           {"itemId": 1001, "itemCnt": 3}],
               "finishRwdSource": [{"nameKey": "rwd_rank", "descKey": "rwd_rank_desc",
                                    "rwdInfo": {"itemId": 1001, "itemCnt": 3}}],
               "envInfo": {"weather": 1, "temperature": 21}})",
           message);
  auto result = std::make_shared<PvPFinishResult>();
  race::FinishResultUtil::Parse(*result, message);
  // The pace is set by hand after Parse, since the JSON above has no pace. Values are in
  // hundredths, so 1234 is shown as 12.34. With paceiseffect at 1 and the record flag set, the
  // panel takes its new-record branch.
  result->BattleStatistical.set_currentpace(1234);
  result->BattleStatistical.set_bestpace(1180);
  result->BattleStatistical.set_paceiseffect(1);
  result->BattleStatistical.set_isnewpacerecord(true);
  return result;
}

void OpenSelection() {
  // The roster is filled before the dialog opens, so that there are athletes to select from.
  roster::FillSampleRoster();
  core::Open<PvpSelectDialog>(PvpSelectDialogCtx{
      {}, {.MapId = 102, .ScenesId = 102, .TitleKey = "map_name_102", .RecommendPower = 2600}});
}

}  // namespace

RACER_SAMPLE(PvpSelectDialog) { OpenSelection(); }

RACER_SAMPLE(CommonGuideDialog, Milk) {
  OpenSelection();
  // The guide belongs on top of the selection screen, so it is started in a deferred callback and
  // not right after the call that opens the screen. The pipeline is looked up by its type, so its
  // position in the list does not matter.
  core::Later<PvpSelectDialog>([](PvpSelectDialog&) {
    constexpr int Milk = 4;
    auto guides = progression::MakeGuidePipelines();
    std::ranges::find(guides, net::GuidePipelineType::PvpMatch, &progression::GuidePipeline::Type)
        ->Execute(Milk, nullptr);
  });
}

RACER_SAMPLE(PvpStatisticalDialog) {
  // ReceiveResult is an argument here, so it has set the tracked unit and the room by the time
  // Open runs.
  core::Open<PvpStatisticalDialog>(PvpStatisticalCtx{{}, ReceiveResult(), {}});
}

RACER_SAMPLE(PvpCompleteDialog) {
  core::Open<PvpCompleteDialog>(
      PvpCompleteCtx{{}, std::make_shared<race::RoomDetail>(), ReceiveResult()});
}

RACER_SAMPLE(PvpResultDialog) {
  // Called for its side effect on the tracked unit; the returned result is dropped. The room it
  // sets up is initialized again below with three athletes, one of which is the player's unit 4.
  ReceiveResult();
  response::InitRoomInfo info;
  FromJson(R"({"mapId": 101, "athleteInfo": [
               {"entityNumber": 1, "name": "Rosalind", "athleteModelId": 602, "powerLv": 2},
               {"entityNumber": 4, "name": "Robin", "athleteModelId": 2102, "powerLv": 3},
               {"entityNumber": 5, "name": "김민준", "athleteModelId": 202, "powerLv": 2}]})",
           info);
  race::BattleRoomManager::Instance().RoomInit(info, std::make_shared<race::RoomRule>());
  core::Open<PvpResultDialog>(PvpResultCtx());
  // Publishes one finish per athlete after the dialog is open. Ranks start at 1 and the athlete
  // list at 0, hence rank - 1. The times come out as 52.7, 53.4 and 54.1 and the power as 60030,
  // 58860 and 57690, so a later rank is both slower and weaker.
  for (int rank = 1; rank <= info.athleteinfo_size(); ++rank) {
    core::EventAthleteReachFinish event;
    event.FinishState.set_rank(rank);
    event.FinishState.set_entitynumber(info.athleteinfo(rank - 1).entitynumber());
    event.FinishState.set_allspeedtime(52 + rank * 0.7);
    event.FinishState.set_combatpower(61200 - rank * 1170);
    core::Bus().Publish(event);
  }
}

RACER_SAMPLE(PvpRankTabsDialog) { core::Open<PvpRankTabsDialog>(); }
RACER_SAMPLE(PvpRankListDialog) { core::Open<PvpRankListDialog>(); }

RACER_OPENING_TIME(StagePromotionDialog, 7);
RACER_SAMPLE(StagePromotionDialog) {
  core::Open<progression::StagePromotionDialog>(progression::StagePromotionCtx{{}, 1480, 1512});
}

RACER_SAMPLE(PvpLeagueRankDialog) { core::Open<PvpLeagueRankDialog>(); }
RACER_SAMPLE(PvpLeagueRankDialog, Break) {
  net::ReceivePush("game.pvp.league.sync", R"({"nowPid": 8, "activityTime": {"registerEnd": 1}})");
  core::Open<PvpLeagueRankDialog>();
}
RACER_SAMPLE(PvpLeagueRankDialog, Claim) {
  // Compared with the Break sample, this push adds isJoin, a settlementPid of 7, which is one
  // before nowPid, and a reward list with a single interval.
  net::ReceivePush(
      "game.pvp.league.sync",
      R"({"nowPid": 8, "isJoin": 1, "settlementPid": 7, "activityTime": {"registerEnd": -1},
                       "rankRwds": [{"interval": {"start": 1, "end": -1},
                                     "rwds": [{"itemId": 801, "itemCnt": 80}]}]})");
  core::Open<PvpLeagueRankDialog>();
}

}  // namespace racer::modes
