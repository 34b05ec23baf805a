#pragma once

#include <memory>
#include <string>

#include "engine/loop/engine.h"

namespace racer::server {
class LocalServer;
}

namespace racer::app {

// The game in a window, connected to the server at the given address. If the address is empty, the
// game runs a server within the program.
class Game {
 public:
  Game(engine::Vector2 windowSize, const std::string& server);
  ~Game();

  // Returns when the player quits.
  void Play();

 private:
  std::unique_ptr<server::LocalServer> localServer;
  std::unique_ptr<engine::Engine> engine;
};

}  // namespace racer::app
