#pragma once

#include <boost/json/fwd.hpp>
#include <string>

#include "net/config/race_records.h"

namespace racer::server {

class Player;

// The parts of the HUD and what earns stars; in activities the values are those of the activity's
// tiers.
std::string MakeRoomRule(net::CompetitionType type, const boost::json::value* activity = nullptr);

// After a trophy race: another of the tracks that the player's trophies have opened.
void OfferNextTrack(Player& player);

}  // namespace racer::server
