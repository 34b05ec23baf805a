#pragma once

namespace racer::server {

class Player;

// The gift boxes at home are as full as the player's best trophy count allows. What has been packed
// already stays packed.
void UpdateGiftLevel(Player& player);

}  // namespace racer::server
