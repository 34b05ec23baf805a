#pragma once

#include <string>
#include <string_view>

namespace racer::engine {
class Text;
}

namespace racer::core {

// Helpers for texts: non-breaking spaces, shortening and alignment, ranks and labels.
class TextKit {
 public:
  // A rank as players read it, such as "8th" or "第8名". Split into parts, so that the number can
  // be shown larger.
  struct Rank {
    std::string beginning, number, ending;
  };
  static Rank GetRank(int rank);
  // "Friends: 7"
  static std::string FormatWithLabel(std::string_view labelTerm, std::string_view value);

  static constexpr std::string_view NonBreakingSpace = "\u00A0", BreakingSpace = " ";

  static std::string ReplaceToNBSP(std::string_view text);
  // Like ReplaceToNBSP, but leaves links unchanged, because a link tag must contain normal spaces.
  static std::string ReplaceHrefToNBSP(std::string_view text);

  static float CalculateLengthOfText(std::string_view message, const engine::Text& label);
  // Cuts the value to one line of the label and appends "..." if it does not fit.
  static std::string EllipsisText(const engine::Text& label, std::string_view value);
  // Uses the given width instead of the label's.
  static std::string EllipsisText(const engine::Text& label, std::string_view value, float width);
  // Shows the text centered, or left-aligned if it is wider than the label.
  static void AutoAdjustAlignment(std::string_view text, engine::Text& label);
};

}  // namespace racer::core
