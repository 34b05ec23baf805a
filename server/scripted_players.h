#pragma once

#include <boost/json/object.hpp>
#include <string>
#include <string_view>
#include <vector>

namespace racer::server {

// Somebody who belongs to the world itself, with a name, a face, athletes and a home as persons
// have them. Some sixty are authored one by one, thousands more live like them.
struct ScriptedPlayer {
  std::string userId, name;
  std::int64_t trophies = 0, arenaScore = 0;
  const boost::json::value* model = nullptr;  // the authored one whose life he leads

  // What he begins with, by feature.
  boost::json::object MakeState() const;
};

// The best first.
const std::vector<ScriptedPlayer>& GetScriptedPlayers();
// Null for persons.
const ScriptedPlayer* FindScriptedPlayer(std::string_view userId);

}  // namespace racer::server
