#pragma once

#include <string_view>

namespace racer::net {

// Handles the message as if the server had pushed it; for samples and tests:
//   ReceivePush("game.user.avatar.list.sync", R"({"avatarList": ["local://fox"]})");
// Throws if there is no such event or the message has no such member.
void ReceivePush(std::string_view event, std::string_view json);

}  // namespace racer::net
