#pragma once

#include <string>
#include <string_view>

namespace racer::core {

// Obfuscates message bodies as the servers expect. A second call restores them. This is not
// encryption, which TLS provides.
std::string Scramble(std::string_view bytes);

}  // namespace racer::core
