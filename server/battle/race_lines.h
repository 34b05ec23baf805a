#pragma once

#include <memory>

#include "server/line.h"

namespace racer::server {

class Hearing;
class Player;
struct World;

// A player's line to his race, until either side closes it.
boost::asio::awaitable<void> ServeRace(World& world, Hearing& hearing, Player& player,
                                       std::shared_ptr<Line> line);
// The clock by which all races go on.
boost::asio::awaitable<void> RunRaces(World& world);

}  // namespace racer::server
