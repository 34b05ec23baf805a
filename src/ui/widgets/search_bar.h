#pragma once

#include <functional>

#include "engine/text/text_input.h"
#include "ui/widgets/animated_button.h"

namespace racer::ui {

// A field for a search with its two buttons: one starts it, the other empties the field. An emptied
// field ends the search. The template "Controls/SearchBar" has all of it.
class SearchBar : public engine::Component {
 public:
  std::function<void(const std::string& text)> onSearchAction;
  std::function<void()> onCancelAction;

  void Init();
  // Empties the field without a word to onCancelAction.
  void Clear();
  // Ends a search whose text still stands in the field.
  void CallCancelAction();

  void OnSearchClick();
  void OnCancelSearchClick() { inputGuildNameField->SetText(""); }

 private:
  void OnValueChanged(const std::string& text);

  engine::Ref<engine::TextInput> inputGuildNameField;
  engine::Ref<engine::SceneObject> cancelSearchButton;
  engine::Ref<AnimatedButton> searchButton;
  bool searchOperation = false;  // a search was started
  bool cancelNeedCallAction = true;

  BOOST_DESCRIBE_CLASS(SearchBar, (Component), (OnSearchClick, OnCancelSearchClick), (),
                       (inputGuildNameField, cancelSearchButton, searchButton))
};

}  // namespace racer::ui
