#pragma once

namespace racer::server {

class Player;

// Raises the level of the gift boxes at home to what the player's best trophy count allows. Their
// current content is kept.
void UpdateGiftLevel(Player& player);

}  // namespace racer::server
