#pragma once

#include <string>
#include <vector>

#include "engine/scene/scene_object.h"

namespace racer::launch {

// Templates that are read once, ahead of their first use.
struct LauncherPreloadData {
  std::string PreloadKey;  // the preference that remembers it
  std::vector<std::string> PreloadAssets;
};
BOOST_DESCRIBE_STRUCT(LauncherPreloadData, (), (PreloadKey, PreloadAssets))

// Beside the Launcher: what the first scene warms up for those that follow.
class LauncherSettings : public engine::Component {
 public:
  // Reads them in the next frames, one a frame. What a preference remembers is left out.
  void PreloadAsset();

 private:
  std::vector<LauncherPreloadData> preloadDataArray;

  BOOST_DESCRIBE_CLASS(LauncherSettings, (Component), (), (), (preloadDataArray))
};

}  // namespace racer::launch
