#pragma once

#include <string>

#include "social/chat/msg_struct.h"

namespace racer::social {

// Converts any message to a text, for its row, quotes, the clipboard and the latest message of a
// conversation.
struct ChatViewExt {
  static std::string GetContentText(const MsgStruct& message);
  // Joins the lines of a message, for lists and quotes, which have little room.
  static std::string JoinLines(std::string text);
  static std::string GetCardContent(const ChatCardElem& card);
};

}  // namespace racer::social
