#pragma once

#include <functional>
#include <string>

#include "server/player.h"

namespace racer::server {

// Tells who plays now what has happened among people: the type, one of social::Constant, says which
// message the detail is.
void Notify(Player& player, const SocketEvent<No, pb::TipsComm>& event, std::int32_t type,
            const google::protobuf::Message& detail);

// What may come about again and again, such as invitations: that news of the player is told three
// times at once, and then once a minute. Of what comes meanwhile the last waits, so look then
// whether there still is something to tell.
void TellNowAndThen(Player& player, const std::string& news, std::function<void()> tell);

// Where too many ask for something, whoever weighs least makes room: the one with the fewest
// trophies. A program can ask under any number of names, but it has to race for trophies.
std::int64_t GetWeight(World& world, const std::string& userId);

}  // namespace racer::server
