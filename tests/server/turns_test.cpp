/*
 * Checks how request time is shared out between clients: a quiet client must get ahead of a crowd,
 * and many connections of one client must share one allowance. Coroutines on a single io_context
 * call Schedule in a loop; their handlers do no work but claim Request as the time spent, so the
 * results depend on the claimed time. The counter received serves as the clock of the first test.
 */
#include "server/turns.h"

#include <gtest/gtest.h>

#include <boost/asio/co_spawn.hpp>
#include <boost/asio/detached.hpp>
#include <boost/asio/post.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <list>
#include <vector>

namespace racer::server {
namespace {

namespace asio = boost::asio;
using namespace std::chrono_literals;

class TurnsTest : public testing::Test {
 protected:
  static constexpr std::chrono::milliseconds Allowance = 1s, Request = 5ms;

  // Sends the next request as soon as the last one was handled.
  asio::awaitable<void> AskWithoutPause(Turns::Client& client) {
    while (true) co_await turns.Schedule(client, [this] { return ++received, Request; });
  }
  void AddCrowd(Turns::Client& client) {
    asio::co_spawn(context, AskWithoutPause(client), asio::detached);
  }

  int received = 0;
  // A list keeps references to its elements valid while it grows, which the suspended coroutines
  // need.
  std::list<Turns::Client> clients;
  asio::io_context context;
  Turns turns{context, Allowance};
};

TEST_F(TurnsTest, LightUserIsServedBeforeFlood) {
  constexpr int Crowd = 50, Questions = 20, Pause = 3 * Crowd;
  for (int i = 0; i < Crowd; ++i) AddCrowd(clients.emplace_back(turns));
  std::vector<int> before;  // requests of the crowd that were handled before each answer
  const auto ask = [&]() -> asio::awaitable<void> {
    Turns::Client& player = clients.emplace_back(turns);
    for (int i = 0; i < Questions; ++i) {
      const int asked = received;
      co_await turns.Schedule(player, [&] { return before.push_back(received - asked), Request; });
      while (received < asked + Pause) co_await asio::post(context, asio::use_awaitable);
    }
    // The crowd asks forever, so run would not return without this.
    context.stop();
  };
  asio::co_spawn(context, ask, asio::detached);
  context.run();
  ASSERT_EQ(before.size(), Questions);
  // The first question has no advantage over the crowd.
  EXPECT_LE(before[0], Crowd);
  EXPECT_LE(*std::max_element(before.begin() + 1, before.end()), 2);
}

TEST_F(TurnsTest, ManyConnectionsGetNoMoreTimeThanOne) {
  for (int i = 0; i < 1000; ++i)
    AddCrowd(clients.empty() ? clients.emplace_back(turns) : clients.front());
  const auto start = Turns::Clock::now();
  context.run_for(300ms);
  const auto time = Turns::Clock::now() - start;
  // The allowance alone covers 1000 / 5 = 200 requests. If run_for takes exactly 300 ms, the upper
  // limit is (1000 + 300) / 5 + 1 = 261.
  EXPECT_GE(received, Allowance / Request);
  EXPECT_LE(received, (Allowance + time) / Request + 1);
}

}  // namespace
}  // namespace racer::server
