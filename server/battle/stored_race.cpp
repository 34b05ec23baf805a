/*
 * Wraps protobuf's binary form in base64, because its raw bytes may not be valid text.
 */
#include "server/battle/stored_race.h"

#include "engine/data/encoding.h"
#include "proto/parse_message.h"

namespace server_api_params {

// If the base64 cannot be decoded, returns false before `message` is touched.
bool ParseText(std::string_view text, google::protobuf::Message& message) {
  const auto bytes = racer::engine::DecodeBase64(text);
  return bytes && racer::ParseMessage(*bytes, message);
}

std::string PrintText(const google::protobuf::Message& message) {
  return racer::engine::EncodeBase64(message.SerializeAsString());
}

}  // namespace server_api_params
