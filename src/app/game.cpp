#include "app/game.h"

#include "engine/host/device.h"
#include "engine/loop/engine.h"
#include "engine/scene/scene.h"
#include "launch/account/network_settings.h"
#include "launch/flow/app_flow_manager.h"
#include "server/local_server.h"

namespace racer::app {

using namespace engine;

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

}  // namespace racer::app
