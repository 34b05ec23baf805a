#pragma once

#include <string_view>

namespace google::protobuf {
class Message;
}

namespace racer {

// Parses a message from outside the program, and replaces the content of `message`. If the bytes
// are malformed, clears it and returns false. In texts that are not valid UTF-8, such as some
// players' names, invalid bytes become question marks. The generated parser would reject the whole
// message.
bool ParseMessage(std::string_view bytes, google::protobuf::Message& message);

}  // namespace racer
