#pragma once

#include "server/player.h"

namespace racer::server {

// The player's state as the push of that event tells it. It begins as assets/server/ says and is
// kept once a feature has changed it. Change it as you like, and ask again in the next request.
google::protobuf::Message& GetPushed(Player& player, EventName event);
template <class Request, class Push>
Push& GetPush(Player& player, const SocketEvent<Request, Push>& event) {
  return dynamic_cast<Push&>(GetPushed(player, event));
}
// Changes it and tells the player.
template <class Request, class Push, class Change>
void ChangePush(Player& player, const SocketEvent<Request, Push>& event, const Change& change) {
  Push& data = GetPush(player, event);
  change(data);
  player.Push(event, data);
}
// From now on it stays as it is, also what it tells of time. False when that was so already.
bool BeginPush(Player& player, EventName event);

// Throws when assets/server/ tells of a push that there is not.
void CheckPushes();

// As it begins now, whatever has changed since: for what begins anew each week or season.
const google::protobuf::Message& GetPushedBeginning(EventName event);
template <class Request, class Push>
const Push& GetBeginning(const SocketEvent<Request, Push>& event) {
  return dynamic_cast<const Push&>(GetPushedBeginning(event));
}

// What others see of the player: rows of rankings, friends, visits.
server_api_params::UserInfo GetUserInfo(Player& player);

}  // namespace racer::server
