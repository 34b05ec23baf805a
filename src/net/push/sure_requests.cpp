#include "net/push/sure_requests.h"

#include "core/events/event_bus.h"
#include "core/settings/player_prefs.h"
#include "engine/data/encoding.h"
#include "engine/data/json.h"

namespace racer::net {

SureRequests::SureRequests() {
  core::Bus().Subscribe(engine::Bind<&SureRequests::OnStateTold>(this));
  core::Bus().Subscribe(engine::Bind<&SureRequests::OnRefused>(this));
  WsClient::Instance().EventNetworkError += engine::Bind<&SureRequests::OnNetworkError>(this);
}

std::vector<std::string> SureRequests::Load() const {
  std::vector<std::string> texts, reports;
  const std::string stored = core::CPlayerPrefs::GetString(core::PlayerKey{keptEvent});
  if (!stored.empty()) engine::ReadJsonOrKeep(stored, texts, keptEvent);
  for (const std::string& text : texts) {
    if (auto report = engine::DecodeBase64(text)) reports.push_back(*std::move(report));
  }
  return reports;
}

void SureRequests::Store() const {
  if (keptEvent.empty()) return;
  std::vector<std::string> texts;
  for (const Waiting& one : waiting) {
    texts.push_back(engine::EncodeBase64(one.request.sendmsgreq().data()));
  }
  core::CPlayerPrefs::SetString(core::PlayerKey{keptEvent}, engine::WriteJson(texts));
}

void SureRequests::End() {
  if (isLost || waiting.empty()) return;
  waiting.pop_front();
  Store();
}

void SureRequests::OnRefused(const EventPushRefused& refusal) {
  if (!waiting.empty() && waiting.front().event == refusal.EventName) End();
}

void SureRequests::OnStateTold(const core::EventStateTold&) {
  isLost = false;
  std::erase_if(waiting, [](const Waiting& one) { return one.hasArrived(); });
  Store();
  for (const Waiting& one : waiting) WsClient::Instance().SendEvent(one.request);
}

}  // namespace racer::net
