#pragma once

namespace racer::server {

class Player;

// Unlocks the paid rewards if the goods are this season's pass. Called after each purchase.
void ActivatePass(Player& player, int goodsId);

}  // namespace racer::server
