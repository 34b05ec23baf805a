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

// The race maps as the table tells them. Reached with Context::Services<GameMaps>().
class GameMaps : public core::Manager {
 public:
  void Dispose() override { mapDataDic.clear(); }

  // By MapId, as the table stood when they were first asked for.
  const engine::OrderedMap<std::string, race::MapData>& GetMapDataDic() const;
  const race::MapData* GetMapData(int mapId) const;  // null for an unknown map
  const net::TableMap<MapThemeType, std::string>& GetThemeColor() const;
  // Models, the best first, as many as suit the player's trophies.
  std::vector<std::int32_t> GetMapRecommendAnimals(const race::MapData& map) const;

 private:
  mutable engine::OrderedMap<std::string, race::MapData> mapDataDic;
};

// Words, icons and colours of themes and kinds of track.
struct GameMapUtils {
  static std::string GetPathSegmentDesc(int trackType);
  static std::string GetPathThemeDesc(int theme);
  static engine::Sprite* GetPathSegmentIcon(int trackType);
  static engine::Sprite* GetPathThemeIcon(int theme);
  static int GetSegmentIdFromTrack(int trackType) { return trackType % 100; }
  // White for what has none of its own.
  static engine::Color GetThemeBgColor(MapThemeType theme);
  static engine::Color GetSegmentBgColor(int trackType);
};

}  // namespace racer::race
