#pragma once

#include <gtest/gtest.h>
#include <unistd.h>

#include <fstream>

#include "engine/data/asset_files.h"

namespace racer::test {

// An asset with the given text. After its destructor, the name has no asset, even if it had one.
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
