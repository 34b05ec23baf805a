/*
 * These tests give ArenaManager messages as the server would send them and check what it keeps,
 * what it requests in return and what it reports to the currency counts and the red dots. No
 * server answers here: Push delivers each message, and TakeRequests returns what the game has
 * sent. The manager's data is shared by the cases within a test, so the order of pushes matters.
 * The last tests check the result board's names and the stage lookups.
 */
#include "core/dialog/dialog.h"
#include "core/settings/player_prefs.h"
#include "economy/resources/currency_manager.h"
#include "engine/text/text.h"
#include "modes/arena/arena_manager.h"
#include "modes/arena/arena_screens.h"
#include "modes/arena/arena_util.h"
#include "proto/battle_response.pb.h"
#include "race/flow/game_flow_manager.h"
#include "race/room/battle_room_manager.h"
#include "support/player_test.h"
#include "ui/toolkit/red_dot_const.h"
#include "ui/toolkit/red_dot_manager.h"

namespace racer::modes {
namespace {

using core::Context;
using core::ResType;

// The server time that the game sees. The fixture does not reset it, so a test that depends on the
// time has to set it first.
std::int32_t now = 0;

class ArenaTest : public test::PlayerTest {
 protected:
  ArenaTest() {
    // The function reads the variable at each call, so assigning to it moves the clock at once.
    core::TimeKit::SetupServerTimeGetter([] { return now; });
  }
  ~ArenaTest() override { race::GameFlowManager::Instance().Dispose(); }

  static ArenaManager& GetArena() { return Context::Services<ArenaManager>(); }
  static int GetReportDot() {
    return Context::Services<ui::RedDotManager>().GetDotNum(
        ui::RedDotConst::HomeEventsActivityArenaReport);
  }
  // The two teams have different powers, 7 for the attacker and 9 for the defender, so a test can
  // tell which one a report has taken. The doubled braces are literal ones for fmt.
  static void PushReport(int logType, int time) {
    Push("game.arena.battle.log.change",
         fmt::format(R"({{"logType": {}, "ts": "{}", "otherInfo": {{"userID": "5"}},
                          "atkTeamInfo": {{"teamPower": 7}}, "defTeamInfo": {{"teamPower": 9}}}})",
                     logType, time));
  }
};

// A later state replaces the earlier one, even where it leaves a field out. The power of a lineup
// is the exception and survives.
TEST_F(ArenaTest, ServerStateReplacesAllButMissingLineupPower) {
  Push("game.arena.sync", R"({"score": 1200, "state": 2, "periodId": 7, "matchMapId": 103,
       "arenaTimeInfo": {"registerEnd": "99"}, "ticketInfo": {"ticketLeftCnt": 3},
       "arenaLayoutMap": {"1": {"AthleteLayout": [5, -1, 6], "layoutPower": 80}}})");
  // A reference, so the checks after the second push see the new state.
  ArenaData& data = GetArena().ArenaData;
  EXPECT_EQ(data.RewardStatus, economy::RewardStatus::CanClaim);
  EXPECT_EQ(data.LayoutData.LayoutData[ArenaLayoutType::Attack],
            (std::vector<std::int32_t>{5, -1, 6}));
  EXPECT_EQ(economy::ResHandler::GetResCnt(ResType::ArenaScore), 1200);
  EXPECT_EQ(economy::ResHandler::GetResCnt(ResType::ArenaTicket), 3);
  Push("game.arena.sync", R"({"arenaTimeInfo": {}, "ticketInfo": {}})");
  // Uses contains because reading with [] could insert the missing entry.
  EXPECT_FALSE(data.LayoutData.LayoutData.contains(ArenaLayoutType::Attack));
  EXPECT_EQ(data.LayoutData.LayoutPower[ArenaLayoutType::Attack], 80);
}

// The server may repeat its state before it has paid the reward. Repeated states must not lead to
// repeated claims, but a claim without an answer has to be sent again after a reconnect.
TEST_F(ArenaTest, SeasonRewardIsClaimedOnceIfPaidLate) {
  const auto sync = [] { Push("game.arena.sync", R"({"state": 2, "periodId": 7})"); };
  sync();
  core::Open<ArenaRankDialog>();
  for (int i = 0; i < 3; ++i) sync();
  // Marks the end of the requests under test. The loop below collects everything up to this one,
  // so a second claim could not go unnoticed.
  GetArena().PullBattleLogReq();
  Requests requests;
  while (requests.empty() || !requests.back().starts_with("arena.pull.battle.log"))
    std::ranges::copy(TakeRequests(1), std::back_inserter(requests));
  const auto count = [&](std::string_view event) {
    return std::ranges::count_if(requests, [&](const auto& one) { return one.starts_with(event); });
  };
  EXPECT_EQ(count("arena.period.reward.claim"), 1);
  EXPECT_EQ(count("arena.stage.rank"), 1) << "must request the ranking only once";

  // The claim may have been lost with the connection.
  core::Bus().Publish(core::EventStateReceived{});
  EXPECT_TRUE(TakeRequests(1).front().starts_with("arena.period.reward.claim"));
}

