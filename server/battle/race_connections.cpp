/*
 * Connects players to their running races and drives the clock of these races. ServeRace finds the
 * room, replaces an earlier connection of the same player, and then passes each incoming frame to
 * the room through the scheduler until reading ends. RunRaces runs beside it as an endless loop
 * and advances the battles at a steady pace. Both use the speed of the battles, so requests and
 * frames are sped up together.
 */
#include "server/battle/race_connections.h"

#include <boost/asio/steady_timer.hpp>
#include <boost/asio/use_awaitable.hpp>

#include "engine/base/failure.h"
#include "engine/net/url.h"
#include "server/battle/battles.h"
#include "server/player.h"
#include "server/request_scheduler.h"
#include "server/world.h"

namespace racer::server {

namespace asio = boost::asio;

namespace {

// The close code if the race is over or does not exist.
constexpr int NoSuchRoom = 4001;

}  // namespace

asio::awaitable<void> ServeRace(World& world, RequestScheduler& scheduler, Player& player,
                                std::shared_ptr<Connection> connection) {
  const std::shared_ptr<BattleRoom> room =
      world.battles->Find(player, engine::GetQueryValue(connection->target, "roomId"));
  // A race that has ended while the server was restarting sends nothing more.
  if (!room || room->HasEnded()) {
    connection->Close(NoSuchRoom);
    co_return;
  }
  // Registers the new connection before closing the old one, so the entry already points to the
  // new one when the old one closes.
  const auto earlier = std::exchange(world.connections[&player].race, connection).lock();
  if (earlier) earlier->Close(NoSuchRoom);
  // The room keeps this callback. A weak pointer lets the connection go when it closes, and later
  // frames are dropped.
  room->Connect(connection.get(), [open = std::weak_ptr(connection)](std::string frame) {
    if (const auto connection = open.lock()) connection->Write(std::move(frame));
  });
  // An empty result ends the loop. The guard is inside the scheduled call, so it covers the room's
  // handling of one request at a time.
  while (const auto frame = co_await connection->Read()) {
    co_await scheduler.Schedule(
        player, [&] { engine::Guard("a request of a race", [&] { room->Receive(*frame); }); },
        world.battles->speed);
  }
  room->Disconnect(connection.get());
}

asio::awaitable<void> RunRaces(World& world) {
  asio::steady_timer clock(co_await asio::this_coro::executor, std::chrono::steady_clock::now());
  while (true) {
    const std::chrono::microseconds frame =
        std::chrono::milliseconds(BattleRules::Get().frames.FrameTime);
    // Counts from the last planned time, not from now, so that delays do not add up. A frame of 50
    // ms at speed 2 takes 25 ms.
    clock.expires_at(clock.expiry() + frame / world.battles->speed);
    co_await clock.async_wait(asio::use_awaitable);
    if (world.battles->hasOwnClock)
      engine::Guard("the local server's races", [&] { world.battles->Advance(); });
  }
}

}  // namespace racer::server
