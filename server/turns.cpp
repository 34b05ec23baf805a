#include "server/turns.h"

#include <boost/asio/post.hpp>
#include <boost/asio/redirect_error.hpp>
#include <boost/asio/use_awaitable.hpp>

namespace racer::server {

namespace asio = boost::asio;

asio::awaitable<void> Turns::WaitFor(Speaker& speaker) {
  asio::steady_timer turn(context, Clock::time_point::max());  // canceled in the speaker's turn
  speaker.waiting.push_back(&turn);
  if (speaker.waiting.size() == 1 && called != &speaker) Queue(speaker);
  boost::system::error_code error;
  co_await turn.async_wait(asio::redirect_error(asio::use_awaitable, error));
}

void Turns::End(Speaker& speaker, Clock::duration used) {
  speaker.pace.Use(used);
  *speaker.heard += used;
  called = nullptr;
  if (!speaker.waiting.empty()) Queue(speaker);
  CallNext();
}

void Turns::Queue(Speaker& speaker) {
  if (speaker.pace.IsFree()) {
    speaker.heard = std::max(speaker.heard.value_or(most), most - allowance);
    ready.emplace(*speaker.heard, &speaker);
    CallNext();
  } else {
    resting.emplace(speaker.pace.GetNext(), &speaker);
    WakeNext();
  }
}

void Turns::WakeNext() {
  if (resting.empty()) return;
  alarm.expires_at(resting.begin()->first);
  alarm.async_wait([this](boost::system::error_code error) {
    if (error || resting.empty()) return;
    Queue(*resting.extract(resting.begin()).value().second);
    WakeNext();
  });
}

void Turns::CallNext() {
  if (called || isCalling || ready.empty()) return;
  // Posted, so that requests that have just arrived are considered, too.
  isCalling = true;
  asio::post(context, [this] {
    isCalling = false;
    const auto [heard, speaker] = ready.extract(ready.begin()).value();
    most = std::max(most, heard);
    called = speaker;
    called->waiting.front()->cancel();
    called->waiting.pop_front();
  });
}

}  // namespace racer::server