// The game adds tickets on its own while the server is silent. It adds one for each full period
// since the last calculation and moves that time forward by the periods it has used.
TEST_F(ArenaTest, TicketsRegenerateBetweenServerUpdates) {
  // In the first row, 1300 s have passed, which is two periods of 600 s: 1 + 2 = 3 tickets,
  // counted from 1000 + 1200 = 2200. In the second, three periods would give 7 tickets, but the
  // total of 5 limits them. A full count leaves the time alone, 599 s are not yet a period, and a
  // period of 0 adds nothing.
  const struct {
    int left, total, period, time, expected, from;
  } cases[] = {{1, 5, 600, 2300, 3, 2200},  // the remaining 100 s count toward the next ticket
               {4, 5, 600, 2900, 5, 2800},
               {5, 5, 600, 2300, 5, 1000},
               {1, 5, 600, 1599, 1, 1000},
               {1, 5, 0, 2300, 1, 1000}};
  for (const auto& one : cases) {
    Push("game.arena.ticket.change",
         fmt::format(R"({{"ticketInfo": {{"ticketLeftCnt": {}, "ticketTotalCnt": {},
                          "ticketCalTs": "1000", "perTicketTs": "{}"}}}})",
                     one.left, one.total, one.period));
    now = one.time;
    GetArena().ArenaTicketUpdate();
    const ArenaTicketData& tickets = GetArena().ArenaData.TicketData;
    EXPECT_EQ(tickets.LeftCount, one.expected);
    EXPECT_EQ(tickets.CalRecoverTime, one.from);
    // The currency count must follow too, as other screens read the tickets from there.
    EXPECT_EQ(economy::ResHandler::GetResCnt(ResType::ArenaTicket), one.expected);
  }
}

// Only attacks by others deserve a red dot, and it stays away once they have been seen, even if
// the same report is sent again.
TEST_F(ArenaTest, AttackReportsHaveRedDotUntilSeen) {
  // The time of the last look is stored in the player's preferences, so a value from an earlier
  // run could hide the dot.
  core::CPlayerPrefs::DeleteKey(core::PlayerKey{"Arena_RedDotShow"});
  PushReport(1, 50);  // an attack by the player
  EXPECT_EQ(GetReportDot(), 0);
  PushReport(2, 60);
  EXPECT_EQ(GetReportDot(), 1);
  const auto& reports = GetArena().ArenaBattleReportData.PlayerDataList;
  ASSERT_EQ(reports.size(), 2u);
  // New reports go to the front, so this is the attack by the rival, with the attacker's power. In
  // the next one the player attacked, so the defender's power counts. Both are the rival's.
  EXPECT_EQ(reports[0].Power, 7);
  EXPECT_EQ(reports[1].Power, 9);
  GetArena().DisableRedDot();
  EXPECT_EQ(GetReportDot(), 0);
  PushReport(2, 60);
  EXPECT_EQ(GetReportDot(), 0);

  Push("game.arena.battle.log.sync",
       R"({"limit": 2, "battleLogList": [{"ts": "3"}, {"ts": "2"}]})");
  PushReport(1, 70);
  // The limit is now 2, so the new report pushes out the oldest, the one from time 2.
  ASSERT_EQ(reports.size(), 2u);
  EXPECT_EQ(reports[0].Time, 70);
  EXPECT_EQ(reports[1].Time, 3);

  // After a launch, the newest report may be about the player's own attack.
  Push("game.arena.battle.log.sync",
       R"({"battleLogList": [{"ts": "90", "logType": 1}, {"ts": "80", "logType": 2}]})");
  EXPECT_EQ(GetReportDot(), 1);
}

// The room knows this user only by the key, so the board has to build a name from it.
TEST_F(ArenaTest, ResultNamesRivalWithoutNickname) {
  response::InitRoomInfo room;
  room.add_userinfomap()->set_key("8");
  race::BattleRoomManager::Instance().RoomInit(room, std::make_shared<race::RoomRule>());
  const auto* const board = core::Open<ArenaResultDialog>(ArenaResultCtx());
  const engine::SceneObject& rival = *board->GetObject().Find("competitorName");
  EXPECT_EQ(rival.GetComponent<engine::Text>()->GetText(), "Player_8");
  // The fixture's destructor does not close dialogs, so the test does it.
  core::Dialog<>::CloseAllDialogs();
}

TEST_F(ArenaTest, FindsStageByScoreAndAveragePower) {
  // 99 and 100 are the two sides of a stage's border, and a score beyond the last border stays in
  // stage 15.
  const std::pair<int, int> stages[] = {{0, 1}, {99, 1}, {100, 2}, {1'000'000, 15}};
  for (const auto& [score, stage] : stages)
    EXPECT_EQ(ArenaUtil::GetStageByScore(score)->Stage, stage);
  EXPECT_FALSE(ArenaUtil::GetStageByScore(-1));
  EXPECT_TRUE(ArenaUtil::GetSeasonReward(-1).empty());
  // Stage numbers outside the range are moved to its nearest end, whereas a negative score above
  // finds no stage at all.
  EXPECT_EQ(ArenaUtil::GetStageByStage(0)->Stage, 1);
  EXPECT_EQ(ArenaUtil::GetStageByStage(99)->Stage, 15);
  auto athlete = std::make_shared<roster::AthleteInfo>();
  athlete->BasicInfo.CombatPower = 3000;
  EXPECT_EQ(ArenaUtil::CalAvgPower({athlete, athlete}), 2000);  // one of the three slots is empty
}

}  // namespace
}  // namespace racer::modes
