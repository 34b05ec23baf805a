// Messages as JSON text: for logs, tests and the local server's data.
//
// A list of map entries appears as an object, as a map field would, and keeps its order.
#pragma once

#include <memory>
#include <string>
#include <string_view>

namespace google::protobuf {
class Message;
}

namespace racer {

// An empty message of the named type, or null where there is none. A name without a package means
// the main socket's messages.
std::unique_ptr<google::protobuf::Message> NewMessage(std::string_view type);

std::string ToJson(const google::protobuf::Message& message);

// Replaces the message's content. Throws std::invalid_argument when the text is no JSON or has a
// member that the message lacks.
void FromJson(std::string_view json, google::protobuf::Message& message);
// The same for what was stored, maybe by an earlier version: what the message lacks is left out.
void FromStoredJson(std::string_view json, google::protobuf::Message& message);

}  // namespace racer
