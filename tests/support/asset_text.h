#pragma once

#include <gtest/gtest.h>
#include <unistd.h>

#include <fstream>

#include "engine/data/asset_files.h"

namespace racer::test {

// An asset that exists for one test: its name stands for the given text, and for nothing again when
// this ends.
class AssetText {
 public:
  AssetText(std::string name, std::string_view text) : name(std::move(name)) {
    static int count = 0;
    path = testing::TempDir() + fmt::format("racer_asset_{}_{}", getpid(), ++count);
    std::ofstream(path) << text;
    engine::SetAssetFile(this->name, path);
  }
  AssetText(const AssetText&) = delete;
  ~AssetText() {
    engine::SetAssetFile(name, {});
    std::filesystem::remove(path);
  }

 private:
  std::string name;
  std::filesystem::path path;
};

}  // namespace racer::test
