#pragma once

#include <string>
#include <vector>

#include "core/services/manager.h"
#include "engine/base/ordered_map.h"
#include "engine/math/math.h"
#include "net/config/boot_bundles.h"

namespace racer::engine {
class Sprite;
}

namespace racer::race {

using net::MapData;
using net::MapThemeType;

// The race maps of the map table. Available as Context::Services<GameMaps>().
class GameMaps : public core::Manager {
 public:
  void Dispose() override { mapDataDic.clear(); }

  // Returns all maps by MapId.
  const engine::OrderedMap<std::string, race::MapData>& GetMapDataDic() const;
  const race::MapData* GetMapData(int mapId) const;  // null for an unknown map
  const net::TableMap<MapThemeType, std::string>& GetThemeColor() const;
  // Returns the models that are recommended for the map, the best first. Their number depends on
  // the player's trophies.
  std::vector<std::int32_t> GetMapRecommendAnimals(const race::MapData& map) const;

 private:
  mutable engine::OrderedMap<std::string, race::MapData> mapDataDic;
};

// Texts, icons and colors of themes and track types.
struct GameMapUtils {
  static std::string GetPathSegmentDesc(int trackType);
  static std::string GetPathThemeDesc(int theme);
  static engine::Sprite* GetPathSegmentIcon(int trackType);
  static engine::Sprite* GetPathThemeIcon(int theme);
  static int GetSegmentIdFromTrack(int trackType) { return trackType % 100; }
  // GetThemeBgColor and GetSegmentBgColor return white if there is no color for the type.
  static engine::Color GetThemeBgColor(MapThemeType theme);
  static engine::Color GetSegmentBgColor(int trackType);
};

}  // namespace racer::race
