#pragma once

#include <string>
#include <string_view>

namespace racer::core {

// Keeps message bodies out of casual sight, as the servers expect them; the same call undoes it. It
// protects nothing: that is the encrypted connection's part.
std::string Scramble(std::string_view bytes);

}  // namespace racer::core
