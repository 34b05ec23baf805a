/*
 * Tests the time trial and the relay on the server itself, from the request for a race to medals,
 * rankings and mail. Requests go through a test client, battles move only when the test steps
 * them, and Advance moves the calendar. A race usually takes two calls: one of the Ask helpers
 * starts it, and Finish steps the battles until its result is pushed. The state of both events is
 * kept in the player's stored pushes, which the tests read again after each step and sometimes
 * alter to reach a rare case.
 */
#include "server/races/activity_races.h"

#include <boost/json.hpp>

#include "proto/activity.pb.h"
#include "proto/battle_request.pb.h"
#include "proto/mail.pb.h"
#include "proto/match.pb.h"
#include "proto/message.pb.h"
#include "proto/message_json.h"
#include "server/athletes.h"
#include "server/battle/battles.h"
#include "server/entries.h"
#include "server/items.h"
#include "server/player_data.h"
#include "support/server_test.h"

namespace racer::server {
namespace {

using namespace server_api_params;

constexpr int Trial = 901, Relay = 1001;

// Takes place on a day on which both events are open.
class ActivityRacesTest : public test::ServerTest {
 protected:
  ActivityRacesTest() : client(Join()) {
    world->baseUrl = "http://127.0.0.1:1";
    client.session.Begin();
    // A relay takes three rounds with a different athlete in each, so the player needs enough
    // athletes to choose from.
    for (const int model : {202, 1302, 2202}) AddAthlete(GetPlayer(), model);
    Give(501, 5000);
    Advance(5);
  }

  Player& GetPlayer() { return client.player; }
  void Give(int item, int count) {
    Rewards rewards;
    AddReward(rewards, item, count);
    ChangeBalances(GetPlayer(), rewards);
  }
  // Returns a copy that later races do not change. Read it again after a race to get the new
  // ticket and score; changes must go through GetPush instead.
  TimingRaceNewData GetTrial() {
    return GetPush(GetPlayer(), Events::TimingRaceSync).timingracemap(0).value();
  }
  RelayRaceNewData GetRelay() {
    return GetPush(GetPlayer(), Events::RelayRaceSync).relayracemap(0).value();
  }
  std::vector<int> ListAthletes() {
    std::vector<int> ids;
    for (const AthleteInfo& athlete : GetPush(GetPlayer(), Events::AthSync).athleteinfo())
      ids.push_back(athlete.id());
    return ids;
  }
  // Makes the player the fastest in the trial's ranking.
  void TakeFirstRank() {
    // The states are stored first, so that the name of the ranking read below is the current one.
    GetPlayer().KeepStates();
    const auto& ranked = GetPlayer().GetStoredState("activities").at("timing").as_object();
    // The shortest time leads, so -1 beats any real time.
    world->GetRanking(std::string(ranked.at("ranking").as_string()))
        .Set(GetPlayer().GetUserId(), -1);
  }
  template <class Request>
  bool Ask(const char* event, int activity, const std::string& token, int athlete) {
    Request request;
    request.set_activityid(activity);
    request.set_matchtoken(token);
    request.set_athleteid(athlete);
    // Older pushes are dropped first, so that the refusal and the results seen afterwards belong
    // to this request.
    client.TakePushes();
    client.Send(event, request);
    return client.GetRefusal(event) == 0;
  }
  bool AskTrial(const std::string& token) {
    return Ask<TimingRaceReq>("timing.race.match", Trial, token, 0);
  }
  bool AskRelay(int athlete) {
    // The relay's current ticket is read on each call, so a refusal here is due to the athlete or
    // the state of the relay, not to an outdated ticket.
    return Ask<RelayRaceReq>("relay.race.match", Relay, GetRelay().matchinfo().matchtoken(),
                             athlete);
  }
  template <class Message>
  Message Finish(const std::string& event) {
    // Taking the pushes empties the client's list, so the match is kept in last and the others are
    // lost. Tests that need several kinds of pushes must not rely on finding them after Finish.
    const auto hasCome = [&] {
      std::vector<GeneralMsgData> pushes = client.TakePushes();
      for (GeneralMsgData& push : pushes) {
        if (push.event() == event) return last = push, true;
      }
      return false;
    };
    // The pushes are checked before the first step, because the result may already be there. The
    // limit ends the wait if the race never finishes.
    for (int frame = 0; frame < 5000 && !hasCome(); ++frame) world->battles->Advance();
    Message message;
    EXPECT_TRUE(last.event() == event && message.ParseFromString(last.data())) << event;
    return message;
  }
  std::shared_ptr<BattleRoom> EnterRelay() {
    // The room id comes with the result of matchmaking, which needs some steps of the battles
    // first.
    for (int frame = 0; frame < 20; ++frame) world->battles->Advance();
    const std::string roomId = client.Get<MatchResultResp>("game.relay.race.match.result").roomid();
    const auto room = world->battles->Find(GetPlayer(), roomId);
    room->Connect(this, {});
    return room;
  }
  void Quit() {
    proto::Msg frame;
    frame.set_type(proto::EVENT);
    frame.set_event("quit.mid.game");
    frame.set_data(request::General().SerializeAsString());
    EnterRelay()->Receive(frame.SerializeAsString());
    // The battle acts on the message in its next step, so the round is over when this returns.
    world->battles->Advance();
  }
  ActivityRankResp GetRanking(const std::string& mode, int activity, int page) {
    ActivityRankReq request;
    request.set_activityid(activity);
    request.set_page(page);
    client.Send(mode + ".race.rank", request);
    return client.Get<ActivityRankResp>("game." + mode + ".race.rank.sync");
  }

