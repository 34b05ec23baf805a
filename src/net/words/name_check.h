#pragma once

#include <string_view>

namespace racer::net {

// Names that players give to themselves and their athletes.
struct NameCheck {
  static constexpr int MinLen = 4, MaxLen = 12;  // characters beyond ASCII count twice

  // Else a toast says why: the term tells how long a name is.
  static bool IsAllowed(std::string_view name, std::string_view lengthTerm);
};

}  // namespace racer::net
