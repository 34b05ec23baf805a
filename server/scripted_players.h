#pragma once

#include <boost/json/object.hpp>
#include <string>
#include <string_view>
#include <vector>

namespace racer::server {

// The players who belong to the world itself: names, faces, athletes and homes as persons have
// them.
const std::vector<std::string>& GetScriptedPlayers();  // their user ids
bool HasScriptedPlayer(std::string_view userId);
// What such a player begins with, by feature.
boost::json::object MakeScriptedState(const std::string& userId);

}  // namespace racer::server
