#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace racer::net {

// Encodes request bodies and decodes replies. Returning nothing leaves the data unchanged.
class IEncoder {
 public:
  virtual ~IEncoder() = default;
  virtual std::optional<std::string> Encode(std::string_view data) const = 0;
  virtual std::optional<std::string> Decode(std::string_view data) const = 0;
};

// The scrambling that the account service uses. It only hides bodies from a casual look; the
// encrypted connection protects them.
class HttpEncoder : public IEncoder {
 public:
  std::optional<std::string> Encode(std::string_view data) const override;
  std::optional<std::string> Decode(std::string_view data) const override;
};

}  // namespace racer::net
