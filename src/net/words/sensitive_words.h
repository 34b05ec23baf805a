#pragma once

#include <string_view>

namespace racer::net {

// Checks chat messages and the introductions of clans for bad words before they are sent. Names are
// checked by NameCheck.
class SensitiveWords {
 public:
  // Loads the word lists on a worker thread, so that the first check does not delay a frame.
  // Screens with a text field call it when they open.
  static void Init();
  static bool HasSensitiveWords(std::string_view str);
};

}  // namespace racer::net
