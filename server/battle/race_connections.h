#pragma once

#include <memory>

#include "server/connection.h"

namespace racer::server {

class RequestScheduler;
class Player;
struct World;

// Serves a player's connection to a race until either side closes it.
boost::asio::awaitable<void> ServeRace(World& world, RequestScheduler& scheduler, Player& player,
                                       std::shared_ptr<Connection> connection);
// Advances all races, frame by frame. Never returns.
boost::asio::awaitable<void> RunRaces(World& world);

}  // namespace racer::server
