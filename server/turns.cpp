/*
 * Lets one client at a time handle a request. Clients move from `resting` or `ready` to `called`,
 * and nobody else is called until End clears it.
 */
#include "server/turns.h"

#include <boost/asio/post.hpp>
#include <boost/asio/redirect_error.hpp>
#include <boost/asio/use_awaitable.hpp>

namespace racer::server {

namespace asio = boost::asio;

asio::awaitable<void> Turns::WaitFor(Client& client) {
  // Canceled when it is the client's turn.
  asio::steady_timer turn(context, Clock::time_point::max());
  client.waiting.push_back(&turn);
  // With earlier requests waiting, the client is already queued or called; if it is called, End
  // queues it again.
  if (client.waiting.size() == 1 && called != &client) Queue(client);
  boost::system::error_code error;
  co_await turn.async_wait(asio::redirect_error(asio::use_awaitable, error));
}

void Turns::End(Client& client, Clock::duration used) {
  client.pace.Use(used);
  *client.used += used;
  called = nullptr;
  if (!client.waiting.empty()) Queue(client);
  CallNext();
}

void Turns::Queue(Client& client) {
  if (client.pace.IsFree()) {
    // Limits the lead that a pause can give: with `most` 50, `allowance` 10 and 5 used, the client
    // continues from 40. A new client starts at `most`.
    client.used = std::max(client.used.value_or(most), most - allowance);
    ready.emplace(*client.used, &client);
    CallNext();
  } else {
    resting.emplace(client.pace.GetNext(), &client);
    WakeNext();
  }
}

void Turns::WakeNext() {
  if (resting.empty()) return;
  // Setting the time cancels the previous wait, whose handler then returns with an error.
  alarm.expires_at(resting.begin()->first);
  alarm.async_wait([this](boost::system::error_code error) {
    if (error || resting.empty()) return;
    Queue(*resting.extract(resting.begin()).value().second);
    WakeNext();
  });
}

void Turns::CallNext() {
  if (called || isCalling || ready.empty()) return;
  // Chooses the next client only after handling the events that are already queued, so that
  // requests that have just arrived are considered, too.
  isCalling = true;
  asio::post(context, [this] {
    isCalling = false;
    const auto [used, client] = ready.extract(ready.begin()).value();
    most = std::max(most, used);
    called = client;
    called->waiting.front()->cancel();
    called->waiting.pop_front();
  });
}

}  // namespace racer::server
