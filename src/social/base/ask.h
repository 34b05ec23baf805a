#pragma once

#include <functional>
#include <string>

namespace racer::social {

// Asks the player for confirmation. `onConfirm` runs only if the player confirms.
void Ask(std::string title, std::string message, std::function<void()> onConfirm);

}  // namespace racer::social
