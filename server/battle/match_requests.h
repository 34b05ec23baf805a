#pragma once

namespace racer::server {

class GameSession;

// After a trophy race: another of the tracks that the player's trophies have opened.
void OfferNextTrack(GameSession& session);

}  // namespace racer::server
