#include "net/http/http_encoder.h"

#include "core/platform/scrambler.h"
#include "engine/data/encoding.h"

namespace racer::net {

std::optional<std::string> HttpEncoder::Encode(std::string_view data) const {
  return engine::EncodeBase64(core::Scramble(data));
}

std::optional<std::string> HttpEncoder::Decode(std::string_view data) const {
  const std::optional<std::string> bytes = engine::DecodeBase64(data);
  if (!bytes) return std::nullopt;
  return core::Scramble(*bytes);
}

}  // namespace racer::net
