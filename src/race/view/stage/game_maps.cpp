// Bodies to come.
#pragma GCC diagnostic ignored "-Wunused-parameter"
#include "race/view/stage/game_maps.h"

namespace racer::race {

// Lookups for maps and for how their segments and themes look. Map data and icons come back as
// null, descriptions and recommended animals as empty, so callers check before they use them.
const race::MapData* GameMaps::GetMapData(int mapId) const { return {}; }
// Returns a reference, which cannot be null, so it throws where the other lookups give an empty
// value.
const net::TableMap<MapThemeType, std::string>& GameMaps::GetThemeColor() const {
  throw engine::MissingObject();
}
std::vector<std::int32_t> GameMaps::GetMapRecommendAnimals(const race::MapData& map) const {
  return {};
}
std::string GameMapUtils::GetPathSegmentDesc(int trackType) { return {}; }
std::string GameMapUtils::GetPathThemeDesc(int theme) { return {}; }
engine::Sprite* GameMapUtils::GetPathSegmentIcon(int trackType) { return {}; }
engine::Sprite* GameMapUtils::GetPathThemeIcon(int theme) { return {}; }
engine::Color GameMapUtils::GetThemeBgColor(MapThemeType theme) { return {}; }
engine::Color GameMapUtils::GetSegmentBgColor(int trackType) { return {}; }

}  // namespace racer::race
