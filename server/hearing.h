#pragma once

#include <functional>
#include <map>

#include "server/turns.h"

namespace racer::server {

class Player;
struct World;

// Hears the players in turn, on all their lines: who asks for more than any game does, or for what
// takes long, is heard later, and nobody else has to wait for him.
class Hearing {
 public:
  Hearing(boost::asio::io_context& context, World& world);

  // Does what the player asks for, in his turn. At the speed he may ask so many times as often.
  boost::asio::awaitable<void> Hear(const Player& player, std::function<void()> action,
                                    int speed = 1);

 private:
  World& world;
  Turns turns;
  std::map<const Player*, Turns::Speaker> speakers;
};

}  // namespace racer::server
