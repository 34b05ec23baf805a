#pragma once

#include <memory>
#include <string>

#include "engine/loop/engine.h"

namespace racer::server {
class LocalServer;
}

namespace racer::app {

// The game, connected to the given server or, if that is empty, to a local one within the program.
class Game {
 public:
  Game(std::unique_ptr<engine::Host> host, const std::string& server);
  ~Game();

  // Returns when the player quits.
  void Play();

 private:
  std::unique_ptr<server::LocalServer> localServer;
  std::unique_ptr<engine::Engine> engine;
};

}  // namespace racer::app
