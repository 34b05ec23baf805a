#pragma once

#include <gtest/gtest.h>
#include <unistd.h>

#include <fstream>

#include "engine/data/asset_files.h"

namespace racer::test {

// Adds an asset with the given text, or replaces the asset of that name. The destructor removes the
// asset, and does not restore what it replaced.
class TemporaryAsset {
 public:
  TemporaryAsset(std::string name, std::string_view text) : name(std::move(name)) {
    static int count = 0;
    path = testing::TempDir() + fmt::format("racer_asset_{}_{}", getpid(), ++count);
    std::ofstream(path) << text;
    engine::SetAssetFile(this->name, path);
  }
  TemporaryAsset(const TemporaryAsset&) = delete;
  ~TemporaryAsset() {
    engine::SetAssetFile(name, {});
    std::filesystem::remove(path);
  }

 private:
  std::string name;
  std::filesystem::path path;
};

}  // namespace racer::test
