#pragma once

#include <boost/asio/awaitable.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/steady_timer.hpp>
#include <deque>
#include <optional>
#include <set>
#include <utility>

#include "server/pace.h"

namespace racer::server {

// Decides whose request is handled next. Clients that have used less of the server's time come
// first, so that they do not wait for clients that send requests without pause.
class Turns {
 public:
  using Clock = Pace::Clock;
  // `allowance` is the time that can be used in a burst after a pause.
  Turns(boost::asio::io_context& context, Clock::duration allowance)
      : context(context), allowance(allowance), alarm(context) {}

  // A sender of requests, with all connections.
  class Client {
   public:
    explicit Client(const Turns& turns) : pace(turns.allowance) {}

   private:
    friend class Turns;
    Pace pace;
    std::optional<Clock::duration> used;  // time used; empty before the first request
    std::deque<boost::asio::steady_timer*> waiting;
  };

  // Runs the action when it is the client's turn. Counts the time that the action takes as used by
  // the client, or the time that the action returns if that is longer.
  template <class Action>
  boost::asio::awaitable<void> Schedule(Client& client, Action action) {
    co_await WaitFor(client);
    Turn turn{*this, client};
    turn.least = action();
  }

 private:
  struct Turn {
    Turns& turns;
    Client& client;
    Clock::duration least{};
    const std::chrono::nanoseconds begun = GetWorkingTime();
    ~Turn() { turns.End(client, std::max<Clock::duration>(least, GetWorkingTime() - begun)); }
  };

  boost::asio::awaitable<void> WaitFor(Client& client);
  void End(Client& client, Clock::duration used);
  void Queue(Client& client);
  void WakeNext();
  void CallNext();

  boost::asio::io_context& context;
  const Clock::duration allowance;
  boost::asio::steady_timer alarm;                          // for the first client in `resting`
  std::set<std::pair<Clock::time_point, Client*>> resting;  // rate-limited until this time
  std::set<std::pair<Clock::duration, Client*>> ready;
  Clock::duration most{};  // the highest `used` of any client that was called
  Client* called = nullptr;
  bool isCalling = false;
};

}  // namespace racer::server
