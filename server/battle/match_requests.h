#pragma once

namespace racer::server {

class Player;

// After a trophy race: another of the tracks that the player's trophies have opened.
void OfferNextTrack(Player& player);

}  // namespace racer::server
