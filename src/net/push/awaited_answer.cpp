#include "net/push/awaited_answer.h"

#include "core/events/event_bus.h"
#include "engine/task/waits.h"
#include "net/ws/ws_client.h"

namespace racer::net {

using engine::Bind;

void AwaitedAnswer::Begin(engine::Component& screen, std::string_view request,
                          std::function<void()> failure, float seconds) {
  Fail();
  if (!std::exchange(isListening, true)) {
    core::Bus().Subscribe(Bind<&AwaitedAnswer::OnRefused>(this));
    core::Bus().Subscribe(Bind<&AwaitedAnswer::OnStateTold>(this));
    WsClient::Instance().EventNetworkError += Bind<&AwaitedAnswer::OnNetworkError>(this);
  }
  awaited = request;
  onFailure = std::move(failure);
  timeout = engine::StartTask(FailLater(this, &screen, seconds));
}

engine::Task<> AwaitedAnswer::FailLater(engine::Ref<AwaitedAnswer> answer,
                                        engine::Ref<engine::Component> screen, float seconds) {
  do {
    co_await engine::RealSeconds(seconds);
  } while (answer && screen && !screen->IsActiveAndEnabled());
  if (answer && screen) answer->Fail();
}

bool AwaitedAnswer::End() {
  if (!IsUnderWay()) return false;
  awaited.clear();
  onFailure = nullptr;
  findLost = nullptr;
  isLost = false;
  engine::StopTask(timeout);
  return true;
}

void AwaitedAnswer::Fail() {
  const auto failure = onFailure;
  if (End() && failure) failure();
}

void AwaitedAnswer::OnNetworkError(const std::string&) {
  if (!findLost) return Fail();
  isLost = true;
  engine::StopTask(timeout);  // whoever plays decides when the connection comes back
}

void AwaitedAnswer::OnStateTold(const core::EventStateTold&) {
  if (!isLost) return;
  const auto find = findLost;
  const auto failure = onFailure;
  if (End() && !find() && failure) failure();
}

void AwaitedAnswer::OnRefused(const EventPushRefused& refusal) {
  if (refusal.EventName == awaited) Fail();
}

}  // namespace racer::net
