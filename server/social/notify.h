#pragma once

#include <functional>
#include <string>

#include "server/player.h"

namespace racer::server {

// Sends a social notification if the player is connected. `type` is one of social::Constant and
// says which message `detail` is.
void Notify(Player& player, const SocketEvent<No, pb::TipsComm>& event, std::int32_t type,
            const google::protobuf::Message& detail);

// Rate-limits notifications that may be repeated often, such as invitations. For each `topic` of
// the player, `push` runs up to three times immediately, then once a minute. Of the calls in
// between, only the latest `push` is kept and runs later, so it must check whether it is still
// needed.
void NotifyRateLimited(Player& player, const std::string& topic, std::function<void()> push);

// Returns the player's trophies. If there are too many requests, the request from the player with
// the fewest trophies is dropped. A program can have any number of accounts, but must win trophies
// in races.
std::int64_t GetRequestPriority(World& world, const std::string& userId);

}  // namespace racer::server
