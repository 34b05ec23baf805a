#pragma once

#include <string>
#include <vector>

#include "engine/data/template_event.h"
#include "engine/text/text.h"
#include "engine/ui/pointer_events.h"
#include "engine/ui/popup.h"

namespace racer::engine {

// A choice from a list that opens on a tap. `list` is shown while it is open. `option`, in a layout
// group inside the list, is the template of an entry and has a Text.
class Dropdown : public Component, public PointerClickHandler, public Popup {
 public:
  bool interactable = true;
  TemplateEvent<int> changed;
  Ref<Text> caption;
  Ref<SceneObject> list, option;

  const std::vector<std::string>& GetOptions() const { return options; }
  void SetOptions(std::vector<std::string> value);

  int GetValue() const { return value; }
  void SetValue(int newValue);
  void SetValueWithoutNotify(int newValue);

  bool IsOpen() const { return list && list->IsActive(); }
  void Open();
  void Close();
  bool IsPopupOpen() const override { return IsOpen(); }
  void ClosePopup() override { Close(); }

  void OnCreated() override;
  void OnPointerClick(PointerEvent& event) override;
  void OnDisabled() override { Close(); }
  void OnUpdate() override;

 private:
  std::vector<std::string> options;
  std::vector<Ref<SceneObject>> lines;
  int value = 0;

  BOOST_DESCRIBE_CLASS(Dropdown, (Component), (interactable, changed, caption, list, option), (),
                       (options, value))
};

}  // namespace racer::engine
