#include "net/http/http_encoder.h"

#include "engine/data/encoding.h"

namespace racer::net {
namespace {

// Its own inverse.
std::string Scramble(std::string_view data) {
  std::string result(data);
  std::uint8_t mask = 0x5A;
  for (char& byte : result) {
    byte = static_cast<char>(byte ^ mask);
    mask = static_cast<std::uint8_t>(mask * 5 + 17);
  }
  return result;
}

}  // namespace

std::optional<std::string> HttpEncoder::Encode(std::string_view data) const {
  return engine::EncodeBase64(Scramble(data));
}

std::optional<std::string> HttpEncoder::Decode(std::string_view data) const {
  const std::optional<std::string> bytes = engine::DecodeBase64(data);
  if (!bytes) return std::nullopt;
  return Scramble(*bytes);
}

}  // namespace racer::net
