#pragma once

#include <string_view>

namespace racer::net {

// Checks the player's names and messages for bad words before they are sent. If there is one, the
// screen shows "tip_text_illegal" and sends nothing.
class SensitiveWords {
 public:
  // Loads the word lists on a worker thread, so that the first check does not delay a frame.
  // Screens with a text field call it when they open.
  static void Init();
  static bool HasSensitiveWords(std::string_view str);
};

}  // namespace racer::net
