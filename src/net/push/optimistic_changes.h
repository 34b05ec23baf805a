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

// Changes that the server answers only if it refuses them, such as an athlete's clothes. Each
// change is kept until the server has acknowledged it; after a call of Keep, even across restarts.
// `Thing` identifies what is changed, such as an athlete.
//
// After a reconnect the server may send a state that is older than the player's last change, or a
// newer state from the player's other device. Reconcile tells them apart. If the thing has had the
// received state on this device since the last acknowledged change, the state is old: the player's
// last change stays, and is resent if the server may have missed it. Any other state is new and
// replaces the player's change.
//
//   Send(look);
//   changes.Note(lookBefore, look, athleteId);
//   …
//   changes.Reconcile([&](const Look& one) { return one == received; },
//                   [&](const Look& wanted) { PutOn(wanted), Send(wanted); }, athleteId);
//
// When the server has sent all its state, call ResendMissing for the things that the state did not
// mention.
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

  // Loads the changes that the last run stored under that name. From now on, all changes persist
  // across restarts. If the server refuses a change, `rollBackRefused` is called with all changes
  // that may be meant, the oldest first, because the server does not say which change it refuses.
  void Keep(std::string_view name, std::function<void(const Changes&)> rollBackRefused = {}) {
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
  // Call when the server has sent the state of the thing. Returns false if the caller should apply
  // that state, and true if the player's last change stays. If the server may have missed that
  // change, calls `resend` with the state that the player wants, to show and send it.
  template <class Matches, class Resend>
  bool Reconcile(const Matches& matches, const Resend& resend, const Thing& thing = {}) {
    // If the server still sends the old state after this many attempts, it has refused the change.
    constexpr int MaxAttempts = 3;
    // isOlder: the server may have missed a change. isOnTheWay: the server has received a change,
    // but the player may have made another change since.
    bool isOlder = false, isOnTheWay = false;
    for (const Change& change : changes) {
      if (change.thing != thing) continue;
      const bool mayBeLost = SentRequests::IsStateOlderThan(change.sent);
      isOlder = isOlder || (mayBeLost && matches(change.before));
      isOnTheWay = isOnTheWay || matches(change.after);
    }
    const Change* const last = FindLast(thing);
    if (!last) acknowledged.clear();
    if (isOlder && last->attempts < MaxAttempts) {
      ResendLast(thing, resend);
    } else if (isOnTheWay && !isOlder) {
      RemoveConfirmed(matches, thing);
    } else {
      std::erase_if(changes, [&](const Change& change) { return change.thing == thing; });
      Store();
      return false;
    }
    return true;
  }
  // Call when the server has sent all its state after a reconnect. For each thing that the state
  // did not mention and whose change may be lost, calls `resend` with the state that the player
  // wants.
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
  // Drops the thing's changes up to the one that the state shows, because the server can no longer
  // refuse them.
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
    // Earlier changes may have been lost with a connection. Sets them to the latest state, so that
    // resending them does not restore an older state.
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
  Changes acknowledged;  // at most the last acknowledged change, which may still be refused
  std::function<void(const Changes&)> rollBack;
};

}  // namespace racer::net
