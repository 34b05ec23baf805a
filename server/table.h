#pragma once

#include <string>

#include "engine/data/read_asset.h"
#include "server/server_data.h"

namespace racer::server {

// A configuration table as it came with the game: GetTable<net::PvpCfgBundle>("pvpCfg_min1540").
// Throws, as the rules do, when it is no such thing.
template <class Table>
const Table& GetTable(const std::string& name) {
  static const auto table = engine::ParseAsset<Table>("tables/" + name + ".json");
  return table;
}

// What assets/server/ has in that file: GetServerRules<RaceRules, "races.json">().
template <class Rules, Name File>
inline const DataReader rulesReader{File.text, &engine::TypeOf<Rules>};
template <class Rules, Name File>
const Rules& GetServerRules() {
  static_cast<void>(&rulesReader<Rules, File>);
  static const auto rules =
      engine::ParseAsset<Rules>(std::string("server/") + File.text, engine::OtherMembers::AtTop);
  return rules;
}

}  // namespace racer::server
