#pragma once

#include <string>
#include <vector>

namespace racer::app {

// All that is wrong with what is authored, also with what the game reads only when it needs it.
// Takes a second and a running engine.
std::vector<std::string> FindAssetMistakes();

}  // namespace racer::app
