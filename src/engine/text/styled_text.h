#pragma once

#include <string>

#include "engine/text/text_mesh.h"

namespace racer::engine {

// What the texts on canvases (Text) and in the world (WorldText) have in common: the words, their
// style, and what is known about them once they are set into lines. Questions about lines and
// characters are answered for the text as it is now.
class StyledText {
 public:
  const std::string& GetText() const { return text; }
  void SetText(std::string_view value);
  // Reads tags such as <color=#FF0000> (see markup.h). Never for texts that players have written.
  void SetHasMarkup(bool value) { Change(markup, value); }

  // A type style of the guide, from "hero" to "micro": size, weight and the width of the outline.
  const std::string& GetStyle() const { return style; }
  void SetStyle(std::string_view value) { Change(style, std::string(value)); }
  // What the text stands on, which gives its colour and outline: a face such as "grass"; "scene"
  // for 3D pictures and backdrops; or a colour of the guide for a text without outline, "inkSoft".
  const std::string& GetFace() const { return face; }
  void SetFace(std::string_view value);
  virtual const Color& GetColor() const = 0;
  virtual void SetColor(const Color& value) = 0;

  float GetSize() const;
  void SetSize(float value) { Change(size, value); }
  float GetLineHeight() const { return lineHeight; }
  void SetLineHeight(float value) { Change(lineHeight, value); }
  TextAlignment GetAlignment() const { return alignment; }
  void SetAlignment(TextAlignment value) { Change(alignment, value); }
  void SetWraps(bool value) { Change(wraps, value); }
  // Whether a text that is too long for its box shrinks and is cut; else it goes on beyond the box.
  void SetFits(bool value) { Change(fits, value); }
  // One line stands in the middle; several begin at the left.
  void AlignByLines();

  int GetLineCount() const { return static_cast<int>(GetLayout().GetLines().size()); }
  int GetCharacterCount() const { return static_cast<int>(GetLayout().GetCharacters().size()); }
  const TextCharacter& GetCharacter(int index) const {
    return GetLayout().GetCharacters().at(index);
  }
  // The size that the text takes when its lines may be this wide.
  Vector2 GetPreferredSize(float width = TextLayout::Unlimited) const;
  // The same for other words in this style.
  Vector2 GetPreferredSizeOf(std::string_view words) const;

  // For texts that appear bit by bit. A new text is opaque again, but keeps the limit.
  int GetMaxVisibleCharacters() const { return maxVisibleCharacters; }
  void SetMaxVisibleCharacters(int value) { Change(maxVisibleCharacters, value, false); }
  void SetCharacterAlpha(int character, float alpha);

  // The id of the link at a point seen from the pivot; null when there is none.
  const std::string* FindLink(Vector2 point) const;

  // The text as it stands in its box.
  const TextLayout& GetLayout() const;
  // What is wrong with its authored values; empty when all is well.
  std::string FindMistake() const;

 protected:
  StyledText() = default;
  ~StyledText() = default;
  // The colour of a text that takes it from its face.
  static constexpr Color ColorOfFace{-1, -1, -1, 1};

  virtual Rect GetBox() const = 0;
  // Its size may have changed, or only the look of its characters.
  virtual void OnChanged(bool isSizeNew) = 0;
  void TakeColorOfFace();
  void AddTo(GraphicMesh& mesh) const;

 private:
  template <class T>
  void Change(T& setting, const T& value, bool isSizeNew = true) {
    if (setting == value) return;
    setting = value;
    OnChanged(isSizeNew);
  }
  TextFormat GetFormat() const;
  TextLook GetLook() const;

  std::string text;
  std::string style = "body", face = "paper";
  TextAlignment alignment = TextAlignment::Center;
  bool wraps = false;
  bool fits = true;
  bool clock = false;  // digits get cells of equal width, so that a running clock stands still
  bool markup = false;
  // What differs from style and face; below 0: nothing does.
  std::optional<bool> bold;
  float size = 0;           // 0: as the style has it
  float lineHeight = 1.2f;  // times the size
  float thickness = -1;     // widens the strokes on all sides
  float outline = -1;
  float shadow = 0;  // the outlined text again, this much lower
  std::optional<Color> outlineColor, shadowColor;
  std::optional<Color> bottomColor;  // of a gradient that begins with the text's colour
  int maxVisibleCharacters = std::numeric_limits<int>::max();
  std::vector<float> characterAlphas;

  mutable TextLayout layout;
  mutable Rect arranged;
  mutable bool isArranged = false;

  BOOST_DESCRIBE_CLASS(StyledText, (), (), (),
                       (text, style, face, alignment, wraps, fits, clock, markup, bold, size,
                        lineHeight, thickness, outline, shadow, outlineColor, shadowColor,
                        bottomColor, maxVisibleCharacters))
};

}  // namespace racer::engine
