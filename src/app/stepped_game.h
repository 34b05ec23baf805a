#pragma once

#include <functional>
#include <memory>
#include <string>

#include "app/temporary_home.h"
#include "engine/loop/engine.h"

namespace racer::server {
class LocalServer;
class Player;
}  // namespace racer::server

namespace racer::app {

// The whole game, for screenshots and tests. It has its own server, a clock that moves only with
// RunFrame, and a temporary data folder. It starts at noon on 2026-01-01, when all activities run.
class SteppedGame {
 public:
  // `welcome` is called for each new player, to change what they start with.
  SteppedGame(std::unique_ptr<engine::Host> host, const std::string& language,
              std::function<void(server::Player&)> welcome);
  ~SteppedGame();

  // Throws if the game does not reach the player's home.
  void EnterHome();
  // Signs in a new player, as on a new device, and enters the home.
  void ChangePlayer();

  void RunFor(double seconds);
  void RunFrame(double seconds);
  // Runs one frame and renders it. Other frames are not rendered. `quality` is a level for
  // Engine::SetQualityLevel, and replaces the player's setting.
  void Draw(int quality = 2);
  server::LocalServer& GetServer() const { return *server; }

 protected:
  const TemporaryHome home;
  std::unique_ptr<server::LocalServer> server;
  std::unique_ptr<engine::Engine> engine;
};

}  // namespace racer::app
