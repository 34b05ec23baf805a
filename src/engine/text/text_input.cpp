/*
 * Lets the player edit a text that a label displays. Selecting the field starts the host's text
 * input and creates the caret marks; while it is selected, OnUpdate feeds typed text, compositions
 * and keys into the editing methods. Edits by the player go through Insert, which replaces the
 * range between `caret` and `anchor`, both byte offsets into `text`. Show then rebuilds the label,
 * hint, height, scroll position and marks from this state, so state must be consistent before it
 * is called.
 */
#include "engine/text/text_input.h"

#include "engine/input/input.h"
#include "engine/loop/engine.h"
#include "engine/text/caret_overlay.h"
#include "engine/text/utf8.h"
#include "engine/ui/canvas.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/screen_points.h"

namespace racer::engine {
namespace {

RACER_COMPONENT(TextInput);

bool IsDigit(char c) { return c >= '0' && c <= '9'; }

}  // namespace

void TextInput::OnCreated() {
  // The starting height and label position are the base for Grow and KeepCaretInView, so they are
  // saved before the first Show can change them.
  lowestHeight = GetRect().GetHeight();
  // Typed tags must appear as plain characters, and the label's offsets must match those in
  // `text`.
  label->SetHasMarkup(false);
  label->SetWraps(grows);
  labelPlace = label->GetRect().GetAnchoredPosition();
  Show();
}

void TextInput::OnDisabled() {
  if (!isSelected) return;
  OnDeselect();  // called here, because inactive objects receive no events
  // Should this lead to another OnDeselect, the cleared flag makes it return at once.
  SelectObject(nullptr);
}

bool TextInput::CanType() const {
  return isInteractable && CanvasGroup::IsInteractable(GetObject());
}

void TextInput::Select() {
  if (CanType()) SelectObject(&GetObject());
}

void TextInput::OnSelect() {
  // The order matters: a field that cannot be typed in must not become selected, and a second call
  // must not create more marks.
  if (!CanType() || std::exchange(isSelected, true)) return;
  caret = anchor = static_cast<std::uint32_t>(text.size());
  marks = &CaretOverlay::Create(*label);
  Show();
  Engine::Instance().GetHost().StartTextInput(GetScreenRect());
  selected();
}

void TextInput::OnDeselect() {
  // The flag is cleared first, because Show uses it to fit the label again and move it back to its
  // place. The unfinished composition is dropped, not inserted.
  if (!std::exchange(isSelected, false)) return;
  Engine::Instance().GetHost().StopTextInput();
  composition.clear();
  if (marks) Destroy(&marks->GetObject());
  Show();
  deselected();
  editEnded(std::string(text));
}

void TextInput::OnPointerDown(PointerEvent& event) {
  Select();
  if (isSelected) MoveCaret(FindOffset(event.position), false);
}

void TextInput::OnDrag(PointerEvent& event) {
  // Pressing sets both ends of the selection, dragging moves only the caret and leaves the anchor
  // where the press was.
  if (isSelected) MoveCaret(FindOffset(event.position), true);
}

void TextInput::OnUpdate() {
  if (!isSelected) return;
  if (composition != Input::GetComposition()) {
    composition = Input::GetComposition();
    Show();
  }
  const std::string typed = Input::GetTypedText();
  std::size_t done = 0;
  // Inserts the typed text up to an offset, so that text and keys take effect in the order they
  // were typed. With "abc" and Left after two characters, "ab" is inserted, the caret moves back
  // and "c" makes it "acb". A key may deselect the field, after which the rest is discarded.
  const auto insertUpTo = [&](std::size_t end) {
    if (isSelected && done < end) Insert(std::string_view(typed).substr(done, end - done));
    done = end;
  };
  for (const KeyPress& key : std::vector<KeyPress>(Input::GetKeys())) {
    insertUpTo(key.typedBefore);
    // During a composition, keys such as Backspace must not change the text around it.
    if (isSelected && composition.empty()) HandleKey(key);
  }
  insertUpTo(typed.size());
}

void TextInput::HandleKey(const KeyPress& key) {
  const auto erase = [&](int step) {
    // Without a selection, selects the neighbouring character first; Insert then removes it. In
    // "abc" with the caret at 2, Backspace sets the anchor to 1 and "b" goes. At either end of the
    // text nothing is selected and nothing changes.
    if (caret == anchor) anchor = FindNeighbour(step);
    Insert("");
  };
  switch (key.key) {
    case Key::Back:
      return SelectObject(nullptr);
    case Key::Enter:
      return grows && key.isShift ? Insert("\n") : Submit();
    case Key::Backspace:
      return erase(-1);
    case Key::Delete:
      return erase(1);
    case Key::Left:
      return MoveCaret(FindNeighbour(-1), key.isShift);
    case Key::Right:
      return MoveCaret(FindNeighbour(1), key.isShift);
    case Key::Up:
      return MoveCaret(FindOnLine(-1), key.isShift);
    case Key::Down:
      return MoveCaret(FindOnLine(1), key.isShift);
    case Key::Home:
      return MoveCaret(FindLineEnd(false), key.isShift);
    case Key::End:
      return MoveCaret(FindLineEnd(true), key.isShift);
    case Key::SelectAll:
      anchor = 0;
      return MoveCaret(static_cast<std::uint32_t>(text.size()), true);
    case Key::Copy:
    case Key::Cut:
      // Without a selection, the clipboard keeps its content.
      if (caret == anchor) return;
      Engine::Instance().GetHost().SetClipboard(std::string(GetSelection()));
      if (key.key == Key::Cut) Insert("");
      return;
    case Key::Paste:
      return Insert(Engine::Instance().GetHost().GetClipboard());
    case Key::Tab:
      return;
  }
}

void TextInput::Submit() {
  submitted(std::string(text));
  // The handler may already have deselected the field, so the flag is checked again. A growing
  // field stays selected.
  if (!grows && isSelected) SelectObject(nullptr);
}

void TextInput::MoveCaret(std::uint32_t offset, bool keepsSelection) {
  caret = offset;
  if (!keepsSelection) anchor = caret;
  Show();
}

// Returns the offset one character before or after the caret. A joined emoji counts as one
// character.
std::uint32_t TextInput::FindNeighbour(int step) const {
  // The label's offsets equal those in `text` only without a composition, which OnUpdate ensures
  // before it handles keys. The start values cover a caret at either end.
  const auto& characters = label->GetLayout().GetCharacters();
  std::uint32_t before = 0, after = static_cast<std::uint32_t>(text.size());
  for (const TextCharacter& character : characters) {
    if (character.start < caret) before = character.start;
    if (character.start > caret) after = std::min(after, character.start);
  }
  return step < 0 ? before : after;
}

std::uint32_t TextInput::FindOnLine(int step) const {
  const TextLayout& layout = label->GetLayout();
  const CaretPlace place = layout.GetCaret(caret);
  const int line = place.line + step;
  if (line < 0) return 0;
  if (line >= label->GetLineCount()) return static_cast<std::uint32_t>(text.size());
  const TextLine& other = layout.GetLines()[line];
  // Aims at the middle of the other line at the caret's current x.
  return layout.FindOffset({place.x, other.bottom + other.height / 2});
}

std::uint32_t TextInput::FindLineEnd(bool isEnd) const {
  const TextLayout& layout = label->GetLayout();
  const CaretPlace place = layout.GetCaret(caret);
  // A point infinitely far to the side, in effect, makes FindOffset settle on the end of the
  // caret's line.
  const float x = std::numeric_limits<float>::max();
  return layout.FindOffset({isEnd ? x : -x, place.bottom + place.height / 2});
}

std::uint32_t TextInput::FindOffset(Vector2 screenPoint) const {
  const Canvas* canvas = label->GetCanvas();
  const auto point =
      ScreenToLocal(label->GetRect(), canvas ? canvas->GetCamera() : nullptr, screenPoint);
  // If the point cannot be mapped to the label, the caret stays where it is.
  return point ? label->GetLayout().FindOffset(*point) : caret;
}

std::string_view TextInput::GetSelection() const {
  const auto [start, end] = std::minmax(caret, anchor);
  return std::string_view(text).substr(start, end - start);
}

std::string TextInput::Filter(std::string_view value) const {
  std::string kept;
  for (const char c : value) {
    // The cast keeps the bytes of UTF-8 characters, which are negative where char is signed and
    // would look like control characters.
    const bool isControl = static_cast<unsigned char>(c) < 0x20 || c == 0x7F;
    if (isControl && !(grows && c == '\n')) continue;
    if (content == InputContent::Digits && !IsDigit(c)) continue;
    kept += c;
  }
  return kept;
}

void TextInput::Insert(std::string_view value) {
  std::string inserted = Filter(value);
  const auto [start, end] = std::minmax(caret, anchor);
  std::string changed = text;
  changed.erase(start, end - start);
  // Counts after the selection is gone, so replaced text makes room. With limit 5, replacing "cd"
  // in "abcd" by "wxyz" leaves room for 3 and gives "abwxy".
  if (limit > 0) inserted.resize(TakeUtf16(inserted, limit - CountUtf16(changed)).size());
  changed.insert(start, inserted);
  // Set before Change, because Show inserts the composition at the caret of the new text. The
  // length is in bytes, unlike the limit, which counts UTF-16 units.
  caret = anchor = start + static_cast<std::uint32_t>(inserted.size());
  Change(std::move(changed));
}

void TextInput::SetTextWithoutEvent(std::string_view value) {
  text = Filter(value);
  if (limit > 0) text.resize(TakeUtf16(text, limit).size());
  caret = anchor = static_cast<std::uint32_t>(text.size());
  if (label) Show();
}

void TextInput::SetText(std::string_view value) {
  const std::string before = text;
  SetTextWithoutEvent(value);
  // Compares the filtered result, so setting "1a2" in a digits field that holds "12" sends no
  // event.
  if (text != before) valueChanged(std::string(text));
}

void TextInput::Change(std::string value) {
  // Compares the old value, which exchange returns, with the new content of `text`. The label is
  // updated before the event, and handlers get a copy because they may change `text`.
  const bool isNew = std::exchange(text, std::move(value)) != text;
  Show();
  if (isNew) valueChanged(std::string(text));
}

void TextInput::Show() {
  std::string shown = text;
  // The composition is only displayed, never stored in `text`. With "ab", caret 1 and composition
  // "xy", the label shows "axyb", 1 to 3 is marked as composed and the caret is drawn at 3.
  shown.insert(caret, composition);
  if (hint) hint->GetObject().SetActive(shown.empty());
  label->SetText(shown);
  // A selected field scrolls a long text instead of shrinking it.
  label->SetFits(!isSelected);
  // Grows first, because the height may affect which part of the text is in view.
  if (grows) Grow();
  KeepCaretInView();
  if (!isSelected || !marks) return;
  const auto [start, end] = std::minmax(caret, anchor);
  const auto composed = static_cast<std::uint32_t>(composition.size());
  // The selection is hidden during a composition, since its offsets refer to the text without it.
  marks->Show({.selectionStart = start,
               .selectionEnd = composed ? start : end,
               .composedStart = caret,
               .composedEnd = caret + composed,
               .caret = caret + composed});
}

void TextInput::Grow() {
  const float lines = label->GetPreferredSize(label->GetRect().GetWidth()).y;
  // The height beyond one line: at size 20 and line height 1.2, a preferred height of 72 gives 72
  // - 24 = 48. A field of 60 grows to 108, or to 100 if that is the maximum. The inner max keeps
  // the upper bound from falling below the lower one, which clamp requires.
  const float more = lines - label->GetSize() * label->GetLineHeight();
  GetRect().SetHeight(
      std::clamp(lowestHeight + more, lowestHeight, std::max(maxHeight, lowestHeight)));
}

// Moves a text that is too long for the field, so that the caret is visible.
void TextInput::KeepCaretInView() {
  RectTransform& rect = label->GetRect();
  if (!isSelected) return rect.SetAnchoredPosition(labelPlace);
  const Rect view = rect.GetLocalRect();
  const auto offset = static_cast<std::uint32_t>(caret + composition.size());
  const CaretPlace place = label->GetLayout().GetCaret(offset);
  constexpr float half = CaretOverlay::CaretWidth / 2;
  // How far a range sticks out of the view: positive past the upper end, negative below the lower
  // one, 0 inside.
  const auto outside = [](float low, float high, float from, float to) {
    return std::max(high - to, 0.0f) + std::min(low - from, 0.0f);
  };
  // The label's shift so far is added to the caret's place, so that it is compared with the view
  // at rest. If the view ends at 100 and the caret's right edge is at 131, the label moves by -31;
  // the next call finds 131 - 31 = 100 and leaves it there.
  const Vector2 moved = rect.GetAnchoredPosition() - labelPlace;
  rect.SetAnchoredPosition(
      rect.GetAnchoredPosition() -
      Vector2(
          outside(place.x + moved.x - half, place.x + moved.x + half, view.x, view.x + view.width),
          outside(place.bottom + moved.y, place.bottom + place.height + moved.y, view.y,
                  view.y + view.height)));
}

Rect TextInput::GetScreenRect() const {
  const Canvas* canvas = label->GetCanvas();
  const Camera* camera = canvas ? canvas->GetCamera() : nullptr;
  const Rect area = GetRect().GetLocalRect();
  // Maps two opposite corners to the screen, giving the host the field's area when text input
  // starts.
  const Vector2 low = LocalToScreen(GetRect(), camera, {area.x, area.y});
  const Vector2 high =
      LocalToScreen(GetRect(), camera, {area.x + area.width, area.y + area.height});
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

}  // namespace racer::engine
