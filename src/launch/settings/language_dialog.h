#pragma once

#include "core/dialog/dialog.h"
#include "core/dialog/launch_screens.h"
#include "engine/text/text.h"
#include "engine/ui/shape.h"
#include "engine/widgets/list_view.h"

namespace racer::launch {

// A language in the list, under its own name, such as "Deutsch".
class LanguageDialogItem : public engine::Component {
 public:
  void Setup(const std::string& code, bool isSelected);
  const std::string& GetCode() const { return languageCode; }
  // Returns the language's own name, or the code if the language is unknown.
  static std::string GetDisplayText(const std::string& code);

 private:
  engine::Ref<engine::Shape> image;
  engine::Ref<engine::Text> Ttext;
  std::vector<std::string> styles;  // the background's styles: selected, not selected
  std::string languageCode;

  BOOST_DESCRIBE_CLASS(LanguageDialogItem, (Component), (), (), (image, Ttext, styles))
};

// Lets the player choose a language, for the game or for something else, such as translations.
class LanguageDialog : public core::Dialog<LanguageDialogContext> {
 public:
  // Opens the dialog for the game's language.
  static void ShowSettingDialog();

  void Show() override;
  void ItemClick(engine::Ref<LanguageDialogItem> item);

 private:
  void ShowRow(engine::SceneObject& row, int index);

  engine::Ref<engine::ListView> list;

  BOOST_DESCRIBE_CLASS(LanguageDialog, (Dialog<LanguageDialogContext>), (ItemClick), (), (list))
};

}  // namespace racer::launch
