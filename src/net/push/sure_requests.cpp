#include "net/push/sure_requests.h"

#include <algorithm>

#include "core/events/event_bus.h"
#include "core/settings/player_prefs.h"
#include "engine/data/encoding.h"
#include "engine/data/json.h"
#include "engine/loop/time.h"
#include "net/push/refusals.h"

namespace racer::net {
namespace {

constexpr char Untold = '-';  // behind the text of a request that no state tells

}  // namespace

SureRequests::SureRequests() {
  core::Bus().Subscribe(engine::Bind<&SureRequests::OnStateTold>(this));
  core::Bus().Subscribe(engine::Bind<&SureRequests::OnAnswered>(this));
  core::Bus().Subscribe(engine::Bind<&SureRequests::OnRefused>(this));
  WsClient::Instance().EventHeard += engine::Bind<&SureRequests::OnHeard>(this);
  WsClient::Instance().EventLineLost += engine::Bind<&SureRequests::OnLineLost>(this);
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
    if (one.heardAt) continue;
    texts.push_back(engine::EncodeBase64(one.request.sendmsgreq().data()));
    if (!one.outcome.hasArrived) texts.back() += Untold;
  }
  core::CPlayerPrefs::SetString(core::PlayerKey{keptEvent}, engine::WriteJson(texts));
}

bool SureRequests::Tell(Waiting& one) {
  if (!WsClient::Instance().SendEvent(one.request)) return false;
  one.isSent = true;
  one.question = WsClient::Instance().AskWhetherHeard();
  if (const auto onSent = std::exchange(one.outcome.onSent, nullptr)) onSent();
  return true;
}

bool SureRequests::TellNewest() {
  const auto isMissed = [](const Waiting& one) { return !one.isSent && !one.heardAt; };
  Waiting& newest = waiting.back();
  if (std::none_of(waiting.begin(), std::prev(waiting.end()), isMissed)) return Tell(newest);
  if (!WsClient::Instance().IsConnected()) return false;
  if (const auto onSent = std::exchange(newest.outcome.onSent, nullptr)) onSent();
  return true;
}

// Whether an answer of that name is meant for the first one. What a new line tells before that has
// gone out again answers none.
bool SureRequests::IsFirst(std::string_view event) const {
  return !waiting.empty() && waiting.front().isSent && waiting.front().event == event;
}

void SureRequests::End() {
  waiting.pop_front();
  Store();
}

void SureRequests::OnLineLost() {
  for (Waiting& one : waiting) one.isSent = false;
}

void SureRequests::OnAnswered(const EventPushAnswered& answer) {
  if (IsFirst(answer.EventName)) End();
}

void SureRequests::OnHeard(int first, int last) {
  const auto isHeardNow = [&](const Waiting& one) {
    return !one.heardAt && first <= one.question && one.question <= last;
  };
  if (std::ranges::none_of(waiting, isHeardNow)) return;
  for (Waiting& one : waiting) {
    if (isHeardNow(one)) one.heardAt = engine::Time::SinceStart();
  }
  while (waiting.size() > 1 && waiting[1].heardAt) waiting.pop_front();
  Store();
}

void SureRequests::OnRefused(const EventPushRefused& refusal) {
  // One that was heard before others went out has been refused by then, or never will be.
  if (waiting.size() > 1 && waiting.front().heardAt) waiting.pop_front();
  if (!IsFirst(refusal.EventName) || IsTooLateToRefuse(waiting.front().heardAt)) return;
  const Outcome outcome = std::move(waiting.front().outcome);
  End();
  if (outcome.takeBack) outcome.takeBack();
}

void SureRequests::OnStateTold(const core::EventStateTold&) {
  std::erase_if(waiting, [](const Waiting& one) {
    return !one.isSent && (one.heardAt || (one.outcome.hasArrived && one.outcome.hasArrived()));
  });
  Store();
  for (Waiting& one : waiting) {
    if (!one.isSent) Tell(one);
  }
}

}  // namespace racer::net
