#pragma once

#include <vector>

#include "engine/loop/time.h"
#include "net/ws/ws_client.h"

namespace racer::net {

// Changes that the server answers only when it refuses them, such as clothes. How things were
// before each of them is kept until the server has surely heard it. What it tells after a lost
// connection is one of these states when it has missed the changes since; any other state is newer,
// from the player's other device.
//
//   Send(look);
//   changes.Note(lookBefore);
//   …
//   if (std::ranges::count(changes.TakeLost(), toldLook) > 0) Send(look);
template <class State>
class SilentChanges : public engine::Tracked {
 public:
  SilentChanges() {
    WsClient::Instance().EventNetworkError += engine::Bind<&SilentChanges::OnNetworkError>(this);
  }

  // Once the change has been sent.
  void Note(State before) {
    changes.push_back({std::move(before), engine::Time::SinceStart()});
    ForgetHeard();
  }
  // The states before those that the server may still refuse, the oldest first. Forgets them.
  std::vector<State> Take() {
    ForgetHeard();
    isLost = false;
    std::vector<State> states;
    for (Change& change : std::exchange(changes, {})) states.push_back(std::move(change.before));
    return states;
  }
  // The same, once after a lost connection, which may have swallowed the changes; else none.
  std::vector<State> TakeLost() { return isLost ? Take() : std::vector<State>(); }

 private:
  struct Change {
    State before;
    double time;
  };
  void OnNetworkError(const std::string&) {
    ForgetHeard();
    isLost = true;
  }
  // What the next connection brings says nothing about the lost one.
  void ForgetHeard() {
    if (isLost) return;
    std::erase_if(changes,
                  [](const Change& change) { return WsClient::Instance().HasHeard(change.time); });
  }

  std::vector<Change> changes;
  bool isLost = false;
};

}  // namespace racer::net
