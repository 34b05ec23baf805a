#pragma once

#include <map>
#include <string>
#include <vector>

namespace racer::app {

// What a game knows about its player and the player's world, by readable names.
using Facts = std::map<std::string, std::string>;
Facts CollectFacts();

// Describes what the game knows differently from the server.
std::vector<std::string> FindDifferences(const Facts& game, const Facts& server);

}  // namespace racer::app
