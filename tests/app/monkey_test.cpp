/*
 * Lets random play run against a test server and sometimes disturbs it while the app is in the
 * background: with play on a second device, a restart of the server or a new version of an asset.
 * The seed and the minutes come from environment variables, so a run can be repeated or made
 * longer. Both tests do the same, but the second draws a variationSeed before its server starts.
 */
#include "app/monkey.h"

#include <unistd.h>

#include "core/services/context.h"
#include "engine/data/asset_files.h"
#include "modes/pvp/pvp_manager.h"
#include "net/account/login_helper.h"
#include "proto/mail.pb.h"
#include "proto/match.pb.h"
#include "roster/athletes/athlete.h"
#include "support/raw_client.h"

namespace racer::app {
namespace {

struct LonelyMonkeyTest : MonkeyTest {
  explicit LonelyMonkeyTest(bool isOnAnyServer = false)
      : MonkeyTest(static_cast<std::uint64_t>(ReadSetting("RACER_MONKEY_SEED", 1))) {
    if (isOnAnyServer) variationSeed = random.Range(1, 1'000'000);
    // Chooses a port below the ephemeral ports, so that no other program takes the port while the
    // server is down.
    port = static_cast<std::uint16_t>(10'000 + getpid() % 10'000);
    // The port must be set before this call. It lies from 10000 to 19999: process 23456 gets 10000
    // + 3456 = 13456.
    StartServer();
    server->StepRaces();
  }
  ~LonelyMonkeyTest() override { engine::SetAssetFile(Updated, {}); }

  void OnAppPaused() override {
    switch (random.Range(0, 8)) {
      case 0:
        return PlayElsewhere();
      case 1:
        Note("is away while the server restarts");
        StartServer();
        server->StepRaces();
        // The new server has announced nothing yet, so the latest update is announced again.
        // Before the first update this does nothing.
        return Offer(updates);
      case 2: {
        // Draws below 0 count as 0, so downloads without a failure are more frequent than any
        // other number.
        const int failures = std::max(0, random.Range(-4, 4));
        Note(fmt::format("receives an update after {} failed downloads", failures));
        server->FailDownloads(failures);
        return Offer(++updates);
      }
      default:
        return;
    }
  }

  // Plays on another device, which disconnects this one. The server may be starting at that moment.
  void PlayElsewhere() {
    const std::string token = net::LoginHelper::GetUserToken();
    const auto* const athletes = core::Context::FindService<roster::Athlete>();
    const auto* const races = core::Context::FindService<modes::PvPManager>();
    if (token.empty() || !athletes || !races || !races->GetTicket()) return;
    Note("plays on another device");
    // The connection can fail while the server starts, so an exception is noted as an action and
    // is not a fault.
    try {
      test::RawClient device(server->GetHttpUrl(), token);
      device.Enter();
      pb::AthleteUpgradeLvReq training;
      training.set_athleteid(athletes->MainAthleteId);
      for (int i = random.Range(0, 20); i > 0; --i) device.Send("athlete.upgrade.lv.v3", training);
      pb::ClawRandomReq draw;
      draw.set_clawtype(1);
      for (int i = random.Range(0, 3); i > 0; --i) device.Send("claw.random.catch.reward", draw);
      device.Send("mail.claim", pb::MailClaim());
      pb::PvpSingleMatchReq search;
      search.add_athleteids(athletes->MainAthleteId);
      search.set_matchtoken(races->GetTicket()->MatchToken);
      if (random.Range(0, 2) == 0) device.Send("pvp.match", search);
      test::WaitForOtherThreads(std::chrono::milliseconds(20));
    } catch (const std::exception& failure) {
      Note(fmt::format("fails there: {}", failure.what()));
    }
  }
  void Offer(int update) {
    if (update > 0) server->AnnounceAsset(Updated, fmt::format("{}", update));
  }

  static constexpr const char* Updated = "test/monkey.txt";
  int updates = 0;
};

TEST_F(LonelyMonkeyTest, CanReturnHomeFromEverywhere) {
  // Minutes become seconds: the default of 3 gives 180.
  Play(ReadSetting("RACER_MONKEY_MINUTES", 3) * 60);
}

struct MonkeyOnAnyServerTest : LonelyMonkeyTest {
  MonkeyOnAnyServerTest() : LonelyMonkeyTest(true) {}
};

TEST_F(MonkeyOnAnyServerTest, CanReturnHomeFromEverywhere) {
  Play(ReadSetting("RACER_MONKEY_MINUTES", 3) * 60);
}

}  // namespace
}  // namespace racer::app
