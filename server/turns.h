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

// In which order those are heard who ask for something: who has had less of the server's time than
// others goes before them, so that nobody waits for a crowd that asks without pause.
class Turns {
 public:
  using Clock = Pace::Clock;
  // The allowance is what somebody may use up at once after he was silent.
  Turns(boost::asio::io_context& context, Clock::duration allowance)
      : context(context), allowance(allowance), alarm(context) {}

  // Who asks, over all his connections.
  class Speaker {
   public:
    explicit Speaker(const Turns& turns) : pace(turns.allowance) {}

   private:
    friend class Turns;
    Pace pace;
    std::optional<Clock::duration> heard;  // in all; whoever comes begins beside the others
    std::deque<boost::asio::steady_timer*> waiting;
  };

  // Does it in the speaker's turn. It counts as long as it takes, or at least as long as the action
  // says.
  template <class Action>
  boost::asio::awaitable<void> Hear(Speaker& speaker, Action action) {
    co_await WaitFor(speaker);
    Turn turn{*this, speaker};
    turn.least = action();
  }

 private:
  struct Turn {
    Turns& turns;
    Speaker& speaker;
    Clock::duration least{};
    const std::chrono::nanoseconds begun = GetWorkingTime();
    ~Turn() { turns.End(speaker, std::max<Clock::duration>(least, GetWorkingTime() - begun)); }
  };

  boost::asio::awaitable<void> WaitFor(Speaker& speaker);
  void End(Speaker& speaker, Clock::duration used);
  void Queue(Speaker& speaker);
  void WakeNext();
  void CallNext();

  boost::asio::io_context& context;
  const Clock::duration allowance;
  boost::asio::steady_timer alarm;                           // when the next one has rested
  std::set<std::pair<Clock::time_point, Speaker*>> resting;  // they have asked for too much
  std::set<std::pair<Clock::duration, Speaker*>> ready;
  Clock::duration most{};  // that anybody has been heard of those who were called
  Speaker* called = nullptr;
  bool isCalling = false;
};

}  // namespace racer::server
