#pragma once

#include <string>

#include "engine/data/read_asset.h"
#include "server/server_data.h"

namespace racer::server {

// Returns a configuration table that comes with the game, such as
// GetTable<net::PvpCfgBundle>("pvpCfg_min1540"). Throws if it is invalid.
template <class Table>
const Table& GetTable(const std::string& name) {
  static const auto table = engine::ParseAsset<Table>("tables/" + name + ".json");
  return table;
}

// Returns the rules in a file of assets/server/, such as GetServerRules<RaceRules, "races.json">().
// Throws if they are invalid.
template <class Rules, Name File>
inline const DataReader rulesReader{File.text, &engine::TypeOf<Rules>};
template <class Rules, Name File>
const Rules& GetServerRules() {
  static_cast<void>(&rulesReader<Rules, File>);
  static const auto rules =
      engine::ParseAsset<Rules>(std::string("server/") + File.text, engine::UnknownMembers::AtTop);
  return rules;
}

}  // namespace racer::server
