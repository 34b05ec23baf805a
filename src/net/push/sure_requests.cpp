#include "net/push/sure_requests.h"

#include <algorithm>

#include "core/events/event_bus.h"
#include "core/settings/player_prefs.h"
#include "engine/data/encoding.h"
#include "engine/data/json.h"

namespace racer::net {
namespace {

constexpr char Untold = '-';  // behind the text of a request that no state tells

}  // namespace

SureRequests::SureRequests() {
  core::Bus().Subscribe(engine::Bind<&SureRequests::OnStateTold>(this));
  core::Bus().Subscribe(engine::Bind<&SureRequests::OnAnswered>(this));
  core::Bus().Subscribe(engine::Bind<&SureRequests::OnRefused>(this));
  WsClient::Instance().EventHeard += engine::Bind<&SureRequests::OnHeard>(this);
  WsClient::Instance().EventNetworkError += engine::Bind<&SureRequests::OnNetworkError>(this);
}

std::vector<SureRequests::Kept> SureRequests::Load() const {
  std::vector<std::string> texts;
  std::vector<Kept> kept;
  const std::string stored = core::CPlayerPrefs::GetString(core::PlayerKey{keptEvent});
  if (!stored.empty()) engine::ReadJsonOrKeep(stored, texts, keptEvent);
  for (std::string& text : texts) {
    const bool isTold = !text.ends_with(Untold);
    if (!isTold) text.pop_back();
    if (auto bytes = engine::DecodeBase64(text)) kept.push_back({*std::move(bytes), isTold});
  }
  return kept;
}

void SureRequests::Store() const {
  if (keptEvent.empty()) return;
  std::vector<std::string> texts;
  for (const Waiting& one : waiting) {
    if (one.isHeard) continue;
    texts.push_back(engine::EncodeBase64(one.request.sendmsgreq().data()));
    if (!one.outcome.hasArrived) texts.back() += Untold;
  }
  core::CPlayerPrefs::SetString(core::PlayerKey{keptEvent}, engine::WriteJson(texts));
}

bool SureRequests::Tell(Waiting& one) {
  if (!WsClient::Instance().SendEvent(one.request)) return false;
  one.question = WsClient::Instance().AskWhetherHeard();
  if (const auto onSent = one.outcome.onSent) onSent();
  return true;
}

void SureRequests::End() {
  waiting.pop_front();
  Store();
}

// What the server tells after a lost connection answers none.
void SureRequests::OnAnswered(const EventPushAnswered& answer) {
  if (!isLost && !waiting.empty() && waiting.front().event == answer.EventName) End();
}

void SureRequests::OnHeard(int first, int last) {
  const auto isHeardNow = [&](const Waiting& one) {
    return !one.isHeard && first <= one.question && one.question <= last;
  };
  if (std::ranges::none_of(waiting, isHeardNow)) return;
  for (Waiting& one : waiting) one.isHeard |= isHeardNow(one);
  while (waiting.size() > 1 && waiting[1].isHeard) waiting.pop_front();
  Store();
}

void SureRequests::OnRefused(const EventPushRefused& refusal) {
  if (isLost) return;
  // One that was heard long ago has been refused by then, or never will be.
  if (waiting.size() > 1 && waiting.front().isHeard) waiting.pop_front();
  if (waiting.empty() || waiting.front().event != refusal.EventName) return;
  const Outcome outcome = std::move(waiting.front().outcome);
  End();
  if (outcome.takeBack) outcome.takeBack();
}

void SureRequests::OnStateTold(const core::EventStateTold&) {
  isLost = false;
  std::erase_if(waiting, [](const Waiting& one) {
    return one.isHeard || (one.outcome.hasArrived && one.outcome.hasArrived());
  });
  Store();
  for (Waiting& one : waiting) Tell(one);
}

}  // namespace racer::net
