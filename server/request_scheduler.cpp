#include "server/request_scheduler.h"

#include "server/world.h"

namespace racer::server {

namespace {

// A player can send 200 requests a second, but only 10 that push something to other players. Such
// pushes take time in the games of the other players, and delay the answers that those players wait
// for.
constexpr Turns::Clock::duration MinTimeForRequest = std::chrono::milliseconds(5),
                                 MinTimeForPush = std::chrono::milliseconds(100),
                                 Allowance = std::chrono::seconds(1);

}  // namespace

RequestScheduler::RequestScheduler(boost::asio::io_context& context, World& world)
    : world(world), turns(context, Allowance) {}

boost::asio::awaitable<void> RequestScheduler::Schedule(const Player& player,
                                                        std::function<void()> action, int speed) {
  // Does not limit tests with a manual clock, because they simulate minutes in a second, with all
  // requests of these minutes.
  const bool isRushed = engine::Time::HasManualClock();
  return turns.Schedule(clients.try_emplace(&player, turns).first->second,
                        [=, this, &player, action = std::move(action)]() -> Turns::Clock::duration {
                          world.lastClient = &player;
                          world.hasPushedToOthers = false;
                          action();
                          if (isRushed) return {};
                          return (world.hasPushedToOthers ? MinTimeForPush : MinTimeForRequest) /
                                 speed;
                        });
}

}  // namespace racer::server
