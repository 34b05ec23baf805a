/*
 * Keeps the buttons in step with the text and tracks whether a search is active. Emptying the
 * field by any route arrives in OnValueChanged, which ends the search. Init must run first to
 * subscribe.
 */
#include "ui/widgets/search_bar.h"

namespace racer::ui {

RACER_COMPONENT(SearchBar);

void SearchBar::Init() {
  searchButton->SetInteractable(false);
  cancelSearchButton->SetActive(false);
  const auto listener = engine::Bind<&SearchBar::OnValueChanged>(this);
  inputGuildNameField->valueChanged -= listener;
  inputGuildNameField->valueChanged += listener;
}

void SearchBar::OnValueChanged(const std::string& text) {
  searchButton->SetInteractable(!text.empty());
  cancelSearchButton->SetActive(!text.empty());
  if (text.empty()) CallCancelAction();
}

void SearchBar::CallCancelAction() {
  // Ends a search only once. Emptying the field without a search calls nothing.
  if (!std::exchange(searchOperation, false)) return;
  if (cancelNeedCallAction && onCancelAction) onCancelAction();
}

void SearchBar::Clear() {
  // Mutes onCancelAction while SetText triggers OnValueChanged.
  cancelNeedCallAction = false;
  inputGuildNameField->SetText("");
  cancelNeedCallAction = true;
}

// Also called when the player presses Enter.
void SearchBar::OnSearchClick() {
  const std::string text = inputGuildNameField->GetText();
  if (text.empty()) return;
  searchOperation = true;
  if (onSearchAction) onSearchAction(text);
}

}  // namespace racer::ui
