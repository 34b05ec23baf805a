/*
 * Assembles localised texts and fits strings to a label, whose own measurement decides between
 * whole and cut, or centered and left-aligned. EllipsisText replaces the spaces first, so it
 * measures the same string that it returns or cuts.
 */
#include "core/kits/text_kit.h"

#include <boost/algorithm/string/replace.hpp>

#include "engine/data/localisation.h"
#include "engine/text/text.h"
#include "engine/text/utf8.h"

namespace racer::core {

TextKit::Rank TextKit::GetRank(int rank) {
  constexpr int last = 4;  // "rank_ending_4" is for this rank and all after it
  const std::string number = std::to_string(rank);
  // Only the term is clamped: rank 8 uses "rank_ending_4" but still inserts 8.
  const std::string place =
      engine::Localise(fmt::format("rank_ending_{}", std::clamp(rank, 1, last)), number);
  const std::size_t at = place.find(number);
  // If a translation omits the number, its other text is dropped and the bare number is shown.
  if (at == place.npos) return {{}, number, {}};
  return {place.substr(0, at), number, place.substr(at + number.size())};
}

std::string TextKit::FormatWithLabel(std::string_view labelTerm, std::string_view value) {
  return engine::Localise("label_value", engine::Localise(labelTerm), value);
}

std::string TextKit::ReplaceToNBSP(std::string_view text) {
  return boost::replace_all_copy(std::string(text), BreakingSpace, NonBreakingSpace);
}

std::string TextKit::ReplaceHrefToNBSP(std::string_view text) {
  constexpr std::string_view start = "<a href=", end = "</a>";
  std::string replaced;
  while (true) {
    const std::size_t link = text.find(start);
    // Stays npos if no link starts, so one check covers a missing start and a missing end tag; the
    // rest is then converted whole.
    const std::size_t linkEnd = link == text.npos ? link : text.find(end, link);
    if (linkEnd == text.npos) return replaced + ReplaceToNBSP(text);
    replaced += ReplaceToNBSP(text.substr(0, link));
    replaced += text.substr(link, linkEnd + end.size() - link);
    // Going on after the closing tag shortens the text in every round, so the loop ends.
    text.remove_prefix(linkEnd + end.size());
  }
}

float TextKit::CalculateLengthOfText(std::string_view message, const engine::Text& label) {
  return label.GetPreferredSizeOf(message).x;
}

std::string TextKit::EllipsisText(const engine::Text& label, std::string_view value) {
  return EllipsisText(label, value, label.GetRect().GetWidth());
}

std::string TextKit::EllipsisText(const engine::Text& label, std::string_view value, float width) {
  const std::string whole = ReplaceToNBSP(value);
  if (CalculateLengthOfText(whole, label) <= width) return whole;
  std::size_t end = 0;
  // Measures each prefix together with the dots and keeps the last that fits. If not even one
  // character fits, only "..." remains.
  for (std::size_t next = 0; next < whole.size(); end = next) {
    engine::NextCharacter(whole, next);
    if (CalculateLengthOfText(whole.substr(0, next) + "...", label) > width) break;
  }
  return whole.substr(0, end) + "...";
}

void TextKit::AutoAdjustAlignment(std::string_view text, engine::Text& label) {
  const bool isShort = CalculateLengthOfText(text, label) <= label.GetRect().GetWidth();
  label.SetAlignment(isShort ? engine::TextAlignment::Center : engine::TextAlignment::Left);
  label.SetText(text);
}

}  // namespace racer::core
