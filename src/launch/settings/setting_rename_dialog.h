#pragma once

#include "core/dialog/dialog.h"
#include "engine/text/text_input.h"
#include "net/push/awaited_answer.h"
#include "social/user/user_db.h"

namespace racer::launch {

// Asks for the player's new name and waits until the server has accepted it.
class SettingRenameDialog : public core::Dialog<> {
 public:
  void OnCreated() override;
  void OnDestroyed() override;
  void Show() override;

  void OnEndEdit(const std::string& input) { ShowName = input; }
  void ContinueClick();

 private:
  void OnUserInfoUpdate(const social::EventUserInfoUpdate&);

  engine::Ref<engine::TextInput> InputFieldCom;
  std::string ShowName, formerName;
  net::AwaitedAnswer answer;

  BOOST_DESCRIBE_CLASS(SettingRenameDialog, (Dialog<>), (OnEndEdit, ContinueClick), (),
                       (InputFieldCom))
};

}  // namespace racer::launch
