#pragma once

#include <functional>

#include "engine/text/text_input.h"
#include "ui/widgets/animated_button.h"

namespace racer::ui {

// A search field with two buttons, which start the search and clear the field. Clearing the field
// ends the search. Template: Controls/SearchBar.
class SearchBar : public engine::Component {
 public:
  std::function<void(const std::string& text)> onSearchAction;
  std::function<void()> onCancelAction;

  void Init();
  bool IsEmpty() const { return inputGuildNameField->GetText().empty(); }
  // Clears the field without calling onCancelAction.
  void Clear();
  // Ends the search without clearing the field.
  void CallCancelAction();

  void OnSearchClick();
  void OnCancelSearchClick() { inputGuildNameField->SetText(""); }

 private:
  void OnValueChanged(const std::string& text);

  engine::Ref<engine::TextInput> inputGuildNameField;
  engine::Ref<engine::SceneObject> cancelSearchButton;
  engine::Ref<AnimatedButton> searchButton;
  bool searchOperation = false;  // whether a search is active
  bool cancelNeedCallAction = true;

  BOOST_DESCRIBE_CLASS(SearchBar, (Component), (OnSearchClick, OnCancelSearchClick), (),
                       (inputGuildNameField, cancelSearchButton, searchButton))
};

}  // namespace racer::ui
