#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "engine/data/asset_files.h"
#include "engine/data/authored.h"
#include "engine/data/read_asset.h"

namespace racer::net {

// Base of lists that are assets, not configuration tables of the server, such as the styles of all
// battle passes. Each list is the only object of a class with BOOST_DESCRIBE_CLASS. It is read from
// assets/data/<class>.json on first use, and again after files under assets/ have been replaced.
template <class T>
class ScripTableSingleton {
 public:
  virtual ~ScripTableSingleton() = default;

  // Null if there is no such file.
  static T* Instance() {
    const int wanted = engine::GetAssetFilesVersion();
    if (std::exchange(version, wanted) != wanted) {
      if (auto loaded = Load()) instances.push_back(std::move(loaded));
    }
    return instances.empty() ? nullptr : instances.back().get();
  }

 protected:
  // Called once the fields are filled, to build what lookups need.
  virtual void Init() {}

 private:
  static std::unique_ptr<T> Load() {
    const std::string name = "data/" + engine::TypeOf<T>().name + ".json";
    if (!engine::FindAssetFile(name)) return nullptr;
    auto loaded = std::make_unique<T>(engine::ParseAsset<T>(name));
    static_cast<ScripTableSingleton&>(*loaded).Init();
    return loaded;
  }

  static inline std::vector<std::unique_ptr<T>> instances;  // earlier objects may still be in use
  static inline int version = -1;
};

}  // namespace racer::net
