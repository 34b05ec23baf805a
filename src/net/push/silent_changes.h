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

// Changes that the server answers only if it refuses them, such as an athlete's clothes. Each is
// kept, even across restarts, until the server has acknowledged it.
//
// After a reconnect the server may send a state that is older than such a change, or a newer one
// from the player's other device. A state that the thing has had here since the last acknowledged
// change is old: the player's last change wins, and is resent if the server may have missed it. Any
// other state is new and replaces it.
//
//   Send(look);
//   changes.Note(lookBefore, look, athleteId);
//   …
//   changes.Outlast([&](const Look& one) { return one == told; },
//                   [&](const Look& wanted) { PutOn(wanted), Send(wanted); }, athleteId);
//
// When the server has sent all its state, TellAgain resends the changes that it did not mention.
template <class State, class Thing = int>
class SilentChanges : public engine::Tracked {
 public:
  struct Change {
    Thing thing{};
    State before{}, after{};
    SentRequests::Ticket sent;  // null if sent before a restart
    int tellings = 1;
    BOOST_DESCRIBE_CLASS(Change, (), (thing, before, after), (), ())
  };

  using Changes = std::vector<Change>;

  // From now on the changes persist across restarts under that name; those of the last run are
  // loaded. `takeBackRefused` gets all changes that a refusal may refer to, the oldest first,
  // because the server does not say which one it refuses.
  void Keep(std::string_view name, std::function<void(const Changes&)> takeBackRefused = {}) {
    keptAs = name;
    takeBack = std::move(takeBackRefused);
    changes.clear();
    const std::string stored = core::CPlayerPrefs::GetString(core::PlayerKey{keptAs});
    if (!stored.empty()) engine::ReadJsonOrLog(stored, changes, keptAs);
  }

  // Call right after sending the change.
  void Note(State before, State after, Thing thing = {}) {
    changes.push_back({std::move(thing), std::move(before), std::move(after), Follow()});
    Store();
  }
  // Call when the server has sent the state of the thing. Returns false if that state holds, and
  // true if the player's last change is newer. `tell` then gets the state that the player wants, to
  // show and send it, if the server may have missed it.
  template <class IsTold, class Tell>
  bool Outlast(const IsTold& isTold, const Tell& tell, const Thing& thing = {}) {
    // A server that still sends the old state after some attempts has rejected the change.
    constexpr int MostTellings = 3;
    // Servers may also send the state after each change, when the player has already made another.
    bool isOlder = false, isOnTheWay = false;
    for (const Change& change : changes) {
      if (change.thing != thing) continue;
      const bool mayBeMissed = SentRequests::MayBeMissed(change.sent);
      isOlder = isOlder || (mayBeMissed && isTold(change.before));
      isOnTheWay = isOnTheWay || isTold(change.after);
    }
    const Change* const last = FindLast(thing);
    if (!last) heard.clear();
    if (isOlder && last->tellings < MostTellings) {
      TellLast(thing, tell);
    } else if (isOnTheWay && !isOlder) {
      ForgetDone(isTold, thing);
    } else {
      std::erase_if(changes, [&](const Change& change) { return change.thing == thing; });
      Store();
      return false;
    }
    return true;
  }
  // Call when the server has sent all its state after a reconnect. `tell` gets the state that the
  // player wants for each thing that was not mentioned and whose change may be lost.
  template <class Tell>
  void TellAgain(const Tell& tell) {
    for (const Thing& thing : GetThings()) {
      const SentRequests::Ticket& sent = FindLast(thing)->sent;
      if (sent && sent->state != SentRequest::Lost) continue;
      TellLast(thing, [&](const State& wanted) { tell(wanted, thing); });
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
  template <class Tell>
  void TellLast(const Thing& thing, const Tell& tell) {
    tell(State(FindLast(thing)->after));
    const SentRequests::Ticket sent = Follow();
    for (Change& change : changes) {
      if (change.thing != thing) continue;
      change.sent = sent;
      ++change.tellings;
    }
  }
  // A change that shows in the state can no longer be refused, nor can those before it.
  template <class IsTold>
  void ForgetDone(const IsTold& isTold, const Thing& thing) {
    const auto isOfThing = [&](const Change& change) { return change.thing == thing; };
    const auto end = std::next(std::ranges::find_if(
        changes, [&](const Change& change) { return isOfThing(change) && isTold(change.after); }));
    changes.erase(std::remove_if(changes.begin(), end, isOfThing), end);
    Store();
  }
  SentRequests::Ticket Follow() {
    return SentRequests::Instance().FollowUntilHeard(engine::Bind<&SilentChanges::OnSent>(this));
  }
  void OnSent(const SentRequest& request) {
    if (request.state == SentRequest::Heard) OnHeard(request);
    if (request.state != SentRequest::Refused) return;
    const Changes refused = std::exchange(changes.empty() ? heard : changes, {});
    heard.clear();
    Store();
    if (takeBack && !refused.empty()) takeBack(refused);
  }
  void OnHeard(const SentRequest& request) {
    const auto isHeard = [&](const Change& change) { return change.sent.get() == &request; };
    const auto newest = std::find_if(changes.rbegin(), changes.rend(), isHeard);
    if (newest == changes.rend()) return;
    heard.assign(1, *newest);
    // Earlier changes that were lost with a connection are resent with the latest state.
    for (auto missed = std::next(newest); missed != changes.rend(); ++missed)
      missed->after = State(FindLast(missed->thing)->after);
    std::erase_if(changes, isHeard);
    Store();
  }
  void Store() const {
    if (!keptAs.empty()) {
      core::CPlayerPrefs::SetString(core::PlayerKey{keptAs}, engine::WriteJson(changes));
    }
  }

  std::string_view keptAs;
  Changes changes;
  Changes heard;  // at most the last one, which may still be refused
  std::function<void(const Changes&)> takeBack;
};

}  // namespace racer::net