  test::ServerClient& client;
  GeneralMsgData last;
};

TEST_F(ActivityRacesTest, BestTimeEarnsMedalsAndRank) {
  EXPECT_EQ(GetRanking("timing", Trial, 1).selfinfo().rank(), 0);
  EXPECT_FALSE(AskTrial("another"));
  const std::string token = GetTrial().matchinfo().matchtoken();
  auto& records = GetPush(GetPlayer(), Events::BestRecordSync);
  const int scene = GetTrial().matchinfo().scenesid();
  // A record of 1 on the same map cannot be beaten. The trial must still report a new record and
  // its own time, which shows that the two are kept apart.
  GetEntry(*records.mutable_bestrecordmap(), scene).mutable_value()->set_mintime(1);
  ASSERT_TRUE(AskTrial(token));
  const auto first = Finish<TimingRaceFinishResp>("game.timing.race.finish");
  const int time = first.commonpvefinishresp().battletime();
  EXPECT_TRUE(first.activitychangeresp().newrecord());
  EXPECT_EQ(GetTrial().score(), time);
  EXPECT_EQ(first.commonpvefinishresp().bestrecord().mintime(), time)
      << "must be the best time of this trial";
  EXPECT_EQ(first.activitychangeresp().newstarstatus_size(), GetTrial().claimcnt());
  EXPECT_FALSE(AskTrial(token)) << "must accept each ticket only once";

  const ActivityRankResp page = GetRanking("timing", Trial, 1);
  EXPECT_GT(page.pagecount(), 3);
  ASSERT_GT(page.list_size(), 2);
  EXPECT_LE(page.list(0).score(), page.list(1).score());
  EXPECT_NE(page.list(0).userinfo().ext().find("TimeRaceModelId"), std::string::npos);
  EXPECT_EQ(page.selfinfo().score(), time);
  EXPECT_GT(page.selfinfo().rank(), 0);

  // Each medal is rewarded once.
  TimingRaceNewData& trial =
      *GetPush(GetPlayer(), Events::TimingRaceSync).mutable_timingracemap(0)->mutable_value();
  // A time meets a requirement by staying below it, so 1,000,000 puts all medals within reach. The
  // count of 2 marks the first two as already claimed.
  for (RewardRule& rule : *trial.mutable_rewardrule()) rule.set_reqvalue(1'000'000);
  trial.set_claimcnt(2);
  ASSERT_TRUE(AskTrial(GetTrial().matchinfo().matchtoken()));
  const auto second = Finish<TimingRaceFinishResp>("game.timing.race.finish");
  EXPECT_EQ(second.activitychangeresp().oldstarstatus_size(), 2);
  EXPECT_EQ(second.activitychangeresp().newstarstatus_size(), 5);
  std::int64_t coins = 0;
  for (const Reward& reward : second.commonpvefinishresp().changes())
    if (reward.itemid() == 801) coins += reward.itemcnt();
  // Only the third to fifth medals pay, 550 in all; a higher sum would mean that claimed medals
  // were paid again.
  EXPECT_EQ(coins, 120 + 180 + 250);
}

TEST_F(ActivityRacesTest, RelayRoundsAddUp) {
  const std::vector<int> athletes = ListAthletes();
  ASSERT_TRUE(AskRelay(athletes[0]));
  const auto first = Finish<RelayRaceFinishResp>("game.relay.race.finish");
  const int points = first.commonpvefinishresp().score();
  EXPECT_FALSE(AskRelay(athletes[0])) << "must refuse a resting athlete";
  EXPECT_EQ(GetRelay().relayracecnt(), 1);
  // The rounds are added up in the ranking rows, and the relay's own score changes only after the
  // third round.
  EXPECT_EQ(GetRelay().score(), 0) << "must not count an incomplete relay";
  ASSERT_EQ(GetRelay().relayracerank_size(), 8);

  // A player who leaves a round finishes last. The rivals stay the same.
  ASSERT_TRUE(AskRelay(athletes[1]));
  Quit();
  EXPECT_EQ(GetRelay().relayracecnt(), 2);
  ASSERT_EQ(GetRelay().relayracerank_size(), 8);
  int sum = 0;
  // The copy has to outlive the loop, since the rows of a temporary relay would be gone before the
  // first pass.
  const RelayRaceNewData relay = GetRelay();
  for (const RelayRaceRank& row : relay.relayracerank()) {
    sum += row.score();
    if (row.userid() == GetPlayer().GetUserId()) EXPECT_EQ(row.score(), points + 34);
  }
  // One round hands out 120 + 100 + 85 + 70 + 58 + 48 + 40 + 34 = 555 points, so two rounds give
  // 1110. This holds only if the same eight runners stay in the table.
  EXPECT_EQ(sum, 2 * (120 + 100 + 85 + 70 + 58 + 48 + 40 + 34));

  // The result of the last round shows the places in the whole relay.
  for (RelayRaceRank& row : *GetPush(GetPlayer(), Events::RelayRaceSync)
                                 .mutable_relayracemap(0)
                                 ->mutable_value()
                                 ->mutable_relayracerank())
    if (row.userid() == GetPlayer().GetUserId()) row.set_score(1000);
  // With 1000 points the player is out of reach, as a rival can collect at most 3 * 120 = 360. The
  // player must therefore be first in the final table, whatever the place in this round.
  ASSERT_TRUE(AskRelay(athletes[2]));
  const auto end = Finish<RelayRaceFinishResp>("game.relay.race.finish");
  // The comparison works both ways: the player has rank 1, and no one else has it.
  for (const RankResultEntry& entry : end.commonpvefinishresp().allrankresult())
    EXPECT_EQ(entry.value().rank() == 1, entry.value().userid() == GetPlayer().GetUserId());
  EXPECT_TRUE(end.activitychangeresp().newrecord());
  EXPECT_GT(end.commonpvefinishresp().score(), points + 34);
  EXPECT_EQ(GetRelay().score(), end.commonpvefinishresp().score());
  // The finished relay starts over, with no rounds and no resting athletes, while its score stays.
  EXPECT_EQ(GetRelay().relayracecnt(), 0);
  EXPECT_EQ(GetRelay().usedathlete_size(), 0);
  EXPECT_EQ(GetRanking("relay", Relay, 1).selfinfo().score(), GetRelay().score());
}

// The round ends before the next one begins, or as soon as the game has been restarted.
TEST_F(ActivityRacesTest, RoundFinishesAfterDroppedConnection) {
  const std::vector<int> athletes = ListAthletes();
  // Taking the events removes them, so each call counts only the results since the last time they
  // were taken.
  const auto getResults = [&] {
    const auto events = client.TakeEvents();
    return std::ranges::count(events, "game.relay.race.finish");
  };
  ASSERT_TRUE(AskRelay(athletes[0]));
  EnterRelay();
  // The request first ends the open round, which puts this athlete to rest, and is then refused
  // for that reason. So one result arrives although no new race begins.
  EXPECT_FALSE(AskRelay(athletes[0]));
  EXPECT_EQ(getResults(), 1);
  EXPECT_EQ(GetRelay().relayracecnt(), 1);
  EXPECT_TRUE(AskRelay(athletes[1]));
  EnterRelay();
  // The battles are not stepped here: the restart itself must finish the round.
  world->battles->OnGameRestarted(GetPlayer());
  EXPECT_EQ(getResults(), 1);
  EXPECT_EQ(GetRelay().relayracecnt(), 2);
}

TEST_F(ActivityRacesTest, CanceledMatchmakingIsNotARound) {
  const std::vector<int> athletes = ListAthletes();
  for (const int frames : {1, 60}) {  // during matchmaking, and after it
    // The same athlete is accepted in both passes, so a canceled match does not put anyone to rest
    // either.
    ASSERT_TRUE(AskRelay(athletes[0]));
    for (int frame = 0; frame < frames; ++frame) world->battles->Advance();
    client.Send("pvp.match.cancel", PvpSingleMatchReq());
    // A result that came despite the cancellation would have time to show up here.
    for (int frame = 0; frame < 2000; ++frame) world->battles->Advance();
    EXPECT_EQ(GetRelay().relayracecnt(), 0);
  }
}

// The relay is open from the middle to the end of the week.
TEST_F(ActivityRacesTest, EndedRelayStaysUntilNextOneStarts) {
  const std::int64_t first = GetRelay().basicinfo().activityperiodinfo().start();
  // The days add up to 4, 6 and 7. After 4 and 6 days the old relay is still the current one, and
  // after 7 the next has begun, exactly one week later. A newcomer joins at each point and must be
  // given the same period.
  for (const auto& [days, weeks] : {std::pair(4, 0), {2, 0}, {1, 1}}) {
    Advance(days * Day);
    Advance(5);
    EXPECT_EQ(GetRelay().basicinfo().activityperiodinfo().start(), first + weeks * Week);
    auto& newcomer = Join(fmt::format("newcomer {}", days));
    newcomer.session.Begin();
    EXPECT_EQ(newcomer.Get<RelayRaceNewSync>("game.relay.race.new.sync")
                  .relayracemap(0)
                  .value()
                  .basicinfo()
                  .activityperiodinfo()
                  .start(),
              first + weeks * Week);
  }
}

TEST_F(ActivityRacesTest, WeeklyWinnerGetsMailAndRankingRestarts) {
  ASSERT_TRUE(AskTrial(GetTrial().matchinfo().matchtoken()));
  Finish<TimingRaceFinishResp>("game.timing.race.finish");
  TakeFirstRank();
  // Clearing the score lets the next run count as a first time, so its late result has a chance to
  // disturb the ranking that was already paid.
  GetPush(GetPlayer(), Events::TimingRaceSync)
      .mutable_timingracemap(0)
      ->mutable_value()
      ->set_score(0);
  ASSERT_TRUE(AskTrial(GetTrial().matchinfo().matchtoken()));  // its result arrives too late
  Advance(Day);                                                // the trial has closed
  const auto letters = client.Get<MailChange>("mail.change");
  ASSERT_EQ(letters.mailitem_size(), 1);
  EXPECT_EQ(letters.mailitem(0).itemlist(0).itemid(), 17020132);
  // The race began while the trial was open and ends after the prize was sent. Taking the first
  // rank once more tempts the server to pay a second time.
  Finish<TimingRaceFinishResp>("game.timing.race.finish");
  TakeFirstRank();
  Advance(Minute);
  EXPECT_EQ(std::ranges::count(client.TakeEvents(), "mail.change"), 0) << "must pay only once";
  EXPECT_FALSE(AskTrial(GetTrial().matchinfo().matchtoken()));
  // By now the next week's trial has begun, which must not inherit the score or the medals.
  Advance(4 * Day);
  EXPECT_EQ(GetTrial().score(), 0);
  EXPECT_EQ(GetTrial().claimcnt(), 0);
}

TEST_F(ActivityRacesTest, WinnerOfPastWeekGetsMailOnReturn) {
  ASSERT_TRUE(AskTrial(GetTrial().matchinfo().matchtoken()));
  Finish<TimingRaceFinishResp>("game.timing.race.finish");
  TakeFirstRank();
  const std::int64_t start = GetTrial().basicinfo().activityperiodinfo().start();
  // Without a session the player is away, so the prize cannot be delivered when the week ends.
  GetPlayer().session = nullptr;
  for (int week = 1; week <= 10; ++week) {
    Advance(Week);
    // Each later week gets its own ranking, named by its start, with someone else as the winner.
    // The only prize due to the player is the one of the first week.
    world->GetRanking(fmt::format("timing {}", start + week * Week)).Set("200007", 1);
  }
  Restart();
  // The old ranking is gone before the player returns, so the prize must have been settled without
  // waiting for the login.
  EXPECT_EQ(world->GetRanking(fmt::format("timing {}", start)).GetCount(), 0u);
  test::ServerClient& back = Join();
  back.session.Begin();
  EXPECT_EQ(back.Get<MailChange>("mail.change").mailitem_size(), 1);
}

}  // namespace
}  // namespace racer::server
