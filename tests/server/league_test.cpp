/*
 * Checks the weekly league through test clients: stars are added to a player, the clock is moved
 * past the end of a week, and the reward for the reached rank is claimed. Results are read from
 * the sync message and from the balance before and after a claim. Restarts in between check that
 * stars, ranks and claims outlive the running world.
 */
#include "server/races/league.h"

#include "proto/pvp.pb.h"
#include "server/items.h"
#include "support/server_test.h"

namespace racer::server {
namespace {

using namespace server_api_params;

constexpr int Gems = 901;
constexpr const char* Sync = "game.pvp.league.sync";

class LeagueTest : public test::ServerTest {
 protected:
  // Returns the name of the current week's ranking.
  std::string GetName() {
    // The week's number is read through a separate player who never gets stars. The deletion test
    // needs the name before it moves the clock, because nowpid changes with the week.
    test::ServerClient& client = Join("visitor");
    client.session.Begin();
    return fmt::format("league {}", client.Get<PvpLeagueSync>(Sync).nowpid());
  }
  static void Race(Player& player, std::int64_t stars) {
    Rewards experience;
    AddReward(experience, 501, 10);
    ChangeBalances(player, experience);
    AddLeagueStars(player, stars);
  }
};

TEST_F(LeagueTest, StarsOfTheWeekDetermineTheReward) {
  test::ServerClient& client = Join();
  const std::int64_t before = GetBalance(client.player, Gems);
  AddLeagueStars(client.player, 8);
  const auto joined = client.Get<PvpLeagueSync>(Sync);
  EXPECT_EQ(joined.isjoin(), 1);
  EXPECT_EQ(joined.nowscore(), 8);
  // Adds to the 8 stars already counted, which is enough for first place.
  AddLeagueStars(client.player, 100'000);
  EXPECT_EQ(client.Get<PvpLeagueSync>(Sync).selfrank(), 1);
  client.Send("pvp.league.claim");  // not yet
  EXPECT_EQ(GetBalance(client.player, Gems), before);

  // After two weeks away from the game, the prize is still there, and is paid once.
  Restart();
  Advance(2 * 604800);
  test::ServerClient& later = Join();
  later.Send("pvp.league.claim");
  const auto change = later.Get<ItemChangeResp>("game.item.change");
  EXPECT_EQ(change.rewardtype(), static_cast<int>(net::ItemChangeType::PvpLeagueType));
  // Both claims are measured from the balance noted before the restart: the first adds 200, and
  // the second must leave it at 200 rather than 400.
  EXPECT_EQ(GetBalance(later.player, Gems), before + 200);
  later.Send("pvp.league.claim");
  EXPECT_EQ(GetBalance(later.player, Gems), before + 200);
  EXPECT_EQ(later.Get<PvpLeagueSync>(Sync).isjoin(), 0);
}

TEST_F(LeagueTest, OldRewardRemainsAfterItsRankingIsDeleted) {
  for (const auto& [device, stars] : {std::pair("first", 100'000), std::pair("second", 90'000)})
    Race(Join(device).player, stars);
  const auto countWeeks = [&] {
    // The count looks at the store, so the world has to be saved before it.
    world->Save();
    return std::ranges::count_if(world->store.GetNames(Ranking::Kind), [](const std::string& name) {
      return name.starts_with("league");
    });
  };
  const std::string first = GetName();
  EXPECT_EQ(countWeeks(), 1);
  for (int week = 0; week < 20; ++week) {
    Advance(Week);
    Join("visitor").session.Begin();
  }
  Restart();
  EXPECT_LT(countWeeks(), 10);
  EXPECT_EQ(world->GetRanking(first).GetCount(), 0u);
  // The ranking is already gone here, so ranks 2 and 1 must come from what was kept for each
  // player. The lower rank claims first, which shows that the order of claims does not matter.
  for (const auto& [device, rank] : {std::pair("second", 2), std::pair("first", 1)}) {
    test::ServerClient& client = Join(device);
    client.session.Begin();
    EXPECT_EQ(client.Get<PvpLeagueSync>(Sync).selfrank(), rank);
    const std::int64_t before = GetBalance(client.player, Gems);
    client.Send("pvp.league.claim");
    EXPECT_GT(GetBalance(client.player, Gems), before);
    EXPECT_EQ(client.Get<PvpLeagueSync>(Sync).selfrank(), 0);
  }
}

TEST_F(LeagueTest, WrongClockPaysNothingTwiceAndKeepsStars) {
  // The step is relative to the current time, so a call with the opposite value returns to the
  // same week. Clients are dropped before the restart, and each later step joins again.
  const auto setClock = [&](double weeks) {
    clients.clear();
    engine::Time::AdvanceManualClock(weeks * Week);
    Restart();
  };
  const auto claim = [&] {
    test::ServerClient& client = Join();
    const std::int64_t before = GetBalance(client.player, Gems);
    client.Send("pvp.league.claim");
    return GetBalance(client.player, Gems) - before;
  };
  Race(Join().player, 100'000);
  // Goes 20 weeks ahead and back, then 20 weeks back and ahead. A session begins at the far end
  // each time, and the original week must still hold its stars unpaid.
  for (const double weeks : {20.0, -20.0}) {
    setClock(weeks);
    Join().session.Begin();
    setClock(-weeks);
    test::ServerClient& client = Join();
    client.session.Begin();
    const auto league = client.Get<PvpLeagueSync>(Sync);
    EXPECT_EQ(league.isjoin(), 1);
    EXPECT_EQ(league.nowscore(), 100'000);
    EXPECT_EQ(claim(), 0) << "must not pay before the week ends";
  }
  setClock(1);
  EXPECT_GT(claim(), 0);
  // Returns to the week that was just paid. Five new stars there must not earn a second payment
  // when it ends again.
  setClock(-1);
  Race(Join().player, 5);
  setClock(1);
  EXPECT_EQ(claim(), 0) << "must not pay the same week twice";
}

TEST_F(LeagueTest, OnlinePlayerReceivesNextWeek) {
  test::ServerClient& client = Join();
  client.session.Begin();
  const auto before = client.Get<PvpLeagueSync>(Sync);
  EXPECT_EQ(before.isjoin(), 0);
  AddLeagueStars(client.player, 100'000);
  EXPECT_GT(GetLeagueStars(1), 0);
  // Stops exactly at registerend, which no longer belongs to the week: stars counted a moment ago
  // now give 0.
  Advance(static_cast<double>(before.activitytime().registerend() - Timers::Now()));
  EXPECT_EQ(GetLeagueStars(1), 0) << "must not count stars between two weeks";
  client.TakePushes();
  // No request is sent while the day passes, so the connected player has to be told of the new
  // week unasked.
  Advance(Day);
  const auto next = client.Get<PvpLeagueSync>(Sync);
  EXPECT_EQ(next.nowpid(), before.nowpid() + 1);
  EXPECT_EQ(next.settlementpid(), before.nowpid());
  EXPECT_EQ(next.selfrank(), 1) << "must show the rank of the unclaimed reward";
}

TEST_F(LeagueTest, RankingsProvideTheirLastPage) {
  test::ServerClient& client = Join();
  for (const char* ranking : {"pvp.rank", "pvp.stage.rank", "pvp.league.rank"}) {
    const std::string answer = fmt::format("game.{}.sync", ranking);
    PvpRankReq request;
    request.set_page(1);
    client.Send(ranking, request);
    const auto first = client.Get<PvpRankResp>(answer);
    ASSERT_GE(first.pagecount(), 3) << ranking;
    request.set_page(first.pagecount());
    client.Send(ranking, request);
    const auto last = client.Get<PvpRankResp>(answer);
    // Pages start at 1 and the first one is full. With 3 pages of 20 entries, for example, the
    // last page must start at rank 2 * 20 + 1 = 41.
    EXPECT_EQ(last.list(0).rank(), (first.pagecount() - 1) * first.list_size() + 1) << ranking;
    EXPECT_LE(last.list(0).score(), first.list(0).score());
    request.set_page(first.pagecount() + 1);
    client.Send(ranking, request);
    EXPECT_TRUE(client.Get<PvpRankResp>(answer).list().empty());
  }
}

}  // namespace
}  // namespace racer::server
