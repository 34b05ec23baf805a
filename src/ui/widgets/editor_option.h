#pragma once

#include <functional>
#include <string>

#include "engine/data/authored_event.h"
#include "engine/scene/scene_object.h"
#include "ui/pools/instantiate_pool.h"

// Settings that are chosen from a few options, such as those of a clan.
namespace racer::ui {

// One option: a mark shows that it is selected, and its button calls OnClickEvent.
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

// An option that stands for an id; screens derive theirs and write its text in Setup.
class InternalEditorOption : public EditorOption {
 public:
  std::function<std::string(int id)> onSetup;  // the text, when the panel was given any

  virtual void Setup(int id) = 0;

 private:
  BOOST_DESCRIBE_CLASS(InternalEditorOption, (EditorOption), (), (), ())
};

// Turns clicks into a selection: the position of the one selected option, -1 for none, or with
// multiSelect a mask with a bit for each position.
class EditorOptionGroup : public engine::Component {
 public:
  bool multiSelect = false;
  engine::AuthoredEvent<int> onValueChanged;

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

// Builds an option for each id and speaks of ids instead of positions. With multiSelect values are
// masks over the positions.
class InternalEditorPanel : public engine::Component {
 public:
  engine::Ref<EditorOptionGroup> optionGroup;
  engine::Ref<engine::SceneObject> container;
  engine::Ref<InternalEditorOption> optionTemplate;

  // The texts of the options; counts from the next Setup on.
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
