#pragma once

#include <optional>

#include "app/sample_player.h"
#include "core/events/event_bus.h"
#include "engine/host/device.h"
#include "launch/account/network_settings.h"
#include "launch/flow/app_flow_manager.h"
#include "net/account/login_helper.h"
#include "server/progression/guides.h"
#include "support/engine_test.h"
#include "support/tested_server.h"
#include "ui/loading/scene_mag.h"

namespace racer::test {

// Runs the whole game from its first scene, without a window, against the local server. Its players
// have finished all guides, unless `welcome` prepares them differently.
class GameTest : public EngineTest {
 protected:
  using PreparePlayer = std::function<void(server::Player&)>;
  explicit GameTest(PreparePlayer welcome = &server::FinishGuides) : welcome(std::move(welcome)) {
    net::LoginHelper::ForgetUser();
    app::AcceptTerms();
    StartServer();
  }
  ~GameTest() override {
    core::Bus().Publish(launch::EventLogout{});
    net::LoginHelper::ForgetUser();
  }

  void StartServer() {
    server.emplace(server::ServerOptions{.dataFolder = engine::Device::GetDataFolder() / "server",
                                         .port = port,
                                         .welcome = welcome,
                                         .keepsJournal = true});
    server->VaryProtocol(variationSeed);
    port = server->GetPort();
    launch::NetworkSettings::SetDomain(launch::DomainData::Of(server->GetHttpUrl()));
  }
  // Runs the game until the condition holds, and advances the server's races ten times per second
  // of game time. Gives up after `longest` steps.
  template <class Condition>
  bool AwaitRace(Condition&& condition, int longest = 4000) {
    for (int i = 0; i < longest && !condition(); ++i) {
      server->StepRaces();
      test::WaitForOtherThreads(std::chrono::microseconds(500));
      for (int half = 0; half < 2; ++half) {
        engine::Time::AdvanceManualClock(0.05);
        running->RunFrame(0.05);
      }
    }
    return condition();
  }
  // Waits until the server has received the request. The game runs no frames in the meantime.
  void AwaitRequest(const std::string& event);
  static bool IsHome() {
    return engine::Scene::Instance().GetName() == "Main" &&
           launch::AppFlowManager::Instance().IsEnterGame() &&
           ui::SceneMag::Instance().GetCurrent();
  }

  static constexpr double LongestPeriod = 5;  // seconds between the server's checks for due events
  // Advances the clock, then waits until the game has received everything that the server has to
  // send. Returns the player's balances on the server; empty if the connection drops.
  pb::ItemBalanceResp SyncWithServer(double seconds = LongestPeriod + 1);
  // Ends the game and starts it again after the given time.
  void Restart(double secondsBetween, std::unique_ptr<engine::Host> host = engine::MakeNullHost()) {
    core::Bus().Publish(launch::EventLogout{});
    running.reset();
    Start(secondsBetween, std::move(host));
  }
  // Restarts the game as after a crash: the new game finds only what the files already contain.
  void Kill(double secondsBetween);

  // Signs in a new player on this device.
  static void SignUp();

  const PreparePlayer welcome;
  std::uint16_t port = 0;
  std::uint64_t variationSeed = 0;  // seed for VaryProtocol at the server's next start
  std::optional<TestedServer> server;

 private:
  void Start(double later, std::unique_ptr<engine::Host> host) {
    engine::Time::AdvanceManualClock(later);
    running = std::make_unique<engine::Engine>(std::move(host));
    engine::Scene::Instance().Load("First");
  }
};

}  // namespace racer::test
