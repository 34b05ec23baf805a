/*
 * Connects a row of options to a value: a click on an option changes the value of its group, which
 * updates the marks and raises onValueChanged. The panel builds the options from ids and
 * translates between ids, which its caller uses, and indices, which the group uses. Setup has to
 * run before the panel's other calls can map ids.
 */
#include "ui/widgets/editor_option.h"

namespace racer::ui {

RACER_COMPONENT(EditorOption);
RACER_COMPONENT(EditorOptionGroup);
RACER_COMPONENT(InternalEditorPanel);

void EditorOption::SetOptionState(bool active) {
  if (selectMark) selectMark->SetActive(active);
}

void EditorOption::OnClickEvent() {
  if (onClick) onClick();
}

void EditorOptionGroup::Register(std::vector<EditorOption*> newOptions, int initValue) {
  options.assign(newOptions.begin(), newOptions.end());
  for (int i = 0; i < std::ssize(options); ++i) {
    options[i]->SetClickEvent([this, i] { Select(i); });
  }
  selectValue = initValue;
  ShowSelection();
}

void EditorOptionGroup::Select(int index) {
  // With multiSelect, flips the bit of the option: value 5 (binary 101) becomes 7 after Select(1)
  // and 4 after Select(0).
  Refresh(multiSelect ? selectValue ^ 1 << index % 32 : index);
}

void EditorOptionGroup::Refresh(int value) {
  selectValue = value;
  ShowSelection();
  onValueChanged(selectValue);
}

void EditorOptionGroup::Clear(bool muted) {
  selectValue = 0;
  for (const engine::Ref<EditorOption>& option : options) option->SetOptionState(false);
  if (!muted) onValueChanged(0);
}

void EditorOptionGroup::ShowSelection() {
  for (int i = 0; i < std::ssize(options); ++i) {
    options[i]->SetOptionState(multiSelect ? selectValue >> i % 32 & 1 : selectValue == i);
  }
}

void InternalEditorPanel::Setup(std::vector<int> ids, int value,
                                std::function<void(int value)> newOnSelect) {
  options = std::move(ids);
  onSelect = std::move(newOnSelect);
  if (!optionPool) optionPool.emplace(optionTemplate);
  const std::vector<InternalEditorOption*> built =
      optionPool->InstantiateAll(static_cast<int>(options.size()), *container);
  for (std::size_t i = 0; i < built.size(); ++i) {
    // Set before Setup, so that a derived Setup can already use it.
    built[i]->onSetup = setUpCallBack;
    built[i]->Setup(options[i]);
  }
  const auto handler = engine::Bind<&InternalEditorPanel::OnSelectValueChanged>(this);
  // Setup can run again on the same panel. Removing the handler first keeps a single subscription.
  optionGroup->onValueChanged -= handler;
  optionGroup->onValueChanged += handler;
  optionGroup->Register({built.begin(), built.end()}, ConvertOptionValue(value));
}

int InternalEditorPanel::ConvertOptionValue(int value) const {
  if (optionGroup->multiSelect) return value;
  const auto found = std::ranges::find(options, value);
  // For ids 7, 9 and 12, the value 9 gives index 1. An unknown id gives -1, which marks no option
  // and is not reported to onSelect.
  return found == options.end() ? -1 : static_cast<int>(found - options.begin());
}

void InternalEditorPanel::OnSelectValueChanged(int selectValue) {
  if (optionGroup->multiSelect) {
    onSelect(selectValue);
  } else if (selectValue >= 0 && selectValue < std::ssize(options)) {
    onSelect(options[selectValue]);
  }
}

}  // namespace racer::ui
