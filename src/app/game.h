#pragma once

#include <memory>
#include <string>

#include "engine/loop/engine.h"

namespace racer::server {
class LocalServer;
}

namespace racer::app {

// The game from its first scene on, against the server that is named, or else the local one inside
// the program.
class Game {
 public:
  Game(std::unique_ptr<engine::Host> host, const std::string& server);
  ~Game();

  // Until the player quits.
  void Play();

 private:
  std::unique_ptr<server::LocalServer> localServer;
  std::unique_ptr<engine::Engine> engine;
};

}  // namespace racer::app
