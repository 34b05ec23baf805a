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

// Changes that the server answers only when it refuses them, such as clothes. Each is kept, also
// beyond the end of the game, until the server has surely heard it: the connection may break first.
//
// What a new connection tells may be older than such a change, or newer, from the player's other
// device. One rule decides: when the thing was like that here since the server has surely heard of
// it, that is old, and the player's last change stands. The server is told it again when it may
// have missed it. Anything else is news, and holds.
//
//   Send(look);
//   changes.Note(lookBefore, look, athleteId);
//   …
//   changes.Outlast([&](const Look& one) { return one == told; },
//                   [&](const Look& wanted) { PutOn(wanted), Send(wanted); }, athleteId);
//
// Once the state is told, TellAgain is for what that has said nothing of.
template <class State, class Thing = int>
class SilentChanges : public engine::Tracked {
 public:
  struct Change {
    Thing thing{};
    State before{}, after{};
    SentRequests::Ticket sent;  // none: by an earlier start
    int tellings = 1;
    BOOST_DESCRIBE_CLASS(Change, (), (thing, before, after), (), ())
  };

  using Changes = std::vector<Change>;

  // Under that name they outlive the game from now on. Those that an earlier start has left are
  // back. takeBack gets those that the server may have refused, the oldest first: nobody knows
  // which of them it was.
  void Keep(std::string_view name, std::function<void(const Changes&)> takeBackRefused = {}) {
    keptAs = name;
    takeBack = std::move(takeBackRefused);
    changes.clear();
    const std::string stored = core::CPlayerPrefs::GetString(core::PlayerKey{keptAs});
    if (!stored.empty()) engine::ReadJsonOrKeep(stored, changes, keptAs);
  }

  // Once it has been sent.
  void Note(State before, State after, Thing thing = {}) {
    changes.push_back({std::move(thing), std::move(before), std::move(after), Follow()});
    Store();
  }
  // The server has told how the thing is. Gives false when that holds, and true when the player's
  // last change is newer. If the server may not have heard that one, `tell` gets how he wants the
  // thing, to show and send it.
  template <class IsTold, class Tell>
  bool Outlast(const IsTold& isTold, const Tell& tell, const Thing& thing = {}) {
    // A server that tells the same again and again wants it so.
    constexpr int MostTellings = 3;
    // Servers may also tell the thing after each change, when the player is further on.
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
  // For what the state of a new connection has said nothing of: `tell` gets how the player wants
  // each thing.
  template <class Tell>
  void TellAgain(const Tell& tell) {
    for (const Thing& thing : GetThings()) {
      const SentRequests::Ticket& sent = FindLast(thing)->sent;
      if (sent && sent->state != SentRequest::Lost) continue;
      TellLast(thing, [&](const State& wanted) { tell(wanted, thing); });
    }
  }
  const Changes& Get() const { return changes; }
  // Null when the server has surely heard all of them.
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
  // What shows in the state can't be refused any more, nor what came before it.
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
    // What a lost line has swallowed before is told as the player has left it since.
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
  Changes heard;  // the last one at most: its refusal may be late
  std::function<void(const Changes&)> takeBack;
};

}  // namespace racer::net
