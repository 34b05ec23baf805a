/*
 * Checks that the game and its server still agree after requests made at awkward moments: around
 * the end of a season, while another device claims the same rewards, and after the clock was set
 * back. Each test moves or interrupts the player's time, fires the whole table of actions through
 * DoAll, runs some frames and ends the pass with ExpectUpToDateTexts. That helper collects facts
 * from the running game, restarts it and collects them again, so a state that the game got wrong
 * locally shows up as a difference.
 */
#include "app/facts.h"
#include "app/played_game.h"
#include "athletes/capture/athlete_capture.h"
#include "core/dialog/common_msg_dialog.h"
#include "core/loading/transitions.h"
#include "core/services/context.h"
#include "economy/gifts/offline_res.h"
#include "economy/shop/goods_manager.h"
#include "economy/shop/shop_handler.h"
#include "modes/pvp/pvp_manager.h"
#include "net/account/login_helper.h"
#include "progression/battle_pass/battle_pass_manager.h"
#include "progression/career_road/career_road_mgr.h"
#include "progression/tasks/task_manager.h"
#include "proto/match.pb.h"
#include "race/flow/game_flow_manager.h"
#include "race/units/animals_run_manager.h"
#include "roster/athletes/athlete.h"
#include "server/period.h"
#include "server/timers.h"
#include "social/mail/mail_manager.h"
#include "support/raw_client.h"

