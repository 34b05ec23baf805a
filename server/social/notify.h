#pragma once

#include "server/player.h"

namespace racer::server {

// Tells who plays now what has happened among people: the type, one of social::Constant, says which
// message the detail is.
void Notify(Player& player, const SocketEvent<No, pb::TipsComm>& event, std::int32_t type,
            const google::protobuf::Message& detail);

// For news that others can bring about again and again: whether the player hears them once more. He
// does three times at once, and then once a minute.
bool MayHearAgain(Player& player, const std::string& news);

}  // namespace racer::server
