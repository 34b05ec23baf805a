#pragma once

#include "athletes/roster/athlete_screens.h"
#include "core/dialog/dialog.h"
#include "core/events/auto_refresh.h"
#include "net/push/awaited_answer.h"

namespace racer::engine {
class Text;
class TextInput;
}  // namespace racer::engine

namespace racer::athletes {

class AthleteRenameDialog : public core::Dialog<AthleteRenameDialogContext> {
 public:
  void Show() override;
  void ContinueClick();

 private:
  void ShowName();

  engine::Ref<engine::Text> AthleteNameText;
  engine::Ref<engine::TextInput> InputFieldCom;
  std::string nowName;
  net::AwaitedAnswer renaming;
  core::AutoRefresh refresh;

  BOOST_DESCRIBE_CLASS(AthleteRenameDialog, (Dialog<AthleteRenameDialogContext>), (ContinueClick),
                       (), (AthleteNameText, InputFieldCom))
};

}  // namespace racer::athletes
