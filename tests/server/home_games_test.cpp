#include <boost/json.hpp>

#include "proto/pvp.pb.h"
#include "server/items.h"
#include "server/player_data.h"
#include "support/server_test.h"

namespace racer::server {
namespace {

using namespace server_api_params;

constexpr int Milk = 101, Treadmill = 3;

class HomeGamesTest : public test::ServerTest {
 protected:
  static void Report(test::ServerClient& client, int score, int total, bool isFinish) {
    HomeGameFinishReq report;
    report.set_gameid(Treadmill);
    report.set_score(score);
    report.set_totalscore(total);
    report.set_isfinish(isFinish);
    client.Send("home.game.finish", report);
  }
  static ActivityGameFinishReq MakeRun(test::ServerClient& client, int level, int score) {
    const BeatRunSync& songs = GetPush(client.player, Events::BeatRunSync);
    ActivityGameFinishReq run;
    run.set_activityid(songs.activityid());
    run.set_pid(songs.pid());
    run.set_gameid(6);
    run.set_level(level);
    run.set_score(score);
    return run;
  }
};

TEST_F(HomeGamesTest, PointRewardsAreLimitedPerDay) {
  test::ServerClient& client = Join();
  const std::int64_t before = GetBalance(client.player, Milk);
  const auto getMilk = [&] { return GetBalance(client.player, Milk) - before; };
  Report(client, 110, 110, false);
  EXPECT_EQ(getMilk(), 8);
  Report(client, 110, 210, false);
  Report(client, 110, 210, false);  // sent twice
  EXPECT_EQ(getMilk(), 16);
  Report(client, 250, 250, true);
  EXPECT_EQ(client.Get<HomeGameRecordSync>("game.home.game.sync").gamerecord(0).value(), 250);
  Report(client, 100, 100, false);
  EXPECT_EQ(getMilk(), 24);
  Report(client, 90'000, 90'000, false);
  EXPECT_EQ(getMilk(), 80);
  Report(client, 90, 90, true);
  EXPECT_EQ(client.Get<HomeGameRecordSync>("game.home.game.sync").gamerecord(0).value(), 250);
  Advance(86'400);
  Report(client, 100, 100, false);
  EXPECT_EQ(getMilk(), 88);
  Report(client, 100, 100, true);
  Report(client, 110, 210, false);  // the first report of this play was lost
  EXPECT_EQ(getMilk(), 104);
}

TEST_F(HomeGamesTest, SongsKeepBestScoresAndSendMail) {
  test::ServerClient& client = Join();
  GetPush(client.player, Events::BeatRunSync).mutable_basicinfo()->set_lockstate(1);
  const auto play = [&](ActivityGameFinishReq run) {
    client.TakeEvents();
    client.Send("activity.game.finish", run);
    const auto sync = client.Get<BeatRunSync>("game.beat.run.sync");
    int total = 0;
    for (const auto& song : sync.levelscore()) total += song.value();
    return total;
  };
  EXPECT_EQ(play(MakeRun(client, 1, 30'000)), 30'000);
  EXPECT_EQ(play(MakeRun(client, 1, 20'000)), 30'000);
  EXPECT_EQ(play(MakeRun(client, 77, 90'000)), 30'000);
  ActivityGameFinishReq late = MakeRun(client, 2, 90'000);
  late.set_pid(late.pid() - 1);
  EXPECT_EQ(play(late), 30'000);
  EXPECT_EQ(play(MakeRun(client, 2, 100'000)), 30'000) << "must ignore an impossible score";
  EXPECT_EQ(play(MakeRun(client, 2, 99'999)), 129'999);
  const auto events = client.TakeEvents();
  EXPECT_EQ(std::ranges::count(events, "mail.change"), 2);

  PvpRankReq request;
  request.set_page(1);
  client.Send("beat.run.rank", request);
  const auto page = client.Get<PvpRankResp>("game.beat.run.rank.sync");
  EXPECT_EQ(page.selftrophy(), 129'999);
  EXPECT_GT(page.selfrank(), 1);
  EXPECT_GT(page.list(0).score(), page.list(1).score());
  const auto getRanking = [&](int later) -> Ranking& {
    return world->GetRanking(fmt::format("beat run {}", late.pid() + 1 + later));
  };
  for (int later = 1; later <= 10; ++later) getRanking(later).Set("200007", 1);
  Restart();
  EXPECT_EQ(getRanking(0).GetCount(), 0u) << "must delete old rankings";
  EXPECT_EQ(getRanking(10).GetCount(), 1u);
}

}  // namespace
}  // namespace racer::server
