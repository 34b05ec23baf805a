#pragma once

#include "engine/data/template_event.h"
#include "engine/text/text.h"
#include "engine/ui/pointer_events.h"

namespace racer::engine {

class CaretOverlay;
struct KeyPress;

enum class InputContent { Any, Digits };
BOOST_DESCRIBE_ENUM(InputContent, Any, Digits)

// A text field. Put it on the field's object, with two texts below it in a mask: `label` shows the
// input, and `hint` is shown while the field is empty:
//   <TextInput limit="12" submitted="OnConfirm"/>
//   <Object name="view" rect="stretch 44,0,44,0"> <Mask/>
//     <Object name="label" rect="stretch"><Text style="body" alignment="Left"/></Object>
//     <Object name="hint" rect="stretch">
//       <Text style="body" face="inkSoft" alignment="Left"/>
//     </Object>
//   </Object>
class TextInput : public Component,
                  public PointerDownHandler,
                  public DragHandler,
                  public SelectHandler {
 public:
  const std::string& GetText() const { return text; }
  // Raises valueChanged if the text changes, as typing does.
  void SetText(std::string_view value);
  void SetTextWithoutEvent(std::string_view value);

  bool isInteractable = true;
  int limit = 0;  // in UTF-16 units; 0 for no limit
  InputContent content = InputContent::Any;
  // Accepts several lines and grows with them, up to maxHeight. Shift+Enter starts a new line.
  bool grows = false;
  float maxHeight = 400;

  TemplateEvent<const std::string&> valueChanged;
  TemplateEvent<const std::string&> submitted;  // raised by Enter
  TemplateEvent<const std::string&> editEnded;  // raised whenever the field is deselected
  TemplateEvent<> selected, deselected;

  // Selects the field for typing, as a touch does.
  void Select();
  bool IsSelected() const { return isSelected; }

  void OnPointerDown(PointerEvent& event) override;
  void OnDrag(PointerEvent& event) override;
  void OnSelect() override;
  void OnDeselect() override;
  void OnCreated() override;
  void OnDisabled() override;
  void OnUpdate() override;

 private:
  bool CanType() const;
  void HandleKey(const KeyPress& key);
  void MoveCaret(std::uint32_t offset, bool keepsSelection);
  std::uint32_t FindNeighbour(int step) const;
  std::uint32_t FindOnLine(int step) const;
  std::uint32_t FindLineEnd(bool isEnd) const;
  std::uint32_t FindOffset(Vector2 screenPoint) const;

  std::string_view GetSelection() const;
  // Replaces the selection with the value, as far as `content` and `limit` allow.
  void Insert(std::string_view value);
  void Submit();
  std::string Filter(std::string_view value) const;
  void Change(std::string value);

  void Show();
  void Grow();
  void KeepCaretInView();
  Rect GetScreenRect() const;

  std::string text;
  Ref<Text> label, hint;
  Ref<CaretOverlay> marks;
  std::uint32_t caret = 0, anchor = 0;  // the selection is between them
  std::string composition;              // text that an input method is composing
  float lowestHeight = 0;
  Vector2 labelPlace{0};
  bool isSelected = false;

  BOOST_DESCRIBE_CLASS(TextInput, (Component),
                       (isInteractable, limit, content, grows, maxHeight, valueChanged, submitted,
                        editEnded, selected, deselected),
                       (), (text, label, hint))
};

}  // namespace racer::engine
