/*
 * Checks how actions, points, levels and time open rewards, and that nothing is paid twice. The
 * fixture enters one player, Give changes balances, and Ask sends requests and returns the
 * refusal. Tasks, the road and the pass are then read from the last pushes stored for the player
 * or sent to the client. Much of the code moves the clock: Advance lets time pass normally, while
 * AdvanceManualClock followed by LoginStep::RunAll imitates a login with a wrong clock.
 */
#include <boost/json.hpp>

#include "proto/activity.pb.h"
#include "proto/mail.pb.h"
#include "proto/message_json.h"
#include "proto/task.pb.h"
#include "server/athletes.h"
#include "server/entries.h"
#include "server/items.h"
#include "server/player_data.h"
#include "server/progression/battle_pass.h"
#include "server/progression/tasks.h"
#include "server/route.h"
#include "support/server_test.h"

// The player's progress: tasks, career road, season pass, timed activities.
namespace racer::server {
namespace {

using namespace server_api_params;

constexpr int Coin = 201, Milk = 101, Exp = 501, Trophy = 601, Points = 701, Claimable = 1,
              Claimed = 2;
// Letting this much time pass from a moment within a season leads into the next one.
constexpr double Season = 6 * Week;

class ProgressionTest : public test::ServerTest {
 protected:
  ProgressionTest() { client = &Enter(); }

  test::ServerClient& Enter() {
    test::ServerClient& joined = Join();
    joined.session.Begin();
    return joined;
  }
  Player& GetPlayer() { return client->player; }
  // A negative count takes items away.
  void Give(int item, std::int64_t count) {
    Rewards rewards;
    AddReward(rewards, item, count);
    ChangeBalances(GetPlayer(), rewards);
  }
  // Returns the task as last sent to the game.
  TaskItem FindTask(int taskId) {
    const TaskSync& tasks = GetPush(GetPlayer(), Events::TaskSync);
    for (const TaskGroupSync& group : tasks.items()) {
      for (const TaskItem& task : group.details()) {
        if (task.taskid() == taskId) return task;
      }
    }
    // An empty task has status 0, so a missing task fails the checks for Claimable and Claimed.
    return {};
  }
  // Relies on group n being at position n - 1. The order is that of the last push, so front() and
  // back() refer to places in the list.
  std::vector<int> ListTasks(int groupId) {
    const TaskSync& tasks = GetPush(GetPlayer(), Events::TaskSync);
    std::vector<int> ids;
    for (const TaskItem& task : tasks.items(groupId - 1).details()) ids.push_back(task.taskid());
    return ids;
  }
  // Returns 0 if the request was accepted, otherwise the reason for the refusal. Earlier pushes
  // are dropped, so whatever a test reads next was caused by this request.
  template <class Request>
  int Ask(const char* event, const Request& request) {
    client->TakePushes();
    client->Send(event, request);
    return client->GetRefusal(event);
  }
  int ClaimTask(int groupId, int taskId) {
    TaskClaimReq request;
    request.set_taskgroupid(groupId);
    request.set_taskid(taskId);
    return Ask("task.claim", request);
  }
  // The season is taken from the last push, so the claim is meant for the current one even after a
  // test has moved the clock. Bonus gifts have no step, so their tests pass 0.
  int ClaimPass(BpRewardClaimType type, int tier) {
    BpRewardClaimReq request;
    request.set_type(type);
    request.set_id(tier);
    request.set_sid(GetPush(GetPlayer(), Events::BattlePassSync).sid());
    return Ask("battlepass.claim", request);
  }

