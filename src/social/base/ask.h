#pragma once

#include <functional>
#include <string>

namespace racer::social {

// Asks the player whether he means it; what happens then is done only if he confirms.
void Ask(std::string title, std::string message, std::function<void()> onConfirm);

}  // namespace racer::social
