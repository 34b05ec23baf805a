#pragma once

#include <string>

#include "engine/text/text_mesh.h"

namespace racer::engine {

// Base class of texts on canvases (Text) and in the 3D world (WorldText): the text, its style and
// its layout. Functions that return lines or characters update the layout if necessary.
class StyledText {
 public:
  const std::string& GetText() const { return text; }
  void SetText(std::string_view value);
  // Enables tags such as <color=#FF0000> (see markup.h). Never enable them for texts by players.
  void SetHasMarkup(bool value) { Change(markup, value); }

  // The type style from the style guide, from "hero" to "micro": size, weight and width of the
  // outline.
  const std::string& GetStyle() const { return style; }
  void SetStyle(std::string_view value) { Change(style, std::string(value)); }
  // The background that the text is on: a face such as "grass", or "scene" for 3D images and
  // backdrops. It determines the color and outline of the text. With a color of the style guide
  // instead, such as "inkSoft", the text has that color and no outline.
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
  // Whether text that is too long for its box shrinks and is cut off. Otherwise it continues beyond
  // the box.
  void SetFits(bool value) { Change(fits, value); }
  // Centers a single line; aligns several lines to the left.
  void AlignByLines();

  int GetLineCount() const { return static_cast<int>(GetLayout().GetLines().size()); }
  int GetCharacterCount() const { return static_cast<int>(GetLayout().GetCharacters().size()); }
  const TextCharacter& GetCharacter(int index) const {
    return GetLayout().GetCharacters().at(index);
  }
  // Returns the text's size if its lines may be this wide.
  Vector2 GetPreferredSize(float width = TextLayout::Unlimited) const;
  // Returns the size of another text in this style.
  Vector2 GetPreferredSizeOf(std::string_view words) const;

  // For texts that appear letter by letter. SetText keeps this limit, but resets the alpha of all
  // characters.
  int GetMaxVisibleCharacters() const { return maxVisibleCharacters; }
  void SetMaxVisibleCharacters(int value) { Change(maxVisibleCharacters, value, false); }
  void SetCharacterAlpha(int character, float alpha);

  // Returns the id of the link at a point relative to the pivot, or null.
  const std::string* FindLink(Vector2 point) const;

  // Returns the layout of the text in its box.
  const TextLayout& GetLayout() const;
  // Returns an error message if the style or face is unknown, otherwise an empty string.
  std::string FindTemplateError() const;

 protected:
  StyledText() = default;
  ~StyledText() = default;
  // Means that no color is set. TakeColorOfFace replaces it with the color of the face.
  static constexpr Color ColorOfFace{-1, -1, -1, 1};

  virtual Rect GetBox() const = 0;
  // `isSizeNew` is false if only the look of the characters has changed.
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
  bool clock = false;  // digits of equal width, so that a running clock does not jitter
  bool markup = false;
  // `bold`, `size`, `thickness`, `outline` and the colors override the style and the face, if they
  // are set.
  std::optional<bool> bold;
  float size = 0;           // 0: the size of the style
  float lineHeight = 1.2f;  // as a multiple of the text's size
  float thickness = -1;     // widens the strokes on all sides
  float outline = -1;
  float shadow = 0;  // draws the outlined text once more as a shadow, this much lower
  std::optional<Color> outlineColor, shadowColor;
  std::optional<Color> bottomColor;  // if set, the text is a gradient from its color to this one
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
