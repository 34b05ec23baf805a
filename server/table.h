#pragma once

#include <string>

#include "engine/data/asset_files.h"
#include "engine/data/json.h"

namespace racer::server {

// A configuration table as it came with the game: GetTable<net::PvpCfgBundle>("pvpCfg_min1540").
template <class Table>
const Table& GetTable(const std::string& name) {
  static const Table table = [&] {
    const std::string file = "tables/" + name + ".json";
    Table read;
    engine::ReadJsonOrKeep(engine::ReadAssetFile(file).value_or("{}"), read, file);
    return read;
  }();
  return table;
}

// What assets/server/ has in that file: GetServerRules<RaceRules>("races.json").
template <class Rules>
const Rules& GetServerRules(const std::string& file) {
  static const Rules rules = [&] {
    Rules read;
    engine::ReadJsonOrKeep(engine::ReadAssetFile("server/" + file).value_or("{}"), read, file);
    return read;
  }();
  return rules;
}

}  // namespace racer::server
