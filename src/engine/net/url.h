#pragma once

#include <optional>
#include <string>

namespace racer::engine {

struct Url {
  std::string scheme, host, port, target;  // target: path with query, at least "/"
  bool isSecure = false;                   // https or wss
};

// Takes http, https, ws and wss apart; nothing for any other text.
std::optional<Url> ParseUrl(const std::string& text);
// Whether the client may connect: only encrypted connections leave the machine, plain ones stay on
// loopback.
bool IsAllowed(const Url& url);
// Percent-encodes everything but letters, digits and "-._~", for one value of a query.
std::string EscapeUrl(std::string_view text);
std::string UnescapeUrl(std::string_view text);
// The plain text that the target's query has under the name; empty when it has none.
std::string GetQueryValue(std::string_view target, std::string_view name);

}  // namespace racer::engine
