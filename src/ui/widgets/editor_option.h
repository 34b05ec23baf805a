#pragma once

#include <functional>
#include <string>

#include "engine/data/template_event.h"
#include "engine/scene/scene_object.h"
#include "ui/pools/instantiate_pool.h"

// Widgets for settings with a few options, such as the settings of a clan.
namespace racer::ui {

// An option. A mark shows that it is selected, and its button calls OnClickEvent.
class EditorOption : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> selectMark;

  void SetClickEvent(std::function<void()> value) { onClick = std::move(value); }
  void SetOptionState(bool active);
  void OnClickEvent();

 private:
  std::function<void()> onClick;

  BOOST_DESCRIBE_CLASS(EditorOption, (Component), (selectMark, OnClickEvent), (), ())
};

// An option that represents an id. Screens derive their own class and set the text in Setup.
class InternalEditorOption : public EditorOption {
 public:
  std::function<std::string(int id)> onSetup;  // returns the text for the id; may be null

  virtual void Setup(int id) = 0;

 private:
  BOOST_DESCRIBE_CLASS(InternalEditorOption, (EditorOption), (), (), ())
};

// Manages the selection among its options. The value is the index of the selected option, or -1.
// With multiSelect it is a mask with one bit per index.
class EditorOptionGroup : public engine::Component {
 public:
  bool multiSelect = false;
  engine::TemplateEvent<int> onValueChanged;

  void Register(std::vector<EditorOption*> newOptions, int initValue);
  void Select(int index);
  void Refresh(int value);
  void Clear(bool muted);

 private:
  void ShowSelection();

  std::vector<engine::Ref<EditorOption>> options;
  int selectValue = -1;

  BOOST_DESCRIBE_CLASS(EditorOptionGroup, (Component), (multiSelect, onValueChanged), (), ())
};

// Creates an option for each id. Its values are ids or, with multiSelect, masks of indices.
class InternalEditorPanel : public engine::Component {
 public:
  engine::Ref<EditorOptionGroup> optionGroup;
  engine::Ref<engine::SceneObject> container;
  engine::Ref<InternalEditorOption> optionTemplate;

  // Sets the function for the texts of the options. Takes effect with the next Setup.
  void SetCallback(std::function<std::string(int id)> value) { setUpCallBack = std::move(value); }
  void Setup(std::vector<int> ids, int value, std::function<void(int value)> onSelect);
  void Refresh(int value) { optionGroup->Refresh(ConvertOptionValue(value)); }
  void Clear(bool muted) { optionGroup->Clear(muted); }

 private:
  int ConvertOptionValue(int value) const;
  void OnSelectValueChanged(int selectValue);

  std::vector<int> options;
  std::optional<InstantiatePool<InternalEditorOption>> optionPool;
  std::function<std::string(int id)> setUpCallBack;
  std::function<void(int value)> onSelect;

  BOOST_DESCRIBE_CLASS(InternalEditorPanel, (Component), (optionGroup, container, optionTemplate),
                       (), ())
};

}  // namespace racer::ui
