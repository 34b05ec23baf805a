#pragma once

#include <string_view>

namespace racer::net {

// Asked before a name or a message of the player goes out. When it holds a bad word, the screen
// says "tip_text_illegal" and sends nothing.
class SensitiveWords {
 public:
  // Has the word lists read on a worker, so that the first check costs no frame. Screens with a
  // text field call it when they open.
  static void Init();
  static bool HasSensitiveWords(std::string_view str);
};

}  // namespace racer::net
