#include "app/game.h"

#include <iostream>
#include <thread>

#include "core/dialog/dialog.h"
#include "engine/host/device.h"
#include "engine/loop/engine.h"
#include "engine/render/picture.h"
#include "engine/scene/scene.h"
#include "launch/account/network_settings.h"
#include "launch/flow/app_flow_manager.h"
#include "server/local_server.h"
#include "ui/loading/scene_mag.h"

namespace racer::app {

using namespace engine;

namespace {

constexpr double Frame = 0.05;

// Frames of the game until the condition holds, as long as the servers need.
template <class Condition>
bool RunUntil(Engine& engine, Condition&& condition) {
  for (int i = 0; i < 2000 && !condition(); ++i) {
    engine.RunFrame(Frame);
    std::this_thread::sleep_for(std::chrono::milliseconds(2));
  }
  return condition();
}

void RunFor(Engine& engine, double seconds) {
  for (; seconds > 0; seconds -= Frame) engine.RunFrame(Frame);
}

void Draw(const std::filesystem::path& folder, const char* name) {
  const std::filesystem::path file = folder / fmt::format("{}.png", name);
  SavePng(ReadScreen(), file);
  std::cout << file.string() << std::endl;
}

}  // namespace

Game::Game(std::unique_ptr<Host> host, const std::string& server) {
  if (server.empty()) {
    localServer = std::make_unique<server::LocalServer>(
        server::ServerOptions{Device::GetDataFolder() / "server"});
    launch::NetworkSettings::SetDomain(launch::DomainData::Of(localServer->GetHttpUrl()));
  } else {
    launch::NetworkSettings::SetDomain(launch::DomainData::Of(server));
  }
  engine = std::make_unique<Engine>(std::move(host));
  Scene::Instance().Load("First");
}

Game::~Game() = default;

void Game::Play() { engine->Run(); }

void Game::DrawTour(const std::filesystem::path& folder) {
  RunFor(*engine, 0.3);
  Draw(folder, "1-splash");
  const auto isHome = [] { return ui::SceneMag::Instance().GetCurrent() != nullptr; };
  if (!RunUntil(*engine, isHome)) throw std::runtime_error("the game did not reach its home stage");
  RunFor(*engine, 1.5);
  Draw(folder, "2-home");
  core::DialogUtil::ShowDialog("SettingDialog");
  RunFor(*engine, 0.6);
  Draw(folder, "3-settings");
  core::Dialog<>::CloseAllDialogs();
}

}  // namespace racer::app
