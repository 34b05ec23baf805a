/*
 * Runs the game against a local server, with a clock moved by hand. The constructor sets up clock,
 * server and engine and loads the first scene; EnterHome then has to run before the player's home
 * can be used. RunFor, EnterHome and Draw go through RunFrame, which moves the clock and the
 * engine by the same time.
 */
#include "app/stepped_game.h"

#include <thread>

#include "app/sample_player.h"
#include "core/events/event_bus.h"
#include "engine/data/localisation.h"
#include "engine/host/device.h"
#include "engine/loop/time.h"
#include "engine/model/portraits.h"
#include "engine/render/picture.h"
#include "engine/scene/scene.h"
#include "launch/account/account_flow.h"
#include "launch/account/network_settings.h"
#include "launch/flow/app_flow_manager.h"
#include "net/account/login_helper.h"
#include "server/local_server.h"
#include "ui/loading/scene_mag.h"

namespace racer::app {

using namespace engine;

namespace {

constexpr double SteppedFrame = 1.0 / 30;
constexpr std::int64_t Noon = 1'767'268'800'000;  // 2026-01-01 12:00 UTC, in milliseconds

bool IsAtHome() {
  return launch::AppFlowManager::Instance().IsEnterGame() &&
         ui::SceneMag::Instance().GetCurrent() && !ui::SceneMag::Instance().IsLoading();
}

}  // namespace

SteppedGame::SteppedGame(std::unique_ptr<Host> host, const std::string& language,
                         std::function<void(server::Player&)> welcome) {
  // The order matters: the clock is set before the server and the engine start, and the server
  // must exist before its URL can go to the network settings. The data folder is already the
  // temporary one, because the member `home` is constructed first.
  Time::UseManualClock(Noon);  // for the game and its server
  server = std::make_unique<server::LocalServer>(server::ServerOptions{
      .dataFolder = Device::GetDataFolder() / "server", .seed = 1, .welcome = std::move(welcome)});
  launch::NetworkSettings::SetDomain(launch::DomainData::Of(server->GetHttpUrl()));
  engine = std::make_unique<Engine>(std::move(host));
  SetIsDrawing(false);
  if (!language.empty()) Localisation::Instance().SetLanguage(language);
  Scene::Instance().Load("First");
  RunFrame(SteppedFrame);  // starts the scene
}

// Logs out, so that no state is left for the next game.
SteppedGame::~SteppedGame() {
  core::Bus().Publish(launch::EventLogout());
  net::LoginHelper::ForgetUser();
  Time::UseRealClock();
}

// Runs short frames and sleeps between them, because the server answers in real time. The game's
// clock would otherwise run far ahead.
void SteppedGame::EnterHome() {
  // Counts frames, not time: 60,000 frames of 1 ms are a minute on the game's clock and at least
  // 30 seconds of sleep.
  constexpr int Longest = 60'000;
  AcceptTerms();
  for (int i = 0; !IsAtHome(); ++i) {
    if (i > Longest) throw std::runtime_error("the game does not reach the player's home");
    RunFrame(0.001);
    std::this_thread::sleep_for(std::chrono::microseconds(500));
  }
  RunFor(1);
}

void SteppedGame::ChangePlayer() {
  net::LoginHelper::ForgetUser();
  std::filesystem::remove(Device::GetDataFolder() / "device_id");
  launch::AccountFlow::OnInit();
  launch::AccountFlow::SignInAgain();
  EnterHome();
}

void SteppedGame::RunFor(double seconds) {
  // Rounds up to whole frames: 0.05 seconds take two frames, zero takes none.
  for (; seconds > 0; seconds -= SteppedFrame) RunFrame(SteppedFrame);
}

void SteppedGame::RunFrame(double seconds) {
  Time::AdvanceManualClock(seconds);
  engine->RunFrame(seconds);
}

void SteppedGame::Draw(int quality) {
  engine->SetQualityLevel(quality);
  SetIsDrawing(true);
  RunFrame(SteppedFrame);
  // Portraits drawn just now are not in the frame yet, so it is rendered again with 0 seconds,
  // which leaves the clock where it was.
  if (DrawMissingPortraits()) RunFrame(0);
  SetIsDrawing(false);
}

}  // namespace racer::app
