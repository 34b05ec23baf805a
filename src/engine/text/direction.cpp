#include "engine/text/direction.h"

#include <unicode/uchar.h>

#include <algorithm>
#include <span>

#include "engine/text/utf8.h"

namespace racer::engine {
namespace {

constexpr Direction Neutral{3};  // blanks, marks and emoji follow the letters around them

// Marks that would turn what follows them count as neutral.
Direction FindOwn(char32_t c) {
  switch (u_charDirection(static_cast<UChar32>(c))) {
    case U_LEFT_TO_RIGHT:
      return Direction::Rightwards;
    case U_RIGHT_TO_LEFT:
    case U_RIGHT_TO_LEFT_ARABIC:
      return Direction::Leftwards;
    case U_EUROPEAN_NUMBER:
    case U_ARABIC_NUMBER:
      return Direction::Number;
    default:
      return Neutral;
  }
}

// A stretch to the left; a sign between two digits belongs to their number.
void Turn(std::span<Direction> stretch) {
  for (std::size_t i = 0; i < stretch.size(); ++i) {
    if (stretch[i] != Neutral) continue;
    const bool isInNumber = i > 0 && stretch[i - 1] == Direction::Number &&
                            i + 1 < stretch.size() && stretch[i + 1] == Direction::Number;
    stretch[i] = isInNumber ? Direction::Number : Direction::Leftwards;
  }
}

// A line without any letter to the right runs to the left as a whole, else only from the first to
// the last such letter of each stretch.
void ResolveLine(std::span<Direction> line) {
  const bool isWhole = std::ranges::count(line, Direction::Rightwards) == 0 &&
                       std::ranges::count(line, Direction::Leftwards) > 0;
  if (isWhole) return Turn(line);
  for (auto at = line.begin(); at != line.end();) {
    if (*at != Direction::Leftwards) {
      *at++ = Direction::Rightwards;
      continue;
    }
    const auto end = std::find(at, line.end(), Direction::Rightwards);
    const auto last = std::find(std::make_reverse_iterator(end), std::make_reverse_iterator(at),
                                Direction::Leftwards);
    Turn({at, last.base()});
    at = last.base();
  }
}

}  // namespace

void FindDirections(std::string_view text, std::vector<Direction>& directions) {
  directions.assign(text.size(), Neutral);
  for (std::size_t at = 0; at < text.size();) {
    const std::size_t start = at;
    directions[start] = FindOwn(NextCharacter(text, at));
  }
  if (std::ranges::count(directions, Direction::Leftwards) == 0) return directions.clear();
  for (std::size_t start = 0; start < text.size();) {
    const std::size_t end = std::min(text.find('\n', start), text.size());
    ResolveLine(std::span(directions).subspan(start, end - start));
    if (end < text.size()) directions[end] = Direction::Rightwards;
    start = end + 1;
  }
}

std::string MirrorBrackets(std::string_view text, const std::vector<Direction>& directions) {
  std::string mirrored;
  for (std::size_t at = 0; at < text.size();) {
    const std::size_t start = at;
    const char32_t c = NextCharacter(text, at);
    const auto other = static_cast<char32_t>(u_charMirror(static_cast<UChar32>(c)));
    if (directions[start] == Direction::Leftwards && other != c) {
      AppendCharacter(mirrored, other);
    } else {
      mirrored += text.substr(start, at - start);
    }
  }
  return mirrored;
}

}  // namespace racer::engine
