#pragma once

#include <map>
#include <string>
#include <vector>

namespace racer::app {

// Everything that a game knows about its player, by readable names.
using Facts = std::map<std::string, std::string>;
Facts CollectFacts();

// Describes each fact on which the game and the server differ.
std::vector<std::string> FindDifferences(const Facts& game, const Facts& server);

}  // namespace racer::app
