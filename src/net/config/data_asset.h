#pragma once

#include <memory>

#include "engine/data/asset_files.h"
#include "engine/data/read_asset.h"

namespace racer::net {

// Base of the game's own lists of pictures and effects, which no server replaces: one object of a
// described class, read from assets/data/<class>.json when it is first needed.
template <class T>
class ScripTableSingleton {
 public:
  virtual ~ScripTableSingleton() = default;

  // Null while there is no such file.
  static T* Instance() {
    if (!instance) instance = Load();
    return instance.get();
  }

 protected:
  // Builds what lookups need; the fields are filled then.
  virtual void Init() {}

 private:
  static std::unique_ptr<T> Load() {
    const std::string name = "data/" + engine::TypeOf<T>().name + ".json";
    if (!engine::FindAssetFile(name)) return nullptr;
    auto loaded = std::make_unique<T>(engine::ParseAsset<T>(name));
    static_cast<ScripTableSingleton&>(*loaded).Init();
    return loaded;
  }

  static inline std::unique_ptr<T> instance;
};

}  // namespace racer::net
