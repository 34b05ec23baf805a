#pragma once

#include <fmt/format.h>

#include <stdexcept>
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

// What assets/server/ has in that file: GetServerRules<RaceRules>("races.json"). Throws when it is
// no such thing.
template <class Rules>
const Rules& GetServerRules(const std::string& file) {
  static const Rules rules = [&] {
    Rules read;
    std::string problem;
    const std::string text = engine::ReadAssetFile("server/" + file).value_or("");
    if (!engine::ReadJson(text, engine::TypeOf<Rules>(), &read, problem))
      throw std::runtime_error(fmt::format("server/{}: {}", file, problem));
    return read;
  }();
  return rules;
}

}  // namespace racer::server
