/*
 * Takes URLs apart with curl's URL parser, decides whether a connection to one is allowed, and
 * escapes and reads query values. IsAllowed judges the parts that ParseUrl has split off, and
 * GetQueryValue passes the value it finds through UnescapeUrl. The functions share no state.
 */
#include "engine/net/url.h"

#include <curl/curl.h>
#include <fmt/core.h>

#include <memory>

namespace racer::engine {

std::optional<Url> ParseUrl(const std::string& text) {
  const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> url(curl_url(), &curl_url_cleanup);
  if (curl_url_set(url.get(), CURLUPART_URL, text.c_str(), CURLU_NON_SUPPORT_SCHEME) != CURLUE_OK) {
    return std::nullopt;
  }
  const auto part = [&](CURLUPart which) {
    char* value = nullptr;
    if (curl_url_get(url.get(), which, &value, 0) != CURLUE_OK) return std::string();
    const std::string result = value;
    curl_free(value);
    return result;
  };
  Url result;
  result.scheme = part(CURLUPART_SCHEME);
  result.isSecure = result.scheme == "https" || result.scheme == "wss";
  if (!result.isSecure && result.scheme != "http" && result.scheme != "ws") return std::nullopt;
  result.host = part(CURLUPART_HOST);
  result.port = part(CURLUPART_PORT);
  if (result.port.empty()) result.port = result.isSecure ? "443" : "80";
  result.target = part(CURLUPART_PATH);
  const std::string query = part(CURLUPART_QUERY);
  if (!query.empty()) result.target += "?" + query;
  if (result.host.empty()) return std::nullopt;
  return result;
}

bool IsAllowed(const Url& url) {
  return url.isSecure || url.host == "localhost" || url.host == "[::1]" ||
         (url.host.starts_with("127.") &&
          url.host.find_first_not_of("0123456789.") == std::string::npos);
}

std::string EscapeUrl(std::string_view text) {
  std::string escaped;
  for (const unsigned char c : text) {
    const bool isPlain = (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') ||
                         (c >= 'a' && c <= 'z') || c == '-' || c == '.' || c == '_' || c == '~';
    escaped += isPlain ? std::string(1, static_cast<char>(c)) : fmt::format("%{:02X}", c);
  }
  return escaped;
}

std::string UnescapeUrl(std::string_view text) {
  // A length of 0 makes curl measure the text up to a null byte, which a string_view need not
  // have.
  if (text.empty()) return {};
  int size = 0;
  const std::unique_ptr<char, decltype(&curl_free)> plain(
      curl_easy_unescape(nullptr, text.data(), static_cast<int>(text.size()), &size), &curl_free);
  return plain ? std::string(plain.get(), size) : std::string();
}

std::string GetQueryValue(std::string_view target, std::string_view name) {
  std::size_t at = target.find('?');
  while (at != std::string_view::npos) {
    const std::size_t end = target.find('&', at + 1);
    // Without a further '&', end is npos and substr stops at the end of target.
    const std::string_view pair = target.substr(at + 1, end - at - 1);
    // The '=' must follow at once, so the name "id" does not match "idx=5".
    if (pair.starts_with(name) && pair.substr(name.size()).starts_with('='))
      return UnescapeUrl(pair.substr(name.size() + 1));
    at = end;
  }
  return {};
}

}  // namespace racer::engine