namespace racer::app {
namespace {

using core::Context;

constexpr int DailyMilk = 1304;  // id of goods

// What the player can do at home.
constexpr void (*actions[])() = {
    [] {
      economy::ShopHandler::DoPurchase(
          Context::Services<economy::GoodsManager>().GetGoodsViewModel(DailyMilk));
    },
    [] {
      Context::Services<athletes::AthleteCapture>().CaptureByRandom.Capture(
          1, *core::TransitionFade::Instance(), {});
    },
    [] { Context::Services<economy::OfflineRes>().ClaimResReq(); },
    [] { social::MailBehavior::ClaimAll(); },
    [] {
      auto& tasks = Context::Services<progression::TaskManager>();
      // Groups without a claimable reward are skipped, so no request goes out for them.
      for (const int group : {progression::TaskGroupData::Daily, progression::TaskGroupData::Season,
                              progression::TaskGroupData::Career}) {
        if (tasks.IsClaimable(group)) tasks.OnClaimAllTasks(group);
      }
    },
    [] {
      auto& passes = Context::Services<progression::BattlePassManager>();
      for (const auto& [step, status] : passes.GetNowBp()->FreeClaimState) {
        if (status != economy::RewardStatus::CanClaim) continue;
        // Returns after the first claimable step, so one call claims one step at most and the loop
        // does not go on over the states after the claim.
        return passes.ClaimRwd(passes.GetNowBp()->Sid, step, pb::BP_REWARD_CLAIM_TYPE_NORMAL);
      }
    },
    [] {
      auto& road = Context::Services<progression::CareerRoadMgr>();
      const auto& cfg = progression::CareerRoadHandler::GetCfg();
      // Walks down from the highest claimable row to the nearest one whose style is ClaimStyleId.
      // If the index is 5 and only row 3 has that style, it asks for row 3. The walk stops at 0,
      // whose style is not checked.
      std::int32_t row = road.GetAllowClaimIndex();
      while (row > 0 && cfg.CareerRoadCfg.at(row).StyleId != cfg.ClaimStyleId) --row;
      road.ClaimReq(row);
    },
    [] {
      auto& races = Context::Services<modes::PvPManager>();
      // The selection has to be set before the race is requested.
      roster::AthleteSelected::MainSelectAthletes = {
          Context::Services<roster::Athlete>().MainAthleteId};
      races.StartGameReq(*races.GetTicket(), {});
    },
};

// Days, weeks and seasons end while the player is doing something.
class PeriodEndTest : public PlayedGameTest {
 protected:
  // Seconds until the season pass ends, and with it a day, a week and an arena season.
  static double GetTimeLeft() {
    // 42 days are exactly six weeks, which is why a week ends together with the season.
    // Milliseconds are divided as doubles to keep the fractions that the tests rely on.
    constexpr std::int64_t Season = 42 * server::Day;
    return static_cast<double>(server::Period::GetCurrent(Season).end) -
           static_cast<double>(engine::Time::UtcMilliseconds()) / 1000;
  }
  static void DoAll() {
    // Runs no frames between the actions, so later ones start before the game has had a frame to
    // handle earlier answers.
    for (const auto action : actions) action();
  }
  // Restarts the game, and checks that what it knew before matches what the server sends
  // afterwards.
  void ExpectUpToDateTexts() {
    // A failed assertion leaves only this helper; the calling test goes on with its next pass.
    ASSERT_TRUE(ComesHome());
    SyncWithServer();
    RunFor(1);
    const Facts known = CollectFacts();
    Restart(0);
    ASSERT_TRUE(ComesHome());
    SyncWithServer();
    for (const std::string& difference : FindDifferences(known, CollectFacts()))
      ADD_FAILURE() << difference;
  }
};

TEST_F(PeriodEndTest, RequestsAtPeriodEndStayConsistent) {
  // With 0.5 seconds left, advancing by 0.6 puts the requests 0.1 seconds after the end. In the
  // other pass they go out just before it, and the end falls into the 10 seconds that follow.
  for (const bool isOver : {true, false}) {
    SCOPED_TRACE(isOver);
    SyncWithServer(GetTimeLeft() - 60);
    ASSERT_TRUE(ComesHome());
    SyncWithServer(GetTimeLeft() - 0.5);
    if (isOver) engine::Time::AdvanceManualClock(0.6);  // screens have not noticed it yet
    DoAll();
    RunFor(10);
    ExpectUpToDateTexts();
  }
}

TEST_F(PeriodEndTest, SwitchingDevicesKeepsStateConsistent) {
  // With 0.0, RunFor runs no frame, so the other device claims before the game has processed any
  // answer. With 0.1, about six frames come first.
  for (const double before : {0.0, 0.1}) {
    SCOPED_TRACE(before);
    DoAll();
    RunFor(before);
    test::RawClient device(server->GetHttpUrl(), net::LoginHelper::GetUserToken());
    device.Enter();
    pb::TaskMultiClaimReq tasks;
    tasks.set_taskgroupid(progression::TaskGroupData::Daily);
    device.Send("task.claim.all", tasks);
    device.Send("idle.reward.claim.v2", pb::MailClaim());
    device.Send("mail.claim", pb::MailClaim());
    AwaitRequest("mail.claim");
    ExpectUpToDateTexts();
  }
}

// The server's clock is set back, too, as if it ran on the same machine.
TEST_F(PeriodEndTest, ClockSetBackBlocksNothing) {
  // Covers a step within a day, one of a whole day, and one longer than a season of 42 days.
  for (const double days : {0.2, 1.0, 50.0}) {
    SCOPED_TRACE(days);
    SyncWithServer(server::Day);
    const double running = engine::Time::SinceStart();
    const double now =
        static_cast<double>(engine::Time::UtcMilliseconds()) / 1000 - days * server::Day;
    // Starts the manual clock early by the time the game has been running, then advances it by as
    // much. With 100 seconds running and a target of 913600, it starts at 913500 and ends at
    // 913600.
    engine::Time::UseManualClock(static_cast<std::int64_t>((now - running) * 1000));
    engine::Time::AdvanceManualClock(running);
    SyncWithServer();
    SyncWithServer(2 * server::Hour);
    auto& gifts = Context::Services<economy::OfflineRes>();
    const auto claimed = gifts.LastClaimTime;
    gifts.ClaimResReq();
    // Fails after 5 seconds if the earlier clock keeps the new claim from counting.
    EXPECT_TRUE(Await([&] { return gifts.LastClaimTime > claimed; }, 5));
    DoAll();
    RunFor(1);
    ExpectUpToDateTexts();
  }
}

}  // namespace
}  // namespace racer::app
