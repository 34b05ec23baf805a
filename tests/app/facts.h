#pragma once

#include <map>
#include <string>
#include <vector>

namespace racer::app {

// What a game knows of its player and his world, by names that a reader understands.
using Facts = std::map<std::string, std::string>;
Facts Recall();

// What the game took for true and the server has otherwise.
std::vector<std::string> FindDifferences(const Facts& game, const Facts& server);

}  // namespace racer::app
