#pragma once

#include "proto/sync.pb.h"

namespace racer::server {

class Player;

// Gives the player the items that they lack to pay for one draw. Called when a guide leads to the
// capsule machine.
void MakeDrawAffordable(Player& player);
// Whether the item is a skin or a piece of clothing, which a player can own only once.
bool IsOneOfAKind(int itemId);
// Returns what the player gets instead of an item that they already own.
server_api_params::Reward GetSubstitute(int itemId);

}  // namespace racer::server
