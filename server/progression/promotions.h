#pragma once

namespace racer::server {

class Player;

// Marks all promotions at home as just seen.
void SeePromotions(Player& player);

}  // namespace racer::server
