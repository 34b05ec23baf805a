/*
 * Gives access to the rules in the server's JSON files and to the game's own tables. Callers get
 * references to shared objects, and maps are looked up by number in the loaded tables.
 */
#include "server/battle/battle_rules.h"

#include "server/table.h"

namespace racer::server {

const BattleRules& BattleRules::Get() { return GetServerRules<BattleRules, "battle.json">(); }

const SkillRules& SkillRules::Get() { return GetServerRules<SkillRules, "athletes.json">(); }
const BadgeEffects& BadgeEffects::Get() { return GetServerRules<BadgeEffects, "badges.json">(); }

const RaceTables& RaceTables::Get() {
  // Loaded at the first call and kept until the program ends, so references to its maps stay
  // valid.
  static const RaceTables tables{
      .animals = GetTable<net::AnimalCfgBundle>("abAnimalCfg_min1540"),
      .traits = GetTable<net::AnimalTraits>("animalTraitCfg_min1470"),
      .maps = GetTable<net::MapCfgBundle>("mapCfg_min1470"),
      .battle = GetTable<net::BattleCfgBundle>("battleCfg_min1510"),
      .pvp = GetTable<net::PvpCfgBundle>("pvpCfg_min1540"),
      .resources = GetTable<net::ResourceCfgBundle>("resourceCfg_min1540")};
  return tables;
}

const net::MapData& RaceTables::GetMap(int mapId) const {
  if (const net::MapData* map = FindMap(mapId)) return *map;
  throw std::runtime_error(fmt::format("The table of maps has no {}", mapId));
}

const net::MapData* RaceTables::FindMap(int mapId) const {
  // The table stores ids as text, so the number is converted once and must match exactly: 12 finds
  // "12", but not "012".
  const std::string id = std::to_string(mapId);
  for (const net::MapData& map : maps.MapData) {
    if (map.MapId == id) return &map;
  }
  return nullptr;
}

}  // namespace racer::server
