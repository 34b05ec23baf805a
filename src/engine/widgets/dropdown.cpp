/*
 * Lets the player pick one of several texts from a list that is built anew each time it opens.
 * Open copies the `option` object once per entry and gives each copy its number; a click on a copy
 * closes the list and passes that number to SetValue. Close destroys the copies, so nothing may
 * rely on them between openings.
 */
#include "engine/widgets/dropdown.h"

#include "engine/data/templates.h"
#include "engine/input/input.h"
#include "engine/scene/copy.h"
#include "engine/ui/canvas_group.h"

namespace racer::engine {

RACER_COMPONENT(Dropdown);

namespace {

class DropdownOption : public Component, public PointerClickHandler {
 public:
  Ref<Dropdown> owner;
  int number = 0;

  void OnPointerClick(PointerEvent&) override {
    // Keeps its own reference, because Close destroys the line that carries this component and its
    // `owner`.
    const Ref<Dropdown> dropdown = owner;
    dropdown->Close();
    dropdown->SetValue(number);
  }
};

}  // namespace

void Dropdown::OnCreated() {
  if (option) option->SetActive(false);
  if (list) list->SetActive(false);
  SetValueWithoutNotify(value);
}

void Dropdown::SetOptions(std::vector<std::string> newOptions) {
  options = std::move(newOptions);
  // Open lines carry the numbers of the old options, so they have to go.
  Close();
  SetValueWithoutNotify(value);
}

void Dropdown::SetValueWithoutNotify(int newValue) {
  // With three options, 7 becomes 2. Without options the upper bound is 0, so the value is 0 and
  // the caption empty.
  value = std::clamp(newValue, 0, std::max<int>(std::ssize(options) - 1, 0));
  if (caption) caption->SetText(options.empty() ? std::string() : options[value]);
}

void Dropdown::SetValue(int newValue) {
  const int earlier = value;
  SetValueWithoutNotify(newValue);
  if (value != earlier) changed.Raise(value);
}

void Dropdown::Open() {
  if (IsOpen() || !list || !option) return;
  for (int i = 0; i < std::ssize(options); ++i) {
    SceneObject& line = Instantiate(*option, option->GetParent());
    if (auto* text = line.GetComponentInChildren<Text>(true)) text->SetText(options[i]);
    auto& choice = line.AddComponent<DropdownOption>();
    choice.owner = this;
    choice.number = i;
    line.SetActive(true);
    lines.push_back(&line);
  }
  list->SetActive(true);
}

void Dropdown::Close() {
  if (list) list->SetActive(false);
  for (const Ref<SceneObject>& line : lines) Destroy(line);
  lines.clear();
}

void Dropdown::OnPointerClick(PointerEvent&) {
  if (!interactable || !CanvasGroup::IsInteractable(GetObject())) return;
  IsOpen() ? Close() : Open();
}

// A touch outside closes the list.
void Dropdown::OnUpdate() {
  if (!IsOpen() || !Input::WasPressed()) return;
  const SceneObject* touched = FindUppermostTouched(Input::GetPosition());
  if (!touched || !touched->IsDescendantOf(GetObject())) Close();
}

}  // namespace racer::engine
