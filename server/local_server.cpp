/*
 * Runs the server on one thread around an asio context. Respond answers HTTP requests, and each
 * socket gets a coroutine in Play, which checks the player and then serves a race or the game.
 * Timers and saving run on a regular tick of the same context. The world has no lock, so other
 * threads must reach it through Do.
 */
#include "server/local_server.h"

#include <boost/asio/co_spawn.hpp>
#include <boost/asio/detached.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <thread>

#include "engine/base/failure.h"
#include "engine/base/log.h"
#include "engine/net/url.h"
#include "net/http/http_encoder.h"
#include "server/battle/battles.h"
#include "server/battle/race_connections.h"
#include "server/connection_listener.h"
#include "server/downloads.h"
#include "server/game_session.h"
#include "server/request_scheduler.h"
#include "server/world.h"

namespace racer::server {

namespace asio = boost::asio;

namespace {

// Players get in after this time even if the game has not confirmed all tables, because a download
// may fail.
constexpr auto ConfirmTime = std::chrono::seconds(8);

// The limit for each player. A game has one or two connections, and dropped connections remain for
// a while.
constexpr int MaxConnections = 32;

// WebSocket close codes.
constexpr int ViolatesPolicy = 1008, InternalError = 1011;

}  // namespace

class LocalServer::Implementation : public ConnectionListener::Host {
 public:
  explicit Implementation(const ServerOptions& options) : world(options) {
    // With port 0 the actual port is known only after the listener has opened, so the base address
    // is set after that. This needs no lock, because the server's thread starts last.
    port = listener.Open(context, options.port);
    world.baseUrl = fmt::format("http://127.0.0.1:{}", port);
    // Runs the start steps on the server's thread before any request, so that the game can start in
    // the meantime.
    Do(&StartStep::RunAll);
    asio::co_spawn(context, RunRaces(world), asio::detached);
    asio::co_spawn(context, KeepTime(), asio::detached);
    thread = std::thread([this] {
      // Failures are logged, and the server continues.
      while (!engine::Guard("the local server", [this] { context.run(); })) continue;
    });
  }
  // Stops the loop without waiting for queued actions. The thread must end before the members are
  // destroyed, because it uses them.
  ~Implementation() override {
    context.stop();
    thread.join();
  }

  std::uint16_t GetPort() const { return port; }
  // Posting only queues the action, even on the server's thread, so this returns without waiting
  // for it.
  void Do(std::function<void(World&)> action) {
    asio::post(context, [this, action = std::move(action)] { action(world); });
  }

 private:
  std::size_t CountPlayers() const override { return world.connections.size(); }

  ConnectionListener::Answer Respond(const std::string& target, const std::string& body) override {
    const std::string path = target.substr(0, target.find('?'));
    world.Note(path);
    if (auto download = Download(world, path)) return *std::move(download);
    const net::HttpEncoder encoder;
    // A body that cannot be decoded is passed on as it came.
    const HttpAnswer answer =
        AnswerAccountRequest(world, target, encoder.Decode(body).value_or(body));
    return {answer.status, std::make_shared<std::string>(encoder.Encode(answer.body).value_or(""))};
  }

  asio::awaitable<void> Play(std::shared_ptr<Connection> connection) override {
    constexpr int UnknownToken = 401;
    Player* player = world.players.FindByToken(engine::GetQueryValue(connection->target, "token"));
    // All refusals come before Accept, because an HTTP status can only be sent while the socket is
    // not yet open.
    if (world.refusalStatus) co_return co_await connection->Refuse(world.refusalStatus);
    if (!player) co_return co_await connection->Refuse(UnknownToken);
    if (world.connections[player].count >= MaxConnections)
      co_return co_await connection->Refuse(HttpAnswer::TooManyRequests);
    // Counts the connection down however the coroutine ends, even if the context destroys it.
    // Erasing the entry at 0 keeps players without connections out of CountPlayers. The player
    // itself is not deleted.
    const auto leave = [this](const Player* gone) {
      if (--world.connections[gone].count == 0) world.connections.erase(gone);
    };
    const std::unique_ptr<const Player, decltype(leave)> presence(player, leave);
    ++world.connections[player].count;
    co_await connection->Accept();
    co_await scheduler.Schedule(*player, [] {});
    if (connection->target.starts_with(Battles::Path)) {
      co_await ServeRace(world, scheduler, *player, connection);
    } else {
      co_await ServeGame(*player, connection);
    }
  }

  asio::awaitable<void> ServeGame(Player& player, std::shared_ptr<Connection> connection) {
    const bool isReturn = !engine::GetQueryValue(connection->target, "reconnect").empty();
    if (!isReturn) world.battles->OnGameRestarted(player);
    const auto session = std::make_shared<GameSession>(
        player, [connection](std::string frame) { connection->Write(std::move(frame)); },
        [connection] { connection->Close(ViolatesPolicy); });
    world.connections[&player].game = connection;
    try {
      co_await scheduler.Schedule(player, [&] { session->Begin(isReturn); });
      asio::steady_timer confirmTimeout(context, ConfirmTime);
      // The timer holds the session weakly, so it does not keep it alive after the connection has
      // ended. Leaving the function cancels the wait, which arrives here as an error.
      confirmTimeout.async_wait([game = std::weak_ptr(session)](boost::system::error_code error) {
        const auto waiting = game.lock();
        if (!error && waiting) waiting->FinishLaunch();
      });
      // The next frame is read only after the previous one was handled, which keeps them in order
      // and lets the lambda refer to the frame.
      while (const auto frame = co_await connection->Read())
        co_await scheduler.Schedule(player, [&] { session->Receive(*frame); });
    } catch (const std::exception& error) {
      engine::LogError(fmt::format("The local server ends a connection: {}", error.what()));
      connection->Close(InternalError);
    }
  }

  asio::awaitable<void> KeepTime() {
    asio::steady_timer clock(context);
    while (true) {
      clock.expires_after(std::chrono::milliseconds(100));
      co_await clock.async_wait(asio::use_awaitable);
      world.timers.Advance();
      // A failed save is caught here, because an exception would end this coroutine and with it
      // the clock of all timers.
      engine::Guard("the local server's store", [this] { world.SaveInTurns(); });
    }
  }

  std::uint16_t port = 0;
  // `world` and `listener` must outlive the context, which holds the coroutines of all open
  // connections.
  World world;
  ConnectionListener listener{*this};
  asio::io_context context;
  RequestScheduler scheduler{context, world};
  std::thread thread;
};

LocalServer::LocalServer(ServerOptions options)
    : implementation(std::make_unique<Implementation>(options)) {}
// Defined here, where Implementation is complete, because the unique_ptr must be able to delete
// it.
LocalServer::~LocalServer() = default;

std::uint16_t LocalServer::GetPort() const { return implementation->GetPort(); }
std::string LocalServer::GetHttpUrl() const {
  return fmt::format("http://127.0.0.1:{}", GetPort());
}
std::string LocalServer::GetSocketUrl() const {
  return fmt::format("ws://127.0.0.1:{}", GetPort());
}

void LocalServer::Do(std::function<void(World&)> action) { implementation->Do(std::move(action)); }

// Returns before the frame has run. An action that the same thread passes to Do afterwards sees
// the races after this frame.
void LocalServer::StepRaces() {
  Do([](World& world) {
    world.battles->hasOwnClock = false;
    world.battles->Advance();
  });
}

}  // namespace racer::server
