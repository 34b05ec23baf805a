#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace racer::engine {

// Protects small secrets, such as login tokens, before they are stored: encrypted and sealed with a
// key that the desktop's secret service keeps or, without one, a file that only the user can read.
std::string ProtectSecret(std::string_view secret);
// The secret again; a text that was never protected as it is. Nothing when it was changed or
// belongs to another key.
std::optional<std::string> RevealSecret(std::string_view stored);

}  // namespace racer::engine
