#pragma once

#include <cstdint>
#include <string>

#include "core/dialog/open.h"

namespace racer::social {

class ChatDialog;  // a conversation with a player or a group

// Set either Receiver, for a player, or GroupId. SessionType is a value such as
// ChatConst::SingleChatType.
struct ChatDialogCtx : core::DialogContext {
  std::string Title;
  std::string Receiver, GroupId;
  std::int32_t SessionType = 0;
};

}  // namespace racer::social
