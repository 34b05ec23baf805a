/*
 * Gives access to the configured maps and to the texts, icons and colors that present them. Map
 * lookups go through a dictionary that is filled from the boot configuration on first use.
 * Recommendations combine a map's own list of animals with the player's trophies. The display
 * helpers derive asset and translation keys from numbers.
 */
#include "race/stage/game_maps.h"

#include "core/services/player_services.h"
#include "economy/resources/currency_manager.h"
#include "engine/base/find_value.h"
#include "engine/data/localisation.h"
#include "engine/data/text_form.h"
#include "net/config/boot_config_manager.h"
#include "ui/images/image_util.h"

namespace racer::race {

RACER_PLAYER_SERVICE(GameMaps);

using net::BootConfigManager;

const engine::OrderedMap<std::string, MapData>& GameMaps::GetMapDataDic() const {
  // The configuration must be loaded before the first call. Once filled, the dictionary is not
  // rebuilt here, so it keeps its copies of the map data.
  if (mapDataDic.empty()) {
    for (const race::MapData& map : BootConfigManager::Map->MapData) mapDataDic[map.MapId] = map;
  }
  return mapDataDic;
}

const MapData* GameMaps::GetMapData(int mapId) const {
  const auto& maps = GetMapDataDic();
  return engine::FindValue(maps, std::to_string(mapId));
}

const net::TableMap<MapThemeType, std::string>& GameMaps::GetThemeColor() const {
  return BootConfigManager::Map->MapThemeColor;
}

std::vector<std::int32_t> GameMaps::GetMapRecommendAnimals(const race::MapData& map) const {
  const std::int64_t trophies = economy::ResHandler::GetResCnt(core::ResType::Trophy);
  const auto& ranges = BootConfigManager::Map->RecommendAnimalCnt;
  const auto range = std::ranges::find_if(ranges, [&](const net::RecommendAnimalCfg& cfg) {
    // The start is inclusive and the end exclusive: a range from 100 to 200 covers 199 but not
    // 200. An end of -1 means no upper limit.
    return cfg.Start <= trophies && (trophies < cfg.End || cfg.End == -1);
  });
  std::vector<std::int32_t> animals;
  if (range == ranges.end()) return animals;
  const auto& known = BootConfigManager::Animal->AnimalBasic;
  // The count depends on the trophy range but can't exceed the length of the map's list.
  const int limit = std::min<int>(range->RecommendCnt, std::ssize(map.RecommendAnimals));
  for (const std::int32_t animal : map.RecommendAnimals) {
    const auto* const basic = engine::FindValue(known, animal);
    // Unknown or locked animals are skipped without using up the limit. If the limit is 2 and the
    // first of four animals is locked, the second and third are returned.
    if (basic && trophies >= basic->UnlockHistoryTrophy) {
      animals.push_back(animal);
    }
    if (std::ssize(animals) >= limit) break;
  }
  return animals;
}

namespace {

engine::Color GetColor(const std::map<int, std::string_view>& colors, int key) {
  engine::Color color;
  // A key without an entry leaves the color at its default.
  if (const auto* const found = engine::FindValue(colors, key)) engine::ParseText(*found, color);
  return color;
}

}  // namespace

std::string GameMapUtils::GetPathSegmentDesc(int trackType) {
  return engine::Localise(fmt::format("label_path_segment_{}", trackType));
}

std::string GameMapUtils::GetPathThemeDesc(int theme) {
  return engine::Localise(fmt::format("label_track_theme_{}", theme));
}

engine::Sprite* GameMapUtils::GetPathSegmentIcon(int trackType) {
  // The icon goes by segment id, unlike the description, which uses the track type itself. Track
  // types with the same segment id therefore share an icon.
  return &ui::ImageUtil::GetAssetIcon(
      fmt::format("Icon_PathSegment_{}", GetSegmentIdFromTrack(trackType)));
}

engine::Sprite* GameMapUtils::GetPathThemeIcon(int theme) {
  return &ui::ImageUtil::GetAssetIcon(fmt::format("Icon_PathTheme_{}", theme));
}

engine::Color GameMapUtils::GetThemeBgColor(MapThemeType theme) {
  static const std::map<int, std::string_view> colors{
      {1, "#A4C052"}, {2, "#E4A54A"}, {3, "#58BADD"}, {4, "#FBC300"}, {5, "#FF91A8"}};
  return GetColor(colors, static_cast<int>(theme));
}

engine::Color GameMapUtils::GetSegmentBgColor(int trackType) {
  static const std::map<int, std::string_view> colors{
      {1, "#83BD28"}, {2, "#EEAB34"}, {3, "#DA7B81"}, {4, "#8AB6DD"}};
  // The keys are segment ids, so the track type is converted first, as for the icon.
  return GetColor(colors, GetSegmentIdFromTrack(trackType));
}

}  // namespace racer::race
