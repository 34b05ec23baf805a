/*
 * Runs ICU's bidirectional algorithm on each line of a UTF-8 text and stores the result by byte
 * offset. A first scan looks for a letter that runs to the left; without one, the list of
 * directions stays empty and the rest is skipped. MirrorBrackets reads the list at each
 * character's first byte, so it needs a filled list made from the same text.
 */
#include "engine/text/direction.h"

#include <unicode/ubidi.h>
#include <unicode/uchar.h>

#include <algorithm>

#include "engine/text/utf8.h"

namespace racer::engine {
namespace {

struct Release {
  void operator()(UBiDi* lines) const { ubidi_close(lines); }
};

bool RunsLeft(char32_t c) {
  const UCharDirection own = u_charDirection(static_cast<UChar32>(c));
  return own == U_RIGHT_TO_LEFT || own == U_RIGHT_TO_LEFT_ARABIC;
}

// Whether it is a control character that would change the direction of the text after it.
bool IsMark(char32_t c) { return (c >= 0x202A && c <= 0x202E) || (c >= 0x2066 && c <= 0x2069); }

// A line in UTF-16, with the offset of each unit in the original text.
struct Line {
  std::u16string text;
  std::vector<std::size_t> starts;
  bool hasRight = false, hasLeft = false;

  void Add(char32_t c, std::size_t start) {
    char16_t units[2];
    int32_t count = 0;
    // A space takes the mark's place, so the mark cannot affect its surroundings but its offset
    // still gets a direction.
    U16_APPEND_UNSAFE(units, count, IsMark(c) ? U' ' : c);
    text.append(units, count);
    // Both halves of a surrogate pair get the same offset: an emoji at byte 5 adds 5 twice.
    starts.resize(text.size(), start);
    hasRight |= u_charDirection(static_cast<UChar32>(c)) == U_LEFT_TO_RIGHT;
    hasLeft |= RunsLeft(c);
  }
};

void FindDirections(const Line& line, std::vector<Direction>& directions) {
  static const std::unique_ptr<UBiDi, Release> bidi(ubidi_open());
  // One letter that runs to the right is enough to make the whole line run that way. Digits and
  // punctuation do not count.
  const UBiDiLevel whole = line.hasLeft && !line.hasRight ? 1 : 0;
  UErrorCode error = U_ZERO_ERROR;
  ubidi_setPara(bidi.get(), line.text.data(), static_cast<int32_t>(line.text.size()), whole,
                nullptr, &error);
  const UBiDiLevel* levels = ubidi_getLevels(bidi.get(), &error);
  // After a failure the line keeps the Rightwards that the caller filled in.
  if (U_FAILURE(error)) return;
  for (std::size_t i = 0; i < line.starts.size(); ++i) {
    // Level 0 becomes Rightwards, 1 Leftwards, and 2 Number. This sets the first byte of a
    // character; its other bytes stay Rightwards.
    directions[line.starts[i]] = static_cast<Direction>(std::min<int>(levels[i], 2));
  }
}

}  // namespace

void FindDirections(std::string_view text, std::vector<Direction>& directions) {
  directions.clear();
  bool hasLeft = false;
  for (std::size_t at = 0; at < text.size() && !hasLeft;)
    hasLeft = RunsLeft(NextCharacter(text, at));
  if (!hasLeft) return;
  directions.assign(text.size(), Direction::Rightwards);
  Line line;
  for (std::size_t at = 0; at < text.size();) {
    const std::size_t start = at;
    const char32_t c = NextCharacter(text, at);
    if (c != U'\n') line.Add(c, start);
    // The second test handles a last line that has no newline. The exchange leaves an empty Line
    // for the next one.
    if (c == U'\n' || at == text.size()) FindDirections(std::exchange(line, {}), directions);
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
