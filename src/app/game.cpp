/*
 * Starts the game in a window, doing slow work on other threads meanwhile. The network address has
 * to be set before the first scene loads, and with a local server it is known only once that
 * server has started.
 */
#include "app/game.h"

#include <future>

#include "engine/host/device.h"
#include "engine/loop/engine.h"
#include "engine/model/athlete_species.h"
#include "engine/scene/scene.h"
#include "launch/account/network_settings.h"
#include "launch/flow/app_flow_manager.h"
#include "server/local_server.h"

namespace racer::app {

using namespace engine;

namespace {

std::unique_ptr<server::LocalServer> StartServer() {
  return std::make_unique<server::LocalServer>(
      server::ServerOptions{Device::GetDataFolder() / "server"});
}

}  // namespace

Game::Game(Vector2 windowSize, const std::string& server) {
  // Other threads do this work while this one opens the window and loads the driver.
  std::future<void> reading;
  // Futures from std::async wait when destroyed, so the constructor does not end, even by an
  // exception, while either task still runs.
  std::future<std::unique_ptr<server::LocalServer>> starting;
  std::unique_ptr<Host> host = MakeWindowHost("Racer", windowSize, [&] {
    reading = std::async(std::launch::async, &ReadSharedAnimations);
    if (server.empty()) starting = std::async(std::launch::async, &StartServer);
  });
  if (server.empty()) {
    // Also rethrows whatever stopped the server from starting.
    localServer = starting.get();
    launch::NetworkSettings::SetDomain(launch::DomainData::Of(localServer->GetHttpUrl()));
  } else {
    launch::NetworkSettings::SetDomain(launch::DomainData::Of(server));
  }
  engine = std::make_unique<Engine>(std::move(host));
  Scene::Instance().Load("First");
}

// Defined here because the header only declares LocalServer. The engine is destroyed before the
// server it talks to.
Game::~Game() = default;

void Game::Play() { engine->Run(); }

}  // namespace racer::app
