#pragma once

#include "proto/sync.pb.h"

namespace racer::server {

class Player;

// Whoever is led to the capsule machine gets what he lacks for one draw.
void MakeDrawAffordable(Player& player);
// Skins and clothes, which nobody can have twice.
bool IsOneOfAKind(int itemId);
// What the player gets for something that he has already.
server_api_params::Reward GetSubstitute(int itemId);

}  // namespace racer::server
