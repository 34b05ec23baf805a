#pragma once

#include <string_view>

namespace google::protobuf {
class Message;
}

namespace racer {

// Reads every message that comes from outside, replacing the content of `message`. False, with an
// empty message, when the bytes are malformed. Texts that are no UTF-8 (a player's name may be) get
// question marks for their bad bytes; the generated reader would refuse the whole message.
bool ParseMessage(std::string_view bytes, google::protobuf::Message& message);

}  // namespace racer
