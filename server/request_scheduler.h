#pragma once

#include <functional>
#include <map>

#include "server/turns.h"

namespace racer::server {

class Player;
struct World;

// Schedules the requests of all players, on all their connections. Rate-limits players who send
// more requests than any game does, or whose requests take long, so that other players do not wait
// for them.
class RequestScheduler {
 public:
  RequestScheduler(boost::asio::io_context& context, World& world);

  // Runs the action when it is the player's turn. The rate limit is multiplied by `speed`.
  boost::asio::awaitable<void> Schedule(const Player& player, std::function<void()> action,
                                        int speed = 1);

 private:
  World& world;
  Turns turns;
  std::map<const Player*, Turns::Client> clients;
};

}  // namespace racer::server
