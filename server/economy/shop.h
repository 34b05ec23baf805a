#pragma once

namespace racer::server {

class Player;

// Whether the shop offers the player anything in this window now.
bool HasWindow(Player& player, int windowId);

}  // namespace racer::server
