/*
 * Declares a dialog that keeps a name string next to a name text and an input field; ContinueClick
 * and the two widget references are described for reflection, while nowName is left out.
 */
#pragma once

#include "core/dialog/dialog.h"
#include "home/dialogs/dialogs_screens.h"

namespace racer::engine {
class Text;
class TextInput;
}  // namespace racer::engine

namespace racer::home {

class AthleteRenameDialog : public core::Dialog<AthleteRenameDialogContext> {
 public:
  void Show() override;
  void ContinueClick();

 private:
  engine::Ref<engine::Text> AthleteNameText;
  engine::Ref<engine::TextInput> InputFieldCom;
  std::string nowName;

  BOOST_DESCRIBE_CLASS(AthleteRenameDialog, (Dialog<AthleteRenameDialogContext>), (ContinueClick),
                       (), (AthleteNameText, InputFieldCom))
};

}  // namespace racer::home
