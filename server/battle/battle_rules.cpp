#include "server/battle/battle_rules.h"

#include "engine/data/read_asset.h"

namespace racer::server {

namespace {

template <class T>
void Read(const char* file, T& value) {
  value = engine::ParseAsset<T>(file, engine::OtherMembers::Some);
}

RaceTables ReadTables() {
  RaceTables tables;
  Read("tables/abAnimalCfg_min1540.json", tables.animals);
  Read("tables/animalTraitCfg_min1470.json", tables.traits);
  Read("tables/mapCfg_min1470.json", tables.maps);
  Read("tables/battleCfg_min1510.json", tables.battle);
  Read("tables/pvpCfg_min1540.json", tables.pvp);
  Read("tables/resourceCfg_min1540.json", tables.resources);
  return tables;
}

AthleteRules ReadAthleteRules() {
  AthleteRules rules, badges;
  Read("server/athletes.json", rules);
  Read("server/badges.json", badges);
  rules.effect = std::move(badges.effect);
  return rules;
}

}  // namespace

const BattleRules& BattleRules::Get() {
  static const BattleRules rules = [] {
    BattleRules read;
    Read("server/battle.json", read);
    return read;
  }();
  return rules;
}

const AthleteRules& AthleteRules::Get() {
  static const AthleteRules rules = ReadAthleteRules();
  return rules;
}

const RaceTables& RaceTables::Get() {
  static const RaceTables tables = ReadTables();
  return tables;
}

const net::MapData& RaceTables::GetMap(int mapId) const {
  if (const net::MapData* map = FindMap(mapId)) return *map;
  throw std::runtime_error(fmt::format("The table of maps has no {}", mapId));
}

const net::MapData* RaceTables::FindMap(int mapId) const {
  const std::string id = std::to_string(mapId);
  for (const net::MapData& map : maps.MapData) {
    if (map.MapId == id) return &map;
  }
  return nullptr;
}

}  // namespace racer::server
