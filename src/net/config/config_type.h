/*
 * Fixes the spelling of each table's name in one place. The same string is the key of the table's
 * expected type, the file name of its stored record and the stem of its built-in asset, so a
 * changed name leads to a different table in all three. Names must keep to the characters that
 * Configurator::IsModelName accepts, or no record can be stored or loaded under them.
 */
#pragma once

#include <string_view>

namespace racer::net {

// The names under which the server announces its configuration tables. The copies that come with
// the game are assets/tables/<name>.json.
struct ConfigType {
  static constexpr std::string_view AnimalCfg = "abAnimalCfg_min1540";
  static constexpr std::string_view AnimalTraitCfg = "animalTraitCfg_min1470";
  static constexpr std::string_view BadgeCfg = "badgeCfg";
  static constexpr std::string_view CosmeticsCfg = "abCosmeticsCfg";
  static constexpr std::string_view MapCfg = "mapCfg_min1470";
  static constexpr std::string_view BattleCfg = "battleCfg_min1510";
  static constexpr std::string_view PvpCfg = "pvpCfg_min1540";
  static constexpr std::string_view ArenaCfg = "abArenaCfg_min1540";
  static constexpr std::string_view DrawCardCfg = "abDrawCfg";
  static constexpr std::string_view BattlePassCfg = "abBattlePassCfg";
  static constexpr std::string_view CareerRoadCfg = "abCareerRoadCfg";
  static constexpr std::string_view HomeHubCfg = "homeHubCfg";
  static constexpr std::string_view PlayerLevelCfg = "abPlayerLevelCfg";
  static constexpr std::string_view SocialCfg = "socialCfg_min1470";
  static constexpr std::string_view ModuleCfg = "abModuleCfg_min1540";
  static constexpr std::string_view ResourceCfg = "resourceCfg_min1540";
  // Configurator compares names with this one to handle the content as a ZIP archive instead of
  // JSON. Names that start with "lang_" are other tables, with the texts of a single language.
  static constexpr std::string_view LanguageCfg = "lang";  // an archive of assets/lang/
  static constexpr std::string_view GameCsvCfg = "basicResourceCfg";
  static constexpr std::string_view BeatRunCfg = "activityCfg_min1510";
};

}  // namespace racer::net
