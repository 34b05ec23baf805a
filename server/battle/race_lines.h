#pragma once

#include <memory>

#include "server/line.h"

namespace racer::server {

class Hearing;
class Player;
struct World;

// Serves a player's connection to a race until either side closes it.
boost::asio::awaitable<void> ServeRace(World& world, Hearing& hearing, Player& player,
                                       std::shared_ptr<Line> line);
// Advances all races, frame by frame. Never returns.
boost::asio::awaitable<void> RunRaces(World& world);

}  // namespace racer::server
