#pragma once

#include "server/player.h"

namespace racer::server {

// Returns the player's state in the form of this event's push. It starts as defined in
// assets/server/, and is stored once a feature has changed it. Change it freely, but do not keep
// the reference after the current request.
google::protobuf::Message& GetPushed(Player& player, EventName event);
template <class Request, class Push>
Push& GetPush(Player& player, const SocketEvent<Request, Push>& event) {
  return dynamic_cast<Push&>(GetPushed(player, event));
}
// Changes the state and pushes it.
template <class Request, class Push, class Change>
void ChangePush(Player& player, const SocketEvent<Request, Push>& event, const Change& change) {
  Push& data = GetPush(player, event);
  change(data);
  player.Push(event, data);
}
// Stores the state as it is, including times that would otherwise follow the clock. Returns false
// if it was stored already.
bool StoreInitialState(Player& player, EventName event);

// Throws if assets/server/ defines an invalid push.
void CheckPushes();

// Returns the initial state as a new player would get it now. For features that restart each week
// or season.
const google::protobuf::Message& GetInitialMessage(EventName event);
template <class Request, class Push>
const Push& GetInitialPush(const SocketEvent<Request, Push>& event) {
  return dynamic_cast<const Push&>(GetInitialMessage(event));
}

// Returns what others see of the player in rankings, friend lists and visits.
server_api_params::UserInfo GetUserInfo(Player& player);

}  // namespace racer::server
