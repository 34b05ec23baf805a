#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace racer::engine {

// Reads the rows of a comma-separated text. Cells in double quotes may contain separators, line
// breaks and doubled quotes. Empty lines are skipped.
std::vector<std::vector<std::string>> ReadCsv(std::string_view text, char separator = ',');

}  // namespace racer::engine
