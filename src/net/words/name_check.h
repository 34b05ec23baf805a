#pragma once

#include <string_view>

namespace racer::net {

// Names that players give to themselves, their athletes and groups.
struct NameCheck {
  static constexpr int MinLen = 4, MaxLen = 12;  // characters beyond ASCII count twice

  // Else a toast says why: the term tells how long a name is.
  static bool IsAllowed(std::string_view name, std::string_view lengthTerm);
  // Whether others can be shown it in a line with other words: there is something to see, nothing
  // that hides, breaks the line or turns what stands around it, and no bad word.
  static bool IsPresentable(std::string_view name);
};

}  // namespace racer::net
