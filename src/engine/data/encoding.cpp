/*
 * Converts bytes to and from text with OpenSSL: Base64 in both directions and MD5 as hexadecimal
 * digits. The Bytes overloads bridge between char strings and the unsigned char pointers that the
 * library takes.
 */
#include "engine/data/encoding.h"

#include <openssl/evp.h>

#include <array>
#include <stdexcept>

namespace racer::engine {
namespace {

const unsigned char* Bytes(std::string_view text) {
  return reinterpret_cast<const unsigned char*>(text.data());
}
unsigned char* Bytes(std::string& text) { return reinterpret_cast<unsigned char*>(text.data()); }

}  // namespace

std::string EncodeBase64(std::string_view bytes) {
  // Each group of 3 bytes, even an incomplete one, becomes 4 characters. The extra byte is for the
  // terminating zero that EVP_EncodeBlock writes, and resize removes it.
  std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');
  const int size = EVP_EncodeBlock(Bytes(text), Bytes(bytes), static_cast<int>(bytes.size()));
  text.resize(static_cast<std::size_t>(size));
  return text;
}

std::optional<std::string> DecodeBase64(std::string_view text) {
  std::string packed;
  packed.reserve(text.size());
  std::ranges::copy_if(text, std::back_inserter(packed),
                       [](char c) { return c != ' ' && c != '\t' && c != '\r' && c != '\n'; });
  const std::size_t end = std::min(packed.find('='), packed.size());
  const std::size_t padding = packed.size() - end;
  // Rejects wrong padding here, because the library decodes padding as zeros, even in the middle of
  // the text.
  if (packed.size() % 4 != 0 || padding > 2 || packed.find_first_not_of('=', end) != packed.npos) {
    return std::nullopt;
  }
  std::string bytes(packed.size() / 4 * 3, '\0');
  const int size = EVP_DecodeBlock(Bytes(bytes), Bytes(std::string_view(packed)),
                                   static_cast<int>(packed.size()));
  if (size < 0) return std::nullopt;
  // The library counts the padding as decoded bytes, so they are cut off: "TWE=" decodes to 3
  // bytes, minus 1 for the padding, which leaves "Ma".
  bytes.resize(static_cast<std::size_t>(size) - padding);
  return bytes;
}

std::string GetMd5(std::string_view bytes) {
  std::array<unsigned char, EVP_MAX_MD_SIZE> digest;
  unsigned int size = 0;
  if (!EVP_Digest(bytes.data(), bytes.size(), digest.data(), &size, EVP_md5(), nullptr)) {
    throw std::runtime_error("MD5 is not available");
  }
  std::string text;
  for (unsigned int i = 0; i < size; ++i) text += fmt::format("{:02x}", digest[i]);
  return text;
}

}  // namespace racer::engine
