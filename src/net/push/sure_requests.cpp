#include "net/push/sure_requests.h"

#include "core/events/event_bus.h"

namespace racer::net {

SureRequests::SureRequests() {
  core::Bus().Subscribe(engine::Bind<&SureRequests::OnStateTold>(this));
  core::Bus().Subscribe(engine::Bind<&SureRequests::OnRefused>(this));
  WsClient::Instance().EventNetworkError += engine::Bind<&SureRequests::OnNetworkError>(this);
}

void SureRequests::End() {
  if (!isLost && !waiting.empty()) waiting.pop_front();
}

void SureRequests::OnRefused(const EventPushRefused& refusal) {
  if (!waiting.empty() && waiting.front().event == refusal.EventName) End();
}

void SureRequests::OnStateTold(const core::EventStateTold&) {
  isLost = false;
  std::erase_if(waiting, [](const Waiting& one) { return one.hasArrived(); });
  for (const Waiting& one : waiting) WsClient::Instance().SendEvent(one.request);
}

}  // namespace racer::net
