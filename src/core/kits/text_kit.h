#pragma once

#include <string>
#include <string_view>

namespace racer::engine {
class Text;
}

namespace racer::core {

// Texts that must not break at their spaces, and parts of texts that the game puts together.
class TextKit {
 public:
  // A place as players say it, "8th" or "第8名", in its parts, so that the number can be larger.
  struct Rank {
    std::string beginning, number, ending;
  };
  static Rank GetRank(int rank);
  // "Friends: 7"
  static std::string GetLabelled(std::string_view labelTerm, std::string_view value);

  static constexpr std::string_view NonBreakingSpace = "\u00A0", BreakingSpace = " ";

  static std::string ReplaceToNBSP(std::string_view text);
  // Link tags keep their spaces, or they could not be read.
  static std::string ReplaceHrefToNBSP(std::string_view text);

  static float CalculateLengthOfText(std::string_view message, const engine::Text& label);
  // As much of the value as fits into one line of the label, with "..." when some is missing.
  static std::string EllipsisText(const engine::Text& label, std::string_view value);
  // The same for a line of another width.
  static std::string EllipsisText(const engine::Text& label, std::string_view value, float width);
  // Shows the text in the middle, or from the left when it is longer than the label.
  static void AutoAdjustAlignment(std::string_view text, engine::Text& label);
};

}  // namespace racer::core
