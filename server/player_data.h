#pragma once

#include <boost/json/value.hpp>
#include <functional>
#include <string>

#include "proto/ws.pb.h"

namespace racer::server {

class Player;

// The player's state as the pushes tell it, by event. It begins as assets/server/ says and is kept
// once a feature has changed it.
boost::json::value ReadPush(Player& player, const std::string& event);
// The same as it begins now, whatever has changed since: for what begins anew each week or season.
boost::json::value ReadBeginning(Player& player, const std::string& event);
// What others see of the player: rows of rankings, friends, visits.
server_api_params::UserInfo GetUserInfo(Player& player);
// Changes the state and tells the player.
void ChangePush(Player& player, const std::string& event,
                const std::function<void(boost::json::value& data)>& change);

}  // namespace racer::server
