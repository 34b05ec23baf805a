#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace racer::engine {

std::string EncodeBase64(std::string_view bytes);
// Skips white space. Returns nothing if the text is not valid Base64.
std::optional<std::string> DecodeBase64(std::string_view text);
// 32 lower-case hexadecimal digits. For file names and cache keys, never for secrets.
std::string GetMd5(std::string_view bytes);

}  // namespace racer::engine
