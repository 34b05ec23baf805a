#include "net/push/awaited_answer.h"

#include <limits>

#include "core/events/event_bus.h"
#include "engine/loop/time.h"
#include "engine/scene/scene_object.h"
#include "engine/task/waits.h"
#include "net/push/refusals.h"
#include "net/ws/ws_client.h"

namespace racer::net {

using engine::Bind;
using engine::Ref;

namespace {

constexpr double Never = std::numeric_limits<double>::infinity();
// An answered order counts as done after this many seconds, even if the state does not show it yet.
constexpr double StateDelay = 0.5;

}  // namespace

bool AwaitedAnswer::Order(engine::Component* screen, std::string_view request,
                          const std::function<bool()>& send, std::function<bool()> isDone,
                          std::function<void(bool isDone)> onEnd) {
  if (IsBlocked()) return false;
  if (!onEnd) onEnd = [](bool) {};
  if (!send()) {
    onEnd(false);
    ShowFailure(request);
    return false;
  }
  Begin(screen, request, [onEnd] { onEnd(false); });
  this->isDone = std::move(isDone);
  findResult = [this, onEnd] {
    if (!IsDone()) return false;
    if (IsWanted()) onEnd(true);
    return true;
  };
  look = engine::StartTask(LookFor(this));
  return true;
}

bool AwaitedAnswer::IsDone() const {
  return (isDone && isDone()) || engine::Time::SinceStart() >= doneBy;
}

engine::Task<> AwaitedAnswer::LookFor(Ref<AwaitedAnswer> answer) {
  co_await engine::Until([answer] { return !answer || (answer->IsShown() && answer->IsDone()); });
  if (answer) answer->Find(true);
}

void AwaitedAnswer::Begin(engine::Component* screen, std::string_view request,
                          std::function<void()> failure) {
  Fail();
  if (!std::exchange(isListening, true))
    core::Bus().Subscribe(Bind<&AwaitedAnswer::OnStateReceived>(this));
  asking = screen;
  isOfScreen = screen != nullptr;
  holdsScreen = false;
  onFailure = std::move(failure);
  doneBy = Never;
  isDone = nullptr;
  Await(request);
}

void AwaitedAnswer::Await(std::string_view request) {
  sent = SentRequests::Instance().Order(request, Bind<&AwaitedAnswer::OnSent>(this),
                                        Bind<&AwaitedAnswer::IsDone>(this));
  StartClock();
}

void AwaitedAnswer::StartClock() {
  engine::StopTask(clock);
  clock = engine::StartTask(Follow(this));
}

engine::Task<> AwaitedAnswer::Follow(Ref<AwaitedAnswer> answer) {
  co_await Pass(answer, AnswerTime);
  if (answer) answer->OnLate();
  co_await Pass(answer, LongestSilence - AnswerTime);
  while (answer) {
    answer->resend = nullptr;
    core::Bus().Publish(core::EventStateNeeded{});
    co_await Pass(answer, 1);
  }
}

// Waits for `seconds`. Starts over if the screen is hidden or the connection is down at the end,
// because the player has not been waiting for the server.
engine::Task<> AwaitedAnswer::Pass(Ref<AwaitedAnswer> answer, float seconds) {
  const auto isBack = [answer] {
    return !answer || !answer->IsLost() || WsClient::Instance().IsConnected();
  };
  do {
    co_await engine::Until(isBack);
    co_await engine::RealSeconds(seconds);
  } while (answer && !(answer->IsShown() && isBack()));
}

void AwaitedAnswer::OnLate() {
  if (std::exchange(isLate, true) || !IsWanted()) return;
  const std::string request = sent->event;
  const auto onStopWaiting = holdsScreen ? std::exchange(onFailure, nullptr) : nullptr;
  if (onStopWaiting) onStopWaiting();
  IsUnderWay() ? ShowDelay(request) : ShowFailure(request);
}

bool AwaitedAnswer::IsBlocked() const {
  if (isUnknown) {
    OfferRelaunch();
  } else if (isLate) {
    ShowDelay(sent->event);
  }
  return IsUnderWay();
}

bool AwaitedAnswer::End() {
  if (!IsUnderWay()) return false;
  SentRequests::Instance().Leave(sent);
  onFailure = nullptr;
  findResult = resend = nullptr;
  isLate = isUnknown = false;
  engine::StopTask(clock);
  engine::StopTask(look);
  return true;
}

void AwaitedAnswer::Fail() {
  const auto failure = IsWanted() ? onFailure : nullptr;
  if (End() && failure) failure();
}

// Ends the order. It is done if the state shows its result. Otherwise it has failed, and the player
// is told if `isSure`.
void AwaitedAnswer::Find(bool isSure) {
  const auto request = sent;
  const auto find = findResult;
  const auto failure = IsWanted() ? onFailure : nullptr;
  if (!End() || (find && find())) return;
  if (failure) failure();
  if (isSure) ShowFailure(request->event);
}

void AwaitedAnswer::OnStateReceived(const core::EventStateReceived& state) {
  if (!IsLost()) return;
  const auto send = resend, find = findResult;
  if (send && send()) {
    if (IsLost()) Await(std::string(sent->event));  // otherwise send() has begun a new wait
  } else if (state.isComplete || price == Price::Free) {
    Find(state.isComplete);
  } else if (find && find()) {
    End();
  } else {
    isUnknown = true;
    engine::StopTask(clock);
    OnLate();
  }
}

void AwaitedAnswer::OnSent(const SentRequest& request) {
  if (&request != sent.get()) return;
  if (request.state == SentRequest::Refused) return Fail();
  if (request.state == SentRequest::Answered)
    doneBy = std::min(doneBy, engine::Time::SinceStart() + StateDelay);
  if (request.state != SentRequest::Lost) return;
  if (!findResult && !resend) return Find(true);
  isUnknown = false;
  StartClock();
}

}  // namespace racer::net
