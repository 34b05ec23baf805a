#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace racer::engine {

// The rows of a comma-separated text. Cells may stand in double quotes and then hold separators,
// line breaks and doubled quotes. Empty lines give no row.
std::vector<std::vector<std::string>> ReadCsv(std::string_view text, char separator = ',');

}  // namespace racer::engine
