/*
 * XORs each byte with a mask that depends only on its position, so a second pass undoes the first.
 */
#include "core/platform/scrambler.h"

#include <cstdint>

namespace racer::core {

std::string Scramble(std::string_view bytes) {
  std::string result(bytes);
  std::uint8_t mask = 0x5A;
  for (char& byte : result) {
    byte = static_cast<char>(byte ^ mask);
    mask = static_cast<std::uint8_t>(mask * 5 + 17);
  }
  return result;
}

}  // namespace racer::core
