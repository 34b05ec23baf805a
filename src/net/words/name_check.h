#pragma once

#include <string>
#include <string_view>

namespace racer::net {

// Checks the names that players choose for themselves, their athletes and their clans.
struct NameCheck {
  static constexpr int MinLen = 4, MaxLen = 12;  // characters beyond ASCII count twice

  // Whether the name has visible characters, and no invisible characters except those that join
  // emojis. Control characters, for example, could change the direction of the text.
  static bool IsReadable(std::string_view name) {
    return !name.empty() && MakeReadable(name) == name;
  }
  // Removes invisible characters from a name, so that it can be shown. Empty if nothing is left.
  static std::string MakeReadable(std::string_view name);
  // Whether the name is readable and has no bad words. Its length is not checked.
  static bool IsPresentable(std::string_view name);

  // Whether the player may choose the name. If not, a toast says why. `lengthTerm` is the text for
  // a wrong length or invisible characters.
  static bool IsAllowed(std::string_view name, std::string_view lengthTerm);
};

}  // namespace racer::net
