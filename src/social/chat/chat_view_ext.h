#pragma once

#include <string>

#include "social/chat/msg_struct.h"

namespace racer::social {

// Any message as one line of text: in its row, quoted, copied, and as the latest one of a
// conversation.
struct ChatViewExt {
  static std::string GetContentText(const MsgStruct& message);
  static std::string GetCardContent(const ChatCardElem& card);
};

}  // namespace racer::social