  // A pointer, because tests that restart the server have to switch to a newly joined client.
  test::ServerClient* client;
};

TEST_F(ProgressionTest, TasksCountActionsAndPayOnce) {
  CountAction(GetPlayer(), TaskAction::race, 6);
  client->TakePushes();
  // Task changes are sent as time passes, not at once when an action is counted.
  Advance(1);
  const auto change = client->Get<TaskChangeSync>("event.task.change");
  EXPECT_EQ(change.details(0).optype(), Update);
  EXPECT_EQ(FindTask(101).status(), Claimable);
  EXPECT_EQ(FindTask(111).curprog(), 1) << "must show the player's level";
  EXPECT_NE(ClaimTask(1, 121), 0) << "must refuse an incomplete task";

  EXPECT_EQ(ClaimTask(1, 101), 0);
  // The next task includes the races that were already run.
  const auto next = client->Get<TaskChangeSync>("event.task.change");
  ASSERT_EQ(next.details_size(), 2);
  EXPECT_EQ(next.details(0).details().status(), Claimed);
  EXPECT_EQ(next.details(1).optype(), Add);
  EXPECT_EQ(next.details(1).details().taskid(), 102);
  EXPECT_EQ(next.details(1).details().status(), Claimable);
  EXPECT_EQ(client->Get<ItemChangeResp>("game.item.change").rewardtype(), 23);
  EXPECT_NE(ClaimTask(1, 101), 0);

  // Now 6 + 10 = 16 races are counted. They complete task 102 and then 103, which follows it, so a
  // single request has to go on after the first payment. Task 104 shows the same 16 races.
  CountAction(GetPlayer(), TaskAction::race, 10);
  Advance(1);
  TaskMultiClaimReq all;
  all.set_taskgroupid(1);
  EXPECT_EQ(Ask("task.claim.all", all), 0);
  EXPECT_EQ(FindTask(103).status(), Claimed) << "must also claim complete tasks that follow";
  EXPECT_EQ(FindTask(104).curprog(), 16);
}

TEST_F(ProgressionTest, DailyTasksChangeAndSomeCanBeReplaced) {
  const std::vector<int> first = ListTasks(2);
  EXPECT_EQ(first.size(), 6u);
  for (const int closed : {206, 210, 213, 214}) {
    EXPECT_EQ(std::ranges::count(first, closed), 0) << "must not give a beginner task " << closed;
  }
  TaskRefreshReq refresh;
  refresh.set_taskgroupid(2);
  // Three replacements leave 2, 1 and 0, so the fourth request below must fail. The task at the
  // end of the list is replaced each time, and its successor must be a different one.
  for (int i = 0; i < 3; ++i) {
    refresh.set_taskid(ListTasks(2).back());
    EXPECT_EQ(Ask("task.refresh", refresh), 0);
    EXPECT_EQ(client->Get<TaskRefreshResp>("task.refresh").leftrefreshcnt(), 2 - i);
    EXPECT_NE(ListTasks(2).back(), refresh.taskid());
  }
  refresh.set_taskid(ListTasks(2).back());
  EXPECT_NE(Ask("task.refresh", refresh), 0);

  // Daily tasks are unlocked by a level, but count from the beginning of the day.
  for (const TaskAction action :
       {TaskAction::race, TaskAction::top3, TaskAction::win, TaskAction::levelup, TaskAction::idle,
        TaskAction::game, TaskAction::whistle, TaskAction::dress}) {
    // 500 of each action is enough to complete the first task, whichever the day has brought.
    CountAction(GetPlayer(), action, 500);
  }
  Advance(1);
  const int task = ListTasks(2).front();
  EXPECT_EQ(FindTask(task).status(), Claimable);
  // The task is complete, but the level is still too low. After the experience is added, the same
  // claim succeeds without further actions.
  EXPECT_NE(ClaimTask(2, task), 0);
  Give(Exp, 200);
  EXPECT_EQ(ClaimTask(2, task), 0);
  client->TakePushes();
  // A new day brings back the three replacements and starts the count of each daily task at 0.
  Advance(Day);
  EXPECT_EQ(client->Get<TaskGroupSync>("--task.group.refresh").leftrefreshcnt(), 3);
  for (const int id : ListTasks(2)) EXPECT_EQ(FindTask(id).curprog(), 0) << id;
}

TEST_F(ProgressionTest, ClaimingRoadRowPaysAllBelow) {
  // Enough trophies to reach row 4. Row 3 is claimed while the player has them, row 4 after they
  // are gone.
  Give(Trophy, 45);
  const std::int64_t coins = GetBalance(GetPlayer(), Coin);
  CareerRoadClaim request;
  for (const int wrong : {0, 5, 6, 99, -1}) {  // stages, not reached, no such rows
    request.set_claimindex(wrong);
    EXPECT_NE(Ask("career.road.claim.v2", request), 0) << wrong;
  }
  request.set_claimindex(3);
  EXPECT_EQ(Ask("career.road.claim.v2", request), 0);
  // The screen reads the new state when the claim is confirmed, so the state must arrive first.
  EXPECT_EQ(client->Get<PushCareerRoadClaimMsg>("game.career.road.claim").changes_size(), 3);
  EXPECT_EQ(client->TakeEvents(),
            (std::vector<std::string>{"game.career.road.v2.sync", "game.item.sync",
                                      "game.career.road.claim"}));
  EXPECT_EQ(GetBalance(GetPlayer(), Coin), coins + 500);
  // The rows up to 3 are paid now, so the same request must fail.
  EXPECT_NE(Ask("career.road.claim.v2", request), 0);
  // Rows that were reached once stay unlocked.
  Give(Trophy, -45);
  request.set_claimindex(4);
  EXPECT_EQ(Ask("career.road.claim.v2", request), 0);
}

TEST_F(ProgressionTest, PassRisesWithPointsAndEndsWithSeason) {
  Give(Points, 320);
  auto pass = client->Get<BattlePassSync>("game.battlepass.sync");
  // A step takes 100 points here: 320 points are step 3 and 20 points toward step 4.
  EXPECT_EQ(pass.bplv(), 3);
  EXPECT_EQ(pass.bplvprog(), 20);
  EXPECT_EQ(pass.freeclaimstate_size(), 30);
  EXPECT_EQ(ClaimPass(BP_REWARD_CLAIM_TYPE_NORMAL, 2), 0);
  EXPECT_NE(ClaimPass(BP_REWARD_CLAIM_TYPE_NORMAL, 2), 0);
  EXPECT_NE(ClaimPass(BP_REWARD_CLAIM_TYPE_NORMAL, 4), 0)
      << "must refuse a step that is not reached";
  EXPECT_NE(ClaimPass(BP_REWARD_CLAIM_TYPE_ADVANCE, 2), 0)
      << "must refuse paid rewards before the purchase";
  // The paid rewards open with the purchase, including those of steps reached before it.
  ActivatePass(GetPlayer(), 1201);
  EXPECT_EQ(ClaimPass(BP_REWARD_CLAIM_TYPE_ADVANCE, 2), 0);

  // 7400 points reach the last step. Each 350 points beyond it bring a gift, up to twenty.
  EXPECT_NE(ClaimPass(Bp_REWARD_CLAIM_TYPE_EXTRA, 0), 0);
  // The total becomes 7400 + 2 * 350 + 10 = 8110 points. The level counts the gifts as further
  // steps, 30 + 2 = 32, and 10 points remain as progress.
  Give(Points, 7400 - 320 + 2 * 350 + 10);
  pass = client->Get<BattlePassSync>("game.battlepass.sync");
  EXPECT_EQ(pass.bplv(), 32);
  EXPECT_EQ(pass.bplvprog(), 10);
  EXPECT_EQ(pass.extracnt(), 2);
  const std::int64_t coins = GetBalance(GetPlayer(), Coin);
  EXPECT_EQ(ClaimPass(Bp_REWARD_CLAIM_TYPE_EXTRA, 0), 0);
  // Both gifts are paid by one claim, 2000 coins each. The next claim finds none left.
  EXPECT_EQ(GetBalance(GetPlayer(), Coin), coins + 4000);
  EXPECT_NE(ClaimPass(Bp_REWARD_CLAIM_TYPE_EXTRA, 0), 0);

  // At the end of the season, the rewards that were reached but not claimed arrive by mail: all but
  // those of the second step, and a gift.
  const auto endSeason = [&] {
    client->TakePushes();
    Advance(Season);
    const auto letter = client->Get<MailChange>("mail.change").mailitem(0);
    std::map<int, std::int64_t> presents;
    // A later entry for the same item would replace an earlier one, so the sums below also need
    // the letter to list each item once.
    for (const Reward& present : letter.itemlist()) presents[present.itemid()] = present.itemcnt();
    return presents;
  };
  // Earns one more gift, which is left unclaimed for the mail.
  Give(Points, 350);
  std::map<int, std::int64_t> presents = endSeason();
  // 7200 coins belong to the free rewards, as the second season shows, and 16'500 to the paid
  // ones. The second step was already claimed, which takes away 600 coins and 250 milk, and the
  // open gift adds 2000.
  EXPECT_EQ(presents[Coin], 7200 - 600 + 16'500 + 2000);
  EXPECT_EQ(presents[Milk], 1100 + 3000 - 250);
  pass = client->Get<BattlePassSync>("game.battlepass.sync");
  EXPECT_EQ(pass.bplv(), 1);
  EXPECT_EQ(pass.extracnt(), 0);
  // The purchase counts for its own season, so the new one starts without the paid rewards.
  EXPECT_LT(pass.paidseason(), pass.sid());
  EXPECT_EQ(GetBalance(GetPlayer(), Points), 0);
  Give(Exp, 1000);  // unlocks the pass
  // 600 points beyond the last step would be enough for one gift if the pass had been bought.
  Give(Points, 8000);
  EXPECT_EQ(client->Get<BattlePassSync>("game.battlepass.sync").extracnt(), 0)
      << "must give bonus rewards only with the purchased pass";
  presents = endSeason();
  EXPECT_EQ(presents[Coin], 7200) << "must mail the free rewards without the pass";
  EXPECT_EQ(presents[Milk], 1100);
}

// The passes of some seasons have the same clothes.
TEST_F(ProgressionTest, PassReplacesOwnedClothes) {
  constexpr int Hat = 103120, ClothesCoin = 801;
  // The player owns the hat before the pass pays it, so the tenth step must bring clothes coins
  // instead of a second one.
  Give(Hat, 1);
  Give(Points, 8000);
  EXPECT_EQ(ClaimPass(BP_REWARD_CLAIM_TYPE_NORMAL, 10), 0);
  EXPECT_EQ(GetBalance(GetPlayer(), Hat), 1);
  EXPECT_GT(GetBalance(GetPlayer(), ClothesCoin), 0);
}

TEST_F(ProgressionTest, PassBringsAthleteForItsClothes) {
  ActivatePass(GetPlayer(), 1201);
  EXPECT_EQ(ClaimPass(BP_REWARD_CLAIM_TYPE_ADVANCE, 1), 0);
  const auto claimed = client->Get<PushBattlepassClaimMsg>("game.battlepass.claim");
  // The athlete comes first and the clothes second, and the checks below depend on this order.
  ASSERT_EQ(claimed.changes_size(), 2);
  const auto athlete = FindAthlete(GetPlayer(), claimed.changes(0).itemid());
  ASSERT_TRUE(athlete);
  // Clothes ids begin with the model they fit: 17020132 / 10'000 is 1702. The athlete must be of
  // that model, or the clothes would be of no use to the player.
  EXPECT_EQ(claimed.changes(1).itemid() / 10'000, athlete->athletebasicinfo().modelid());
}

TEST_F(ProgressionTest, EarlierBuyersOfThePassGetItsAthletes) {
  // The session begins later, because the state must first look like that of a buyer who claimed
  // the step before it brought an athlete.
  client = &Join("earlier");
  ActivatePass(GetPlayer(), 1201);
  // Marks the first paid step as claimed without paying anything.
  GetEntry(*GetPush(GetPlayer(), Events::BattlePassSync).mutable_payclaimstate(), 1)
      .set_value(Claimed);
  client->session.Begin();
  for (const bool isFirst : {true, false}) {
    // The step must be claimable once more in the first round. In the second it must be refused,
    // so the server has to remember across the restart that it has made up for the athlete.
    EXPECT_EQ(ClaimPass(BP_REWARD_CLAIM_TYPE_ADVANCE, 1) == 0, isFirst);
    Restart();
    client = &Join("earlier");
    client->session.Begin();
  }
}

TEST_F(ProgressionTest, MailOfThePassOutlastsLateClock) {
  const auto claimMails = [&] { return Ask("mail.claim", MailClaim()); };
  // Empties the mailbox first, so that the last claim depends on the mail of the pass.
  claimMails();
  Give(Exp, 1000);  // unlocks the pass
  Give(Points, 320);
  // The login with the clock 18 weeks behind changes the season and leaves the unclaimed steps to
  // the mail. When the clock is right again, that letter looks 18 weeks old but must still be
  // payable.
  engine::Time::AdvanceManualClock(-3 * Season);
  LoginStep::RunAll(GetPlayer());
  engine::Time::AdvanceManualClock(3 * Season);
  LoginStep::RunAll(GetPlayer());
  EXPECT_EQ(claimMails(), 0);
}

TEST_F(ProgressionTest, PassContinuesAfterTheClockWasWrong) {
  Give(Exp, 1000);  // unlocks the pass
  Give(Points, 320);
  EXPECT_EQ(ClaimPass(BP_REWARD_CLAIM_TYPE_NORMAL, 2), 0);
  // The jumps of each list add up to 0, so its last one returns to the original season. No earlier
  // jump in a list equals the last one, which the comparison below needs to tell the return from
  // the others.
  for (const std::vector<int>& jumps : {std::vector{-3, 3}, {3, -3}, {1, 1, -2}}) {
    for (const int seasons : jumps) {
      engine::Time::AdvanceManualClock(seasons * Season);
      LoginStep::RunAll(GetPlayer());
      // Another season starts without points, but the original one must get its 320 back.
      EXPECT_EQ(GetBalance(GetPlayer(), Points), seasons == jumps.back() ? 320 : 0);
    }
    EXPECT_NE(ClaimPass(BP_REWARD_CLAIM_TYPE_NORMAL, 2), 0) << "must not pay a step twice";
    EXPECT_NE(ClaimPass(BP_REWARD_CLAIM_TYPE_NORMAL, 3), 0) << "must not pay a mailed step again";
  }
  // 320 + 150 = 470 points reach step 4, which was neither claimed nor mailed before, so the pass
  // must still pay it.
  Give(Points, 150);
  EXPECT_EQ(ClaimPass(BP_REWARD_CLAIM_TYPE_NORMAL, 4), 0);
}

TEST_F(ProgressionTest, ActivitiesUnlockByLevelAndRestartWeekly) {
  constexpr const char* Event = "game.timing.race.new.sync";
  auto race = client->Get<TimingRaceNewSync>(Event).timingracemap(0).value();
  // 0 is locked and 1 is open, as the check after the level gain shows.
  EXPECT_EQ(race.basicinfo().lockstate(), 0);
  Give(Exp, 2000);
  client->TakePushes();
  Advance(3);
  EXPECT_EQ(client->Get<TimingRaceNewSync>(Event).timingracemap(0).value().basicinfo().lockstate(),
            1);
  // Writes a score straight into the stored push, so that the weekly reset has something to clear.
  GetPush(GetPlayer(), Events::TimingRaceSync)
      .mutable_timingracemap(0)
      ->mutable_value()
      ->set_score(51'000);
  client->TakePushes();
  Advance(Week);
  const auto next = client->Get<TimingRaceNewSync>(Event).timingracemap(0).value();
  EXPECT_EQ(next.score(), 0);
  EXPECT_EQ(next.basicinfo().lockstate(), 1);
  // The new period starts exactly one week after the old one, not at the moment when the change
  // was noticed.
  EXPECT_EQ(next.basicinfo().activityperiodinfo().start(),
            race.basicinfo().activityperiodinfo().start() + static_cast<std::int64_t>(Week));
  EXPECT_NE(next.matchinfo().mapid(), race.matchinfo().mapid());
  EXPECT_NE(next.rewardrule(0).reqvalue(), race.rewardrule(0).reqvalue());
}

TEST_F(ProgressionTest, GuideProgressIsStored) {
  const auto save = [&](int guide, int step) {
    GuideFinishReq request;
    request.add_guides(guide);
    request.set_guideindex(step);
    Ask("guide.save", request);
  };
  // Guide 8 is saved twice and keeps the later step. Guide 99 and the step 0 of guide 9 must leave
  // no trace in the stored state.
  for (const auto& [guide, step] : {std::pair(1, 1), {8, 1}, {8, 2}, {99, 1}, {9, 0}}) {
    save(guide, step);
  }
  EXPECT_EQ(ToJson(GetPush(GetPlayer(), Events::GuideSync)), R"({"guideState":{"1":1,"8":2}})");
}

TEST_F(ProgressionTest, PromotionsUnlockByLevelAndPauseOnceSeen) {
  // Begins the session again, as a reconnect does, because the promotions are sent at that point.
  const auto getPromotions = [&] {
    client->TakePushes();
    client->session.Begin();
    const auto sync = client->Get<AdvertisePosListResp>("game.advertisement.sync");
    std::vector<int> ids;
    for (const auto& ad : sync.adposlist(0).adlist()) ids.push_back(ad.adid());
    return ids;
  };
  // Reports the promotion as seen, which starts the pause before the next one.
  const auto see = [&](int id) {
    AdvertisementReportReq report;
    report.set_adid(id);
    Ask("advertisement.report", report);
  };
  EXPECT_EQ(getPromotions(), std::vector<int>());
  Give(Exp, 100'000);
  // The experience opens these by level, but they come one by one, with an hour between them.
  for (const int next : {1, 4, 3}) {
    EXPECT_EQ(getPromotions(), std::vector<int>{next}) << "must open only one at once";
    see(next);
    EXPECT_EQ(getPromotions(), std::vector<int>()) << "must open no others after a reconnect";
    Advance(Hour);
  }
  EXPECT_EQ(getPromotions(), std::vector<int>()) << "must omit offers that the lobby hides";
  Advance(3 * Day);
  EXPECT_EQ(getPromotions(), std::vector<int>{5});
  see(5);
  Advance(Hour);
  EXPECT_EQ(getPromotions(), std::vector<int>())
      << "must omit the promotion for athletes that the player lacks";
  // With these three athletes the promotion that was left out before can be offered.
  for (const int model : {502, 802, 1402}) AddAthlete(GetPlayer(), model);
  EXPECT_EQ(getPromotions(), std::vector<int>{2});
  // The times at which promotions were seen now lie about 100 days ahead. Waiting for them would
  // keep the lobby without promotions for months, so the first one must return at once.
  engine::Time::AdvanceManualClock(-100 * Day);
  EXPECT_EQ(getPromotions(), std::vector<int>{1}) << "must not wait for a wrong time";
}

}  // namespace
}  // namespace racer::server
