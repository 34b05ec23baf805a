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
// An answered order counts as done after this many seconds, even if the player's state does not
// show the result yet.
constexpr double StateDelay = 0.5;

}  // namespace

bool AwaitedAnswer::Order(engine::Component* screen, std::string_view request,
                          const std::function<bool()>& send, std::function<bool()> isDone,
                          std::function<void(bool isDone)> onEnd) {
  if (WarnIfUnderWay()) return false;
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
    if (IsSenderAlive()) onEnd(true);
    return true;
  };
  ending = engine::StartTask(EndOnceDone(this));
  return true;
}

bool AwaitedAnswer::IsDone() const {
  return (isDone && isDone()) || engine::Time::SinceStart() >= doneBy;
}

// A hidden screen learns the outcome when it is shown again. By then, the player may have undone
// the order. For example, they leave a clan and join it again.
engine::Task<> AwaitedAnswer::EndOnceDone(Ref<AwaitedAnswer> answer) {
  co_await engine::Until([answer] { return !answer || answer->IsDone(); });
  if (answer) answer->doneBy = engine::Time::SinceStart();
  co_await engine::Until([answer] { return !answer || answer->IsSenderShown(); });
  if (answer) answer->Conclude(true);
}

void AwaitedAnswer::Begin(engine::Component* screen, std::string_view request,
                          std::function<void()> failure) {
  Fail();
  if (!std::exchange(isListening, true))
    core::Bus().Subscribe(Bind<&AwaitedAnswer::OnStateReceived>(this));
  sender = screen;
  hasSender = screen != nullptr;
  isScreenWaiting = false;
  onFailure = std::move(failure);
  doneBy = Never;
  isDone = nullptr;
  FollowNewest(request);
}

void AwaitedAnswer::FollowNewest(std::string_view request) {
  sent = SentRequests::Instance().Order(request, Bind<&AwaitedAnswer::OnSent>(this),
                                        Bind<&AwaitedAnswer::IsDone>(this));
  RestartSilence();
}

void AwaitedAnswer::RestartSilence() {
  engine::StopTask(silence);
  silence = engine::StartTask(WatchSilence(this));
}

engine::Task<> AwaitedAnswer::WatchSilence(Ref<AwaitedAnswer> answer) {
  co_await WaitWhileConnected(answer, AnswerTime);
  if (answer) answer->OnLate();
  co_await WaitWhileConnected(answer, LongestSilence - AnswerTime);
  while (answer) {
    answer->resend = nullptr;
    core::Bus().Publish(core::EventStateNeeded{});
    co_await WaitWhileConnected(answer, 1);
  }
}

// Waits for `seconds`. Starts again if the screen is hidden or the connection is down at the end.
// In that case, the player has been waiting for something other than the server.
engine::Task<> AwaitedAnswer::WaitWhileConnected(Ref<AwaitedAnswer> answer, float seconds) {
  const auto isBack = [answer] {
    return !answer || !answer->IsLost() || WsClient::Instance().IsConnected();
  };
  do {
    co_await engine::Until(isBack);
    co_await engine::RealSeconds(seconds);
  } while (answer && !(answer->IsSenderShown() && isBack()));
}

void AwaitedAnswer::OnLate() {
  if (std::exchange(isLate, true) || !IsSenderAlive()) return;
  const std::string request = sent->event;
  const auto onStopWaiting = isScreenWaiting ? std::exchange(onFailure, nullptr) : nullptr;
  if (onStopWaiting) onStopWaiting();
  IsUnderWay() ? ShowDelay(request) : ShowFailure(request);
}

bool AwaitedAnswer::WarnIfUnderWay() const {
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
  engine::StopTask(silence);
  engine::StopTask(ending);
  return true;
}

void AwaitedAnswer::Fail() {
  const auto failure = IsSenderAlive() ? onFailure : nullptr;
  if (End() && failure) failure();
}

// Ends the request. It has succeeded if the player's state shows the result, otherwise it has
// failed. The player is only told about a failure if the state is complete.
void AwaitedAnswer::Conclude(bool isStateComplete) {
  const auto request = sent;
  const auto find = findResult;
  const auto failure = IsSenderAlive() ? onFailure : nullptr;
  if (!End() || (find && find())) return;
  if (failure) failure();
  if (isStateComplete) ShowFailure(request->event);
}

void AwaitedAnswer::OnStateReceived(const core::EventStateReceived& state) {
  if (!IsLost()) return;
  const auto send = resend, find = findResult;
  if (send && send()) {
    // If send() has called Begin, the new request is already followed.
    if (IsLost()) FollowNewest(std::string(sent->event));
  } else if (state.isComplete || price == Price::Free) {
    Conclude(state.isComplete);
  } else if (find && find()) {
    End();
  } else {
    isUnknown = true;
    engine::StopTask(silence);
    OnLate();
  }
}

void AwaitedAnswer::OnSent(const SentRequest& request) {
  if (&request != sent.get()) return;
  if (request.state == SentRequest::Refused) return Fail();
  if (request.state == SentRequest::Answered) {
    // The answer to a paid order is the delivery. The player may then give the same order again.
    const double delay = price == Price::Paid ? 0 : StateDelay;
    doneBy = std::min(doneBy, engine::Time::SinceStart() + delay);
  }
  if (request.state != SentRequest::Lost) return;
  if (!findResult && !resend) return Conclude(true);
  isUnknown = false;
  RestartSilence();
}

}  // namespace racer::net
