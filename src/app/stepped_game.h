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

// The whole game from its first scene on, for pictures and tests: against a server of its own, with
// a clock that moves only as fast as asked, and without a trace on the disk. It begins at the noon
// of 2026-01-01, when all activities run.
class SteppedGame {
 public:
  // The welcome gives players more than the usual when they come for the first time.
  SteppedGame(std::unique_ptr<engine::Host> host, const std::string& language,
              std::function<void(server::Player&)> welcome);
  ~SteppedGame();

  // Throws when the game does not reach the player's home.
  void EnterHome();
  // Another player comes, as on a new device, and enters his home.
  void ChangePlayer();

  void RunFor(double seconds);
  void RunFrame(double seconds);
  // Draws one frame; all others go by unseen.
  void Draw();
  server::LocalServer& GetServer() const { return *server; }

 protected:
  const TemporaryHome home;
  std::unique_ptr<server::LocalServer> server;
  std::unique_ptr<engine::Engine> engine;
};

}  // namespace racer::app
