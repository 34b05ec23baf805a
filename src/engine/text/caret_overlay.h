#pragma once

#include "engine/text/text.h"

namespace racer::engine {

// Draws the selection and the caret of a TextInput, and a line below text that an input method is
// composing. Offsets refer to the shown text.
class CaretOverlay : public Graphic {
 public:
  struct Places {
    std::uint32_t selectionStart = 0, selectionEnd = 0;
    std::uint32_t composedStart = 0, composedEnd = 0;
    std::uint32_t caret = 0;
    friend bool operator==(const Places&, const Places&) = default;
  };

  static constexpr float CaretWidth = 4;

  static CaretOverlay& Create(Text& text);
  // Restarts the blinking of the caret.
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

  BOOST_DESCRIBE_CLASS(CaretOverlay, (Graphic), (), (), (text))
};

}  // namespace racer::engine
