#pragma once

#include <string>
#include <string_view>

namespace racer::net {

// Names that players give: to themselves, their athletes, their clans.
struct NameCheck {
  static constexpr int MinLen = 4, MaxLen = 12;  // characters beyond ASCII count twice

  // Something to see, and nothing that cannot be seen or turns a line around: no control and format
  // characters but those that join emojis.
  static bool IsReadable(std::string_view name) {
    return !name.empty() && MakeReadable(name) == name;
  }
  // Of a name that came from elsewhere what may stand in a line of ours.
  static std::string MakeReadable(std::string_view name);
  // Readable, and without a bad word. How long names are each kind says for itself.
  static bool IsPresentable(std::string_view name);

  // Else a toast says why: the term tells how long a name is.
  static bool IsAllowed(std::string_view name, std::string_view lengthTerm);
};

}  // namespace racer::net
