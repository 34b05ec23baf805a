#pragma once

#include <algorithm>
#include <set>
#include <string>
#include <vector>

#include "core/settings/player_prefs.h"
#include "engine/data/json.h"
#include "engine/loop/time.h"
#include "net/push/refusals.h"
#include "net/ws/ws_client.h"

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
    int question = 0;  // whose answer shows that it was heard; 0: of an earlier start
    int tellings = 1;
    bool isSent = false;  // on the line that stands
    BOOST_DESCRIBE_CLASS(Change, (), (thing, before, after), (), ())
  };

  SilentChanges() {
    WsClient::Instance().EventHeard += engine::Bind<&SilentChanges::OnHeard>(this);
    WsClient::Instance().EventLineLost += engine::Bind<&SilentChanges::OnLineLost>(this);
  }

  // Under that name they outlive the game from now on. Those that an earlier start has left are
  // back.
  void Keep(std::string_view name) {
    keptAs = name;
    changes.clear();
    const std::string stored = core::CPlayerPrefs::GetString(core::PlayerKey{keptAs});
    if (!stored.empty()) engine::ReadJsonOrKeep(stored, changes, keptAs);
  }

  // Once it has been sent.
  void Note(State before, State after, Thing thing = {}) {
    changes.push_back({std::move(thing), std::move(before), std::move(after),
                       WsClient::Instance().AskWhetherHeard()});
    changes.back().isSent = WsClient::Instance().IsConnected();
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
      const bool mayBeMissed = WsClient::Instance().IsStateOlderThan(change.question);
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
      if (FindLast(thing)->isSent) continue;
      TellLast(thing, [&](const State& wanted) { tell(wanted, thing); });
    }
  }
  // Those that the server may have refused, the oldest first. Forgets them.
  std::vector<Change> Take() {
    std::vector<Change> taken = std::exchange(changes, {});
    if (taken.empty() && !IsTooLateToRefuse(heardAt)) taken = heard;
    heard.clear();
    Store();
    return taken;
  }
  const std::vector<Change>& Get() const { return changes; }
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
    const int question = WsClient::Instance().AskWhetherHeard();
    for (Change& change : changes) {
      if (change.thing != thing) continue;
      change.question = question;
      ++change.tellings;
      change.isSent = WsClient::Instance().IsConnected();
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
  void OnHeard(int first, int last) {
    const auto isHeard = [&](const Change& change) {
      return change.question >= first && change.question <= last;
    };
    const auto newest = std::find_if(changes.rbegin(), changes.rend(), isHeard);
    if (newest == changes.rend()) return;
    heard.assign(1, *newest);
    heardAt = engine::Time::SinceStart();
    // What a lost line has swallowed before is told as the player has left it since.
    for (auto missed = std::next(newest); missed != changes.rend(); ++missed)
      missed->after = State(FindLast(missed->thing)->after);
    std::erase_if(changes, isHeard);
    Store();
  }
  void OnLineLost() {
    heard.clear();
    for (Change& change : changes) change.isSent = false;
  }
  void Store() const {
    if (!keptAs.empty()) {
      core::CPlayerPrefs::SetString(core::PlayerKey{keptAs}, engine::WriteJson(changes));
    }
  }

  std::string_view keptAs;
  std::vector<Change> changes;
  std::vector<Change> heard;  // the last one at most: its refusal may be late
  double heardAt = 0;
};

}  // namespace racer::net
