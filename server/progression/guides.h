#pragma once

namespace racer::server {

class Player;

// He needs to be led nowhere any more.
void FinishGuides(Player& player);

}  // namespace racer::server
