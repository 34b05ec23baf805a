/*
 * Draws selection boxes, a line below composed text and a blinking caret over a Text, as a child
 * object stretched across it. Show stores the places, restarts the blink clock and asks for a
 * redraw. Between calls, OnUpdate compares the blink state with wasOn, which Draw records, so a
 * redraw is requested when the caret flips and not on each frame.
 */
#include "engine/text/caret_overlay.h"

#include "engine/loop/time.h"
#include "engine/text/style_guide.h"

namespace racer::engine {
namespace {

RACER_COMPONENT(CaretOverlay);

constexpr float CaretHeight = 0.8f;  // as a fraction of the line's height
constexpr double BlinkTime = 0.5;
constexpr float SelectionAlpha = 0.35f;

}  // namespace

CaretOverlay& CaretOverlay::Create(Text& text) {
  SceneObject& object = SceneObject::CreateRect("marks", &text.GetObject());
  object.GetRect()->Place("stretch");
  CaretOverlay& marks = object.AddComponent<CaretOverlay>();
  marks.text = &text;
  marks.catchesTouches = false;
  marks.SetColor(StyleGuide::Get().FindFace("sky")->bottom);
  return marks;
}

void CaretOverlay::Show(const Places& value) {
  shownAt = Time::UnscaledNow();
  places = value;
  Redraw();
}

bool CaretOverlay::IsCaretOn() const {
  // Counts whole blink intervals since Show; even counts are on. 0.3 s gives 0 (on), 0.7 s gives 1
  // (off), 1.2 s gives 2 (on), so the caret is visible right after Show.
  return static_cast<int>((Time::UnscaledNow() - shownAt) / BlinkTime) % 2 == 0;
}

void CaretOverlay::OnUpdate() {
  if (IsCaretOn() != wasOn) Redraw();
}

void CaretOverlay::Draw(GraphicMesh& mesh) {
  // Recorded before the early return; otherwise OnUpdate would keep asking for redraws once the
  // text is gone.
  wasOn = IsCaretOn();
  if (!text) return;
  DrawRange(mesh, places.selectionStart, places.selectionEnd, false);
  DrawRange(mesh, places.composedStart, places.composedEnd, true);
  if (!wasOn) return;
  const CaretPlace place = text->GetLayout().GetCaret(places.caret);
  const float height = place.height * CaretHeight;
  mesh.AddBox(
      {place.x - CaretWidth / 2, place.bottom + (place.height - height) / 2, CaretWidth, height},
      CaretWidth / 2, GetColor(), GetColor());
}

void CaretOverlay::DrawRange(GraphicMesh& mesh, std::uint32_t start, std::uint32_t end,
                             bool isUnderline) const {
  const TextLayout& layout = text->GetLayout();
  const Color color = isUnderline ? GetColor() : GetColor().WithAlpha(SelectionAlpha);
  for (const TextLine& line : layout.GetLines()) {
    // These extremes make a line without matching characters fail the test below, so it gets no
    // box. `end` is exclusive, so an empty range draws nothing.
    float left = std::numeric_limits<float>::max(), right = -left;
    for (std::uint32_t i = line.first; i < line.end; ++i) {
      const TextCharacter& character = layout.GetCharacters()[i];
      if (character.start < start || character.start >= end) continue;
      left = std::min(left, character.x);
      right = std::max(right, character.x + character.width);
    }
    if (right > left) {
      mesh.AddBox({left, line.bottom, right - left, isUnderline ? CaretWidth : line.height}, 0,
                  color, color);
    }
  }
}

}  // namespace racer::engine
