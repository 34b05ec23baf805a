#include "server/hearing.h"

#include "server/world.h"

namespace racer::server {

namespace {

// A player is heard 200 times a second. What others are told takes their games' time, too, and
// keeps their own answers waiting.
constexpr Turns::Clock::duration LeastForRequest = std::chrono::milliseconds(5),
                                 LeastForNews = std::chrono::milliseconds(100),
                                 Allowance = std::chrono::seconds(1);

}  // namespace

Hearing::Hearing(boost::asio::io_context& context, World& world)
    : world(world), turns(context, Allowance) {}

boost::asio::awaitable<void> Hearing::Hear(const Player& player, std::function<void()> action,
                                           int speed) {
  // A test plays minutes in a second, and asks for as much as in minutes.
  const bool isRushed = engine::Time::HasManualClock();
  return turns.Hear(speakers.try_emplace(&player, turns).first->second,
                    [=, this, &player, action = std::move(action)]() -> Turns::Clock::duration {
                      world.speaker = &player;
                      world.tellsOthers = false;
                      action();
                      if (isRushed) return {};
                      return (world.tellsOthers ? LeastForNews : LeastForRequest) / speed;
                    });
}

}  // namespace racer::server
