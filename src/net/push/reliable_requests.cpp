/*
 * Keeps requests in `waiting`, oldest first, and decides what to do with each by the state of its
 * ticket. Send appends and stores a request, then SendNewest sends it or leaves it queued. OnSent
 * keeps or drops it when its state changes. After a reconnect, OnStateReceived discards lost
 * requests that turn out to have arrived, then resends the other lost ones.
 */
#include "net/push/reliable_requests.h"

#include <algorithm>

#include "core/events/event_bus.h"
#include "core/settings/player_prefs.h"
#include "engine/data/encoding.h"
#include "engine/data/json.h"

namespace racer::net {
namespace {

// Suffix of a stored request whose outcome cannot be read from the player's state.
constexpr char OutcomeInvisible = '-';

}  // namespace

ReliableRequests::ReliableRequests() {
  core::Bus().Subscribe(engine::Bind<&ReliableRequests::OnStateReceived>(this));
}

std::vector<ReliableRequests::Stored> ReliableRequests::Load() const {
  std::vector<std::string> texts;
  std::vector<Stored> kept;
  const std::string stored = core::CPlayerPrefs::GetString(core::PlayerKey{storedEvent});
  if (!stored.empty()) engine::ReadJsonOrLog(stored, texts, storedEvent);
  for (std::string& text : texts) {
    // The suffix must come off before decoding: "QUI=-" gives the bytes "AB" and isOutcomeVisible
    // = false.
    const bool isOutcomeVisible = !text.ends_with(OutcomeInvisible);
    if (!isOutcomeVisible) text.pop_back();
    if (auto bytes = engine::DecodeBase64(text))
      kept.push_back({*std::move(bytes), isOutcomeVisible});
  }
  return kept;
}

void ReliableRequests::Store() const {
  // Until Persist has named an event, the queue lives in memory only.
  if (storedEvent.empty()) return;
  std::vector<std::string> texts;
  for (const Waiting& one : waiting) {
    if (one.IsAcknowledged()) continue;
    texts.push_back(engine::EncodeBase64(one.request.sendmsgreq().data()));
    if (!one.outcome.hasArrived) texts.back() += OutcomeInvisible;
  }
  core::CPlayerPrefs::SetString(core::PlayerKey{storedEvent}, engine::WriteJson(texts));
}

// Sends the newest request. If earlier requests were lost with a connection, it waits until they
// have been resent.
bool ReliableRequests::SendNewest() {
  Waiting& newest = waiting.back();
  const bool mustWait = std::any_of(waiting.begin(), std::prev(waiting.end()),
                                    [](const Waiting& one) { return one.IsLost(); });
  if (!mustWait) return SendWaiting(newest);
  if (!WsClient::Instance().IsConnected()) return false;
  // The request now counts as queued, and OnStateReceived sends it later. The exchange keeps
  // SendWaiting from calling onSent a second time then.
  if (const auto onSent = std::exchange(newest.outcome.onSent, nullptr)) onSent();
  return true;
}

bool ReliableRequests::SendWaiting(Waiting& one) {
  if (!WsClient::Instance().SendEvent(one.request)) return false;
  // This must come directly after SendEvent, because it follows whichever request was sent last.
  one.sent = SentRequests::Instance().FollowUntilAcknowledged(
      engine::Bind<&ReliableRequests::OnSent>(this));
  if (const auto onSent = std::exchange(one.outcome.onSent, nullptr)) onSent();
  return true;
}

void ReliableRequests::OnSent(const SentRequest& request) {
  const auto one =
      std::ranges::find(waiting, &request, [](const Waiting& other) { return other.sent.get(); });
  // A lost request stays in the queue, where IsLost lets OnStateReceived find and resend it.
  if (one == waiting.end() || request.state == SentRequest::Lost) return;
  Outcome outcome;
  if (request.state == SentRequest::Acknowledged) {
    std::erase_if(waiting,
                  [&](const Waiting& other) { return other.IsAcknowledged() && &other != &*one; });
  } else {
    // The outcome is moved out first, because erasing the entry would destroy rollBack. That runs
    // last, so if it sends another request, the queue is already updated and stored.
    outcome = std::move(one->outcome);
    waiting.erase(one);
  }
  Store();
  if (request.state == SentRequest::Refused && outcome.rollBack) outcome.rollBack();
}

void ReliableRequests::OnStateReceived(const core::EventStateReceived&) {
  std::erase_if(waiting, [](const Waiting& one) {
    return one.IsLost() && one.outcome.hasArrived && one.outcome.hasArrived();
  });
  Store();
  for (Waiting& one : waiting) {
    if (one.IsLost()) SendWaiting(one);
  }
}

}  // namespace racer::net
