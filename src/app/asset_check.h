#pragma once

#include <string>
#include <vector>

namespace racer::app {

// Returns all errors in the assets, including assets that the game loads only on demand. Takes a
// second and needs a running engine.
std::vector<std::string> FindAssetErrors();

}  // namespace racer::app
