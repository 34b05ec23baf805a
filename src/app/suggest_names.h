#pragma once

#include <string>
#include <vector>

namespace racer::app {

// Returns "; near it are …" with the names that the user may have meant, or an empty text.
std::string SuggestNames(const std::string& wanted, const std::vector<std::string>& names);

}  // namespace racer::app
