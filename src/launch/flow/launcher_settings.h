#pragma once

#include <string>
#include <vector>

#include "engine/scene/scene_object.h"

namespace racer::launch {

// Templates that are preloaded only once per device.
struct LauncherPreloadData {
  std::string PreloadKey;  // the preference that remembers the preloading
  std::vector<std::string> PreloadAssets;
};
BOOST_DESCRIBE_STRUCT(LauncherPreloadData, (), (PreloadKey, PreloadAssets))

// Preloads templates that later scenes need.
class LauncherSettings : public engine::Component {
 public:
  // Loads one template per frame. Skips those that this device has loaded before.
  void PreloadAsset();

 private:
  std::vector<LauncherPreloadData> preloadDataArray;

  BOOST_DESCRIBE_CLASS(LauncherSettings, (Component), (), (), (preloadDataArray))
};

}  // namespace racer::launch
