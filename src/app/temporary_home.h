#pragma once

#include <filesystem>

namespace racer::app {

// A temporary data folder for the game, deleted at the end of its lifetime.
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
