/*
 * Combines a type style, a face and optional overrides into the format and look of a text. Setters
 * report through OnChanged whether the size may differ or only the look. The layout is computed
 * lazily: GetLayout brings it up to date when lines or characters are needed, and AddTo hands it
 * to the mesh together with the look.
 */
#include "engine/text/styled_text.h"

#include "engine/text/style_guide.h"
#include "engine/ui/layout_system.h"

namespace racer::engine {
namespace {

constexpr std::string_view Scenery = "scene", ShadowColor = "inkDeep";
constexpr int BoldWeight = 700;
// Large texts without outline look thin, so their strokes are wider.
constexpr float ThickFromSize = 54, Thickness = 1 / 48.0f;

struct TextColors {
  Color label;
  std::optional<Color> outline;
};

// A face wins over a color of the same name. An empty result means that the name is unknown,
// whereas an empty `outline` means a known name without outline.
std::optional<TextColors> FindTextColors(std::string_view face) {
  const StyleGuide& guide = StyleGuide::Get();
  if (const StyleGuide::Face* found = guide.FindFace(face)) return {{found->label, found->outline}};
  if (face == Scenery) return {{Color{1, 1, 1, 1}, *guide.FindColor(ShadowColor)}};
  if (const Color* color = guide.FindColor(face)) return {{*color, std::nullopt}};
  return {};
}

const StyleGuide::Type& GetType(std::string_view style) {
  // Keeps a text with an unknown style visible. FindTemplateError asks the style guide directly,
  // because this fallback would hide the error.
  static const StyleGuide::Type unknown{34, BoldWeight, 3};
  const StyleGuide::Type* found = StyleGuide::Get().FindType(style);
  return found ? *found : unknown;
}

}  // namespace

// An equal text returns early and keeps its character alphas. A new one drops them, because they
// belong to the positions of the old characters.
void StyledText::SetText(std::string_view value) {
  if (text == value) return;
  text = value;
  characterAlphas.clear();
  OnChanged(true);
}

void StyledText::SetFace(std::string_view value) {
  face = value;
  // Puts back the marker for an unset color, so that TakeColorOfFace replaces even a color that
  // was set by hand. Only the alpha survives.
  SetColor(ColorOfFace.WithAlpha(GetColor().a));
  TakeColorOfFace();
  OnChanged(false);
}

void StyledText::TakeColorOfFace() {
  // A negative red is the mark of ColorOfFace; any other color stays.
  if (GetColor().r >= 0) return;
  const auto colors = FindTextColors(face);
  SetColor((colors ? colors->label : Color{}).WithAlpha(GetColor().a));
}

float StyledText::GetSize() const { return size > 0 ? size : GetType(style).size; }

void StyledText::AlignByLines() {
  // Updates the layout first, because the box of a new text may not have its size yet.
  if (LayoutSystem::Exists()) LayoutSystem::Instance().LayOutChanges();
  SetAlignment(GetLineCount() < 2 ? TextAlignment::Center : TextAlignment::Left);
}

TextFormat StyledText::GetFormat() const {
  const bool isBold = bold.value_or(GetType(style).weight >= BoldWeight);
  return {.size = GetSize(),
          .weight = isBold ? FontWeight::Bold : FontWeight::Medium,
          .lineHeight = lineHeight,
          .alignment = alignment,
          .wraps = wraps,
          .fits = fits,
          .hasTabularDigits = clock,
          .hasMarkup = markup};
}

const TextLayout& StyledText::GetLayout() const {
  const Rect box = GetBox();
  // Set comes first in the condition, so the layout always gets the current text and format, even
  // if the box alone would require arranging.
  if (layout.Set(text, GetFormat()) || !isArranged || box != arranged) {
    layout.Arrange(box);
    arranged = box;
    isArranged = true;
  }
  return layout;
}

Vector2 StyledText::GetPreferredSize(float width) const {
  // Set may already take in a change here that GetLayout would then no longer notice, so the flag
  // makes GetLayout arrange the lines again.
  if (layout.Set(text, GetFormat())) isArranged = false;
  return layout.Measure(width);
}

Vector2 StyledText::GetPreferredSizeOf(std::string_view words) const {
  // Measures in a separate layout, so that the text's own lines stay as they are.
  static TextLayout other;
  other.Set(words, GetFormat());
  return other.Measure();
}

void StyledText::SetCharacterAlpha(int character, float alpha) {
  const auto index = static_cast<std::size_t>(character);
  if (character < 0) return;
  // Characters skipped over start opaque: setting character 3 to 0.5 first gives 1, 1, 1, 0.5.
  if (index >= characterAlphas.size()) characterAlphas.resize(index + 1, 1.0f);
  if (std::exchange(characterAlphas[index], alpha) != alpha) OnChanged(false);
}

const std::string* StyledText::FindLink(Vector2 point) const {
  const TextLayout& current = GetLayout();
  for (const TextCharacter& character : current.GetCharacters()) {
    const int link = character.span < 0 ? -1 : current.GetSpans()[character.span].link;
    // Skips characters outside a link and those without a line.
    if (link < 0 || character.line < 0) continue;
    const TextLine& line = current.GetLines()[character.line];
    const Rect area{character.x, line.bottom, character.width, line.height};
    if (area.Contains(point)) return &current.GetLinks()[link];
  }
  return nullptr;
}

TextLook StyledText::GetLook() const {
  const Color& top = GetColor();
  // The alpha of the color travels separately in `alpha`, so both ends of the gradient fade
  // together.
  TextLook look{top.WithAlpha(1), bottomColor.value_or(top.WithAlpha(1))};
  look.alpha = top.a;
  const auto colors = FindTextColors(face);
  const std::optional<Color> rim = outlineColor ? outlineColor
                                   : colors     ? colors->outline
                                                : std::nullopt;
  if (rim) {
    look.outline = outline >= 0 ? outline : GetType(style).outline;
    look.outlineColor = *rim;
  }
  if (thickness >= 0) {
    look.thickness = thickness;
  } else if (!rim && GetSize() >= ThickFromSize) {
    // A size of 96 without outline gives strokes that are 96 / 48 = 2 wider.
    look.thickness = GetSize() * Thickness;
  }
  look.shadow = shadow;
  look.shadowColor = shadowColor ? *shadowColor : *StyleGuide::Get().FindColor(ShadowColor);
  look.visibleCharacters = maxVisibleCharacters;
  look.characterAlphas = characterAlphas;
  return look;
}

void StyledText::AddTo(GraphicMesh& mesh) const { AddText(mesh, GetLayout(), GetLook()); }

std::string StyledText::FindTemplateError() const {
  if (!StyleGuide::Get().FindType(style)) return "no type style \"" + style + "\"";
  if (!FindTextColors(face)) return "no face or color \"" + face + "\"";
  return {};
}

}  // namespace racer::engine
