#pragma once

namespace racer::server {

class Player;

// The player has bought that goods: if it is the pass of the season, his rewards open.
void ActivatePass(Player& player, int goodsId);

}  // namespace racer::server
