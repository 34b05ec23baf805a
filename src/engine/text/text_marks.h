#pragma once

#include "engine/text/text.h"

namespace racer::engine {

// What a text input shows over its text while someone types: the selection, the typing mark, and a
// line below what an input method is still putting together. Offsets are those of the shown text.
class TextMarks : public Graphic {
 public:
  struct Places {
    std::uint32_t selectionStart = 0, selectionEnd = 0;
    std::uint32_t composedStart = 0, composedEnd = 0;
    std::uint32_t caret = 0;
    friend bool operator==(const Places&, const Places&) = default;
  };

  static constexpr float CaretWidth = 4;

  static TextMarks& Create(Text& text);
  // The mark starts to blink anew.
  void Show(const Places& value);

  void OnUpdate() override;

 protected:
  void Draw(GraphicMesh& mesh) override;

 private:
  bool IsCaretOn() const;
  void DrawRange(GraphicMesh& mesh, std::uint32_t start, std::uint32_t end, bool isUnderline) const;

  Ref<Text> text;
  Places places;
  double shownAt = 0;
  bool wasOn = true;

  BOOST_DESCRIBE_CLASS(TextMarks, (Graphic), (), (), (text))
};

}  // namespace racer::engine
