#pragma once

#include <filesystem>

namespace racer::app {

// A home for what the game keeps that lasts as long as this object, for pictures of a new player.
class TemporaryHome {
 public:
  TemporaryHome();
  ~TemporaryHome();
  TemporaryHome(const TemporaryHome&) = delete;
  TemporaryHome& operator=(const TemporaryHome&) = delete;

 private:
  const std::filesystem::path earlier, path;
};

}  // namespace racer::app
