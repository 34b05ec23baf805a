#pragma once

#include <string_view>

namespace racer::net {

// Handles a message as if the server had pushed it. For samples and tests:
//   ReceivePush("game.user.avatar.list.sync", R"({"avatarList": ["local://fox"]})");
// Throws if the event does not exist, or if its message lacks a member of the JSON.
void ReceivePush(std::string_view event, std::string_view json);

}  // namespace racer::net
