#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace racer::net {

// How request bodies and replies look on the wire. Nothing means: as they are.
class IEncoder {
 public:
  virtual ~IEncoder() = default;
  virtual std::optional<std::string> Encode(std::string_view data) const = 0;
  virtual std::optional<std::string> Decode(std::string_view data) const = 0;
};

// The scrambler that the account service shares with the game. It keeps bodies out of casual sight
// and protects nothing: that is the encrypted connection's part.
class HttpEncoder : public IEncoder {
 public:
  std::optional<std::string> Encode(std::string_view data) const override;
  std::optional<std::string> Decode(std::string_view data) const override;
};

}  // namespace racer::net
