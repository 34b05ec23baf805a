// Converts messages to and from JSON, for logs, tests and the local server's data.
//
// A list of map entries becomes an object, like a map field, but keeps its order.
#pragma once

#include <memory>
#include <string>
#include <string_view>

namespace google::protobuf {
class Message;
}

namespace racer {

// Returns an empty message of this type, or null if there is none. A name without a package refers
// to the main socket's messages.
std::unique_ptr<google::protobuf::Message> NewMessage(std::string_view type);

std::string ToJson(const google::protobuf::Message& message);

// Replaces the message's content. Throws std::invalid_argument if the text is not valid JSON or has
// a member that the message does not have.
void FromJson(std::string_view json, google::protobuf::Message& message);
// For stored data, perhaps of an earlier version. Ignores members that the message does not have.
void FromStoredJson(std::string_view json, google::protobuf::Message& message);

}  // namespace racer
