#pragma once

#include <algorithm>
#include <functional>
#include <set>
#include <string>
#include <vector>

#include "core/settings/player_prefs.h"
#include "engine/data/json.h"
#include "net/push/sent_requests.h"

namespace racer::net {

// Keeps changes that the game shows at once, such as new clothes of an athlete, until the server
// has acknowledged them. Resends them after a reconnect. `Thing` identifies what is changed, such
// as the athlete.
//
//   Send(look);
//   changes.Note(lookBefore, look, athleteId);
//
// On each new connection, the server sends the state of every thing. If this differs from what the
// player sees, either the server has missed the last changes, or the player has changed the thing
// on another device. Reconcile decides which. If this device has shown the received state since the
// last acknowledged change, the server only lags behind, and the player's last change stays.
// Otherwise, the received state replaces it.
//
//   changes.Reconcile([&](const Look& one) { return one == received; },
//                   [&](const Look& wanted) { PutOn(wanted), Send(wanted); }, athleteId);
//
// The server may leave out things whose state the game already knows. When it has sent everything,
// call ResendMissing for them.
template <class State, class Thing = int>
class OptimisticChanges : public engine::Tracked {
 public:
  struct Change {
    Thing thing{};
    State before{}, after{};
    SentRequests::Ticket sent;  // null if sent before a restart
    int attempts = 1;
    BOOST_DESCRIBE_CLASS(Change, (), (thing, before, after), (), ())
  };

  using Changes = std::vector<Change>;

  // Stores the changes on the device under this name, so that they survive a restart. Loads those
  // of the last run. `rollBackRefused` is called if the server refuses a change. A refusal does not
  // say which change it means, so the function receives all changes that it may mean, the oldest
  // first.
  void Persist(std::string_view name, std::function<void(const Changes&)> rollBackRefused = {}) {
    prefKey = name;
    rollBack = std::move(rollBackRefused);
    changes.clear();
    const std::string stored = core::CPlayerPrefs::GetString(core::PlayerKey{prefKey});
    if (!stored.empty()) engine::ReadJsonOrLog(stored, changes, prefKey);
  }

  // Call right after sending the change.
  void Note(State before, State after, Thing thing = {}) {
    changes.push_back({std::move(thing), std::move(before), std::move(after), Follow()});
    Store();
  }
  // Call when the server has sent the state of the thing. `matches` compares a state with the
  // received one. Returns true if the player's last change stays. If it returns false, apply the
  // received state.
  //
  // If the server may have missed the last change, `resend` is called with the state that the
  // player wants. It must show and send this state.
  template <class Matches, class Resend>
  bool Reconcile(const Matches& matches, const Resend& resend, const Thing& thing = {}) {
    // If the server still sends the old state after this many attempts, it has refused the change.
    constexpr int MaxAttempts = 3;
    bool hasMissedChange = false, hasReceivedChange = false;
    for (const Change& change : changes) {
      if (change.thing != thing) continue;
      const bool mayBeLost = SentRequests::IsStateOlderThan(change.sent);
      hasMissedChange = hasMissedChange || (mayBeLost && matches(change.before));
      hasReceivedChange = hasReceivedChange || matches(change.after);
    }
    const Change* const last = FindLast(thing);
    if (!last) acknowledged.clear();
    if (hasMissedChange && last->attempts < MaxAttempts) {
      ResendLast(thing, resend);
    } else if (hasReceivedChange && !hasMissedChange) {
      RemoveConfirmed(matches, thing);
    } else {
      std::erase_if(changes, [&](const Change& change) { return change.thing == thing; });
      Store();
      return false;
    }
    return true;
  }
  // Call after a reconnect, when the server has sent everything. If a thing was left out and its
  // last change may have been lost, calls `resend` with the state that the player wants.
  template <class Resend>
  void ResendMissing(const Resend& resend) {
    for (const Thing& thing : GetThings()) {
      const SentRequests::Ticket& sent = FindLast(thing)->sent;
      if (sent && sent->state != SentRequest::Lost) continue;
      ResendLast(thing, [&](const State& wanted) { resend(wanted, thing); });
    }
  }
  const Changes& Get() const { return changes; }
  // Null if the server has acknowledged all changes of the thing.
  const Change* FindLast(const Thing& thing) const {
    const auto last = std::find_if(changes.rbegin(), changes.rend(),
                                   [&](const Change& change) { return change.thing == thing; });
    return last == changes.rend() ? nullptr : &*last;
  }
  std::set<Thing> GetThings() const {
    std::set<Thing> things;
    for (const Change& change : changes) things.insert(change.thing);
    return things;
  }

 private:
  template <class Resend>
  void ResendLast(const Thing& thing, const Resend& resend) {
    resend(State(FindLast(thing)->after));
    const SentRequests::Ticket sent = Follow();
    for (Change& change : changes) {
      if (change.thing != thing) continue;
      change.sent = sent;
      ++change.attempts;
    }
  }
  // Drops the thing's changes that the server has accepted: all up to the one that led to the
  // received state.
  template <class Matches>
  void RemoveConfirmed(const Matches& matches, const Thing& thing) {
    const auto isOfThing = [&](const Change& change) { return change.thing == thing; };
    const auto end = std::next(std::ranges::find_if(
        changes, [&](const Change& change) { return isOfThing(change) && matches(change.after); }));
    changes.erase(std::remove_if(changes.begin(), end, isOfThing), end);
    Store();
  }
  SentRequests::Ticket Follow() {
    return SentRequests::Instance().FollowUntilAcknowledged(
        engine::Bind<&OptimisticChanges::OnSent>(this));
  }
  void OnSent(const SentRequest& request) {
    if (request.state == SentRequest::Acknowledged) OnAcknowledged(request);
    if (request.state != SentRequest::Refused) return;
    const Changes refused = std::exchange(changes.empty() ? acknowledged : changes, {});
    acknowledged.clear();
    Store();
    if (rollBack && !refused.empty()) rollBack(refused);
  }
  void OnAcknowledged(const SentRequest& request) {
    const auto isAcknowledged = [&](const Change& change) { return change.sent.get() == &request; };
    const auto newest = std::find_if(changes.rbegin(), changes.rend(), isAcknowledged);
    if (newest == changes.rend()) return;
    acknowledged.assign(1, *newest);
    // Earlier changes that were lost with a connection are resent later. They must not undo this
    // change, so they now contain the latest state.
    for (auto missed = std::next(newest); missed != changes.rend(); ++missed)
      missed->after = State(FindLast(missed->thing)->after);
    std::erase_if(changes, isAcknowledged);
    Store();
  }
  void Store() const {
    if (!prefKey.empty()) {
      core::CPlayerPrefs::SetString(core::PlayerKey{prefKey}, engine::WriteJson(changes));
    }
  }

  std::string_view prefKey;
  Changes changes;
  Changes acknowledged;  // empty, or the last acknowledged change, which may still be refused
  std::function<void(const Changes&)> rollBack;
};

}  // namespace racer::net
