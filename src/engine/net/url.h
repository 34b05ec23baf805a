#pragma once

#include <optional>
#include <string>

namespace racer::engine {

struct Url {
  std::string scheme, host, port, target;  // target: path with query, at least "/"
  bool isSecure = false;                   // https or wss
};

// Parses an http, https, ws or wss URL. Returns nothing for any other text.
std::optional<Url> ParseUrl(const std::string& text);
// Whether the client may connect. Unencrypted connections are allowed to loopback addresses only.
bool IsAllowed(const Url& url);
// Percent-encodes everything except letters, digits and "-._~", for use as a value in a query.
std::string EscapeUrl(std::string_view text);
std::string UnescapeUrl(std::string_view text);
// Returns the unescaped value of a query parameter, or an empty string.
std::string GetQueryValue(std::string_view target, std::string_view name);

}  // namespace racer::engine
