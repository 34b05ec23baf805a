#pragma once

namespace racer::server {

class Player;

// Whether the shop has anything for him in that window now.
bool HasWindow(Player& player, int windowId);

}  // namespace racer::server
