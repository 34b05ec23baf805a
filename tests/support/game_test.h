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

// The whole program from its first scene on, without a picture, against the local server. Its
// players are past all guides, unless a welcome makes others of them.
class GameTest : public EngineTest {
 protected:
  using Welcome = std::function<void(server::Player&)>;
  explicit GameTest(Welcome welcome = &server::FinishGuides) : welcome(std::move(welcome)) {
    net::LoginHelper::ForgetUser();
    app::GiveConsent();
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
    server->TakeLiberties(liberties);
    port = server->GetPort();
    launch::NetworkSettings::SetDomain(launch::DomainData::Of(server->GetHttpUrl()));
  }
  // Races go on meanwhile, by ten frames a second.
  template <class Condition>
  bool AwaitRace(Condition&& condition, int longest = 4000) {
    for (int i = 0; i < longest && !condition(); ++i) {
      server->StepRaces();
      test::LetOthersWork(std::chrono::microseconds(500));
      for (int half = 0; half < 2; ++half) {
        engine::Time::AdvanceManualClock(0.05);
        running->RunFrame(0.05);
      }
    }
    return condition();
  }
  // The server has it; the game stands still meanwhile.
  void AwaitRequest(const std::string& event);
  static bool IsHome() {
    return engine::Scene::Instance().GetName() == "Main" &&
           launch::AppFlowManager::Instance().IsEnterGame() &&
           ui::SceneMag::Instance().GetCurrent();
  }

  static constexpr double LongestPeriod = 5;  // in which the server looks for what is due
  // Until the game has heard all that the server has to tell after so many seconds. What the
  // player owns there; nothing when the connection breaks meanwhile.
  pb::ItemBalanceResp Settle(double seconds = LongestPeriod + 1);
  // The player ends the game, and starts it again so much later.
  void Restart(double secondsBetween, std::unique_ptr<engine::Host> host = engine::MakeNullHost()) {
    core::Bus().Publish(launch::EventLogout{});
    running.reset();
    Start(secondsBetween, std::move(host));
  }
  // The same, but the next start finds no more than what the files hold at this moment.
  void Kill(double secondsBetween);

  // Somebody who has never played takes the device.
  static void SignUp();

  const Welcome welcome;
  std::uint16_t port = 0;
  std::uint64_t liberties = 0;  // that the server takes from its next start on
  std::optional<TestedServer> server;

 private:
  void Start(double later, std::unique_ptr<engine::Host> host) {
    engine::Time::AdvanceManualClock(later);
    running = std::make_unique<engine::Engine>(std::move(host));
    engine::Scene::Instance().Load("First");
  }
};

}  // namespace racer::test
