/*
 * Serves races over lines: ServeRace ties a player's line to a room, and RunRaces sets the pace at
 * which the battles advance. Incoming frames go through Hearing to the room one after the other,
 * while outgoing frames take the direct way through the callback given to Connect. The two
 * coroutines meet only in the battles of the world, whose speed both of them read.
 */
#include "server/battle/race_lines.h"

#include <boost/asio/steady_timer.hpp>
#include <boost/asio/use_awaitable.hpp>

#include "engine/base/failure.h"
#include "engine/net/url.h"
#include "server/battle/battles.h"
#include "server/hearing.h"
#include "server/player.h"
#include "server/world.h"

namespace racer::server {

namespace asio = boost::asio;

namespace {

// The close code if the race is over or does not exist.
constexpr int NoSuchRoom = 4001;

}  // namespace

asio::awaitable<void> ServeRace(World& world, Hearing& hearing, Player& player,
                                std::shared_ptr<Line> line) {
  const std::shared_ptr<BattleRoom> room =
      world.battles->Find(player, engine::GetQueryValue(line->target, "roomId"));
  if (!room) {
    line->Close(NoSuchRoom);
    co_return;
  }
  // A player has one line for races. The exchange stores the new one first and yields the old one,
  // which is null after locking if it is already gone.
  const auto earlier = std::exchange(world.lines[&player].race, line).lock();
  if (earlier) earlier->Close(NoSuchRoom);
  // Holds the line weakly, because the room would otherwise keep a closed line alive through its
  // own callback.
  room->Connect(line.get(), [open = std::weak_ptr(line)](std::string frame) {
    if (const auto heard = open.lock()) heard->Write(std::move(frame));
  });
  // Waits until the frame has been heard before reading the next, so the references in the lambda
  // stay valid and requests keep their order.
  while (const auto frame = co_await line->Read()) {
    co_await hearing.Hear(
        player, [&] { engine::Guard("a request of a race", [&] { room->Receive(*frame); }); },
        world.battles->speed);
  }
  room->Disconnect(line.get());
}

asio::awaitable<void> RunRaces(World& world) {
  asio::steady_timer clock(co_await asio::this_coro::executor, std::chrono::steady_clock::now());
  while (true) {
    const std::chrono::microseconds frame =
        std::chrono::milliseconds(BattleRules::Get().frames.FrameTime);
    // Microseconds keep the fraction when the speed does not divide the frame: 50 ms at speed 3
    // gives 16666 µs instead of 16 ms.
    clock.expires_at(clock.expiry() + frame / world.battles->speed);
    co_await clock.async_wait(asio::use_awaitable);
    if (world.battles->hasOwnClock)
      engine::Guard("the local server's races", [&] { world.battles->Advance(); });
  }
}

}  // namespace racer::server
