#pragma once

#include <string>
#include <vector>

namespace racer::app {

// "; near it are …" with the few names that somebody may have meant, or nothing.
std::string SuggestNames(const std::string& wanted, const std::vector<std::string>& names);

}  // namespace racer::app
