#include "engine/data/assets.h"

#include <map>
#include <string>
#include <typeindex>
#include <unordered_map>

#include "engine/loop/system.h"

namespace racer::engine {
namespace {

struct AssetClass {
  AssetLoader load;
  std::map<std::string, Ref<Object>, std::less<>> loaded;
};

std::unordered_map<std::type_index, AssetClass>& Classes() {
  static std::unordered_map<std::type_index, AssetClass> classes;
  return classes;
}

// Ends what was loaded together with the engine, whose graphics and sound it lives in.
class AssetCache : public System {
 public:
  void OnPhase(Phase) override {}
  void OnStop() override {
    for (auto& [type, assets] : Classes()) {
      for (const auto& [name, asset] : std::exchange(assets.loaded, {})) Destroy(asset);
    }
  }
};
RACER_SYSTEM(AssetCache);

}  // namespace

bool RegisterAsset(const std::type_info& type, AssetLoader loader) {
  Classes()[type].load = loader;
  return true;
}

bool HasAssetLoader(const std::type_info& type) { return Classes().contains(type); }

Object* FindAsset(const std::type_info& type, std::string_view name) {
  const auto found = Classes().find(type);
  if (found == Classes().end()) return nullptr;
  AssetClass& assets = found->second;
  const auto kept = assets.loaded.find(name);
  if (kept != assets.loaded.end() && kept->second) return kept->second.Get();
  Object* asset = assets.load(name);
  if (asset) assets.loaded[std::string(name)] = asset;
  return asset;
}

}  // namespace racer::engine
