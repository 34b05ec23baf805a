#pragma once

#include "core/dialog/dialog.h"
#include "engine/text/text.h"
#include "engine/text/text_input.h"
#include "social/clan/clan_screens.h"

namespace racer::social {

// Asks for a name. While the player types, characters that names may not contain are removed.
class EditorNameDialog : public core::Dialog<EditorNameContext> {
 public:
  void Show() override;
  void CheckInputText(const std::string& text);
  void OnConfirmClick();

 private:
  engine::Ref<engine::Text> titleText, tipsText;
  engine::Ref<engine::TextInput> inputField;

  BOOST_DESCRIBE_CLASS(EditorNameDialog, (Dialog<EditorNameContext>),
                       (CheckInputText, OnConfirmClick), (), (titleText, tipsText, inputField))
};

}  // namespace racer::social
