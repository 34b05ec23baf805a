/*
 * Sends requests and keeps each one until the server has heard it, storing the unheard ones in the
 * player's preferences. Send puts a request at the end of `waiting`, and TellNewest sends it or
 * holds it back behind earlier missed ones. OnSent follows what becomes of the ticket, and
 * OnStateTold resends what was missed. Changes to `waiting` are followed by Store, so that the
 * stored list matches it.
 */
#include "net/push/sure_requests.h"

#include <algorithm>

#include "core/events/event_bus.h"
#include "core/settings/player_prefs.h"
#include "engine/data/encoding.h"
#include "engine/data/json.h"

namespace racer::net {
namespace {

constexpr char Untold = '-';  // marks stored requests that no state shows

}  // namespace

SureRequests::SureRequests() {
  core::Bus().Subscribe(engine::Bind<&SureRequests::OnStateTold>(this));
}

std::vector<SureRequests::Kept> SureRequests::Load() const {
  std::vector<std::string> texts;
  std::vector<Kept> kept;
  const std::string stored = core::CPlayerPrefs::GetString(core::PlayerKey{keptEvent});
  if (!stored.empty()) engine::ReadJsonOrLog(stored, texts, keptEvent);
  for (std::string& text : texts) {
    // The mark is not part of the Base64 text, so it has to go before decoding. Keep uses isTold
    // to drop hasArrived, so the next Store writes the mark again. Text that does not decode is
    // left out.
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
    // A heard request stays in `waiting` only for a possible refusal; storing it would send it
    // again after a restart.
    if (one.IsHeard()) continue;
    texts.push_back(engine::EncodeBase64(one.request.sendmsgreq().data()));
    if (!one.outcome.hasArrived) texts.back() += Untold;
  }
  core::CPlayerPrefs::SetString(core::PlayerKey{keptEvent}, engine::WriteJson(texts));
}

// Requests that were lost with a connection are resent first; the newest one waits for them.
bool SureRequests::TellNewest() {
  // Needs a non-empty `waiting`; Send has just added to it.
  Waiting& newest = waiting.back();
  const bool mustWait = std::any_of(waiting.begin(), std::prev(waiting.end()),
                                    [](const Waiting& one) { return one.IsMissed(); });
  if (!mustWait) return Tell(newest);
  if (!WsClient::Instance().IsConnected()) return false;
  // A request held back while connected reports onSent now. The exchange empties it, so Tell does
  // not call it a second time.
  if (const auto onSent = std::exchange(newest.outcome.onSent, nullptr)) onSent();
  return true;
}

bool SureRequests::Tell(Waiting& one) {
  if (!WsClient::Instance().SendEvent(one.request)) return false;
  one.sent = SentRequests::Instance().FollowUntilHeard(engine::Bind<&SureRequests::OnSent>(this));
  if (const auto onSent = std::exchange(one.outcome.onSent, nullptr)) onSent();
  return true;
}

void SureRequests::OnSent(const SentRequest& request) {
  const auto one =
      std::ranges::find(waiting, &request, [](const Waiting& other) { return other.sent.get(); });
  // A lost request stays in `waiting`: its ticket makes IsMissed true, and OnStateTold picks it
  // up.
  if (one == waiting.end() || request.state == SentRequest::Lost) return;
  Outcome outcome;
  if (request.state == SentRequest::Heard) {
    // Only the request heard last is kept, because it may still be refused.
    std::erase_if(waiting,
                  [&](const Waiting& other) { return other.IsHeard() && &other != &*one; });
  } else {
    outcome = std::move(one->outcome);
    waiting.erase(one);
  }
  Store();
  // Runs last, on an outcome moved out of the erased entry, so takeBack may itself call Send and
  // change `waiting`.
  if (request.state == SentRequest::Refused && outcome.takeBack) outcome.takeBack();
}

void SureRequests::OnStateTold(const core::EventStateTold&) {
  // Drops missed requests that the new state already shows, so they are not sent twice. Those
  // without hasArrived stay and are resent below, the oldest first.
  std::erase_if(waiting, [](const Waiting& one) {
    return one.IsMissed() && one.outcome.hasArrived && one.outcome.hasArrived();
  });
  Store();
  for (Waiting& one : waiting) {
    if (one.IsMissed()) Tell(one);
  }
}

}  // namespace racer::net
