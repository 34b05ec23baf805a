#pragma once

#include <functional>
#include <string>

namespace racer::core {

// Asks the player to confirm something. `onConfirm` runs only if they do.
void AskToConfirm(std::string title, std::string message, std::function<void()> onConfirm);

}  // namespace racer::core
