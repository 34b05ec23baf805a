#pragma once

namespace racer::server {

class Player;

// He has just seen all that the home may promote.
void SeePromotions(Player& player);

}  // namespace racer::server
