#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace racer::engine {

// Encrypts and authenticates a small secret, such as a login token, before it is stored. The key is
// in the desktop's secret service or, without one, in a file that only the user can read.
std::string EncryptSecret(std::string_view secret);
// Decrypts a secret. Returns unprotected text as it is, and nothing if the text was modified or
// needs another key.
std::optional<std::string> DecryptSecret(std::string_view stored);

}  // namespace racer::engine
