#pragma once

#include "core/dialog/dialog.h"
#include "engine/task/task.h"
#include "engine/text/text_input.h"
#include "net/ws/pb.h"
#include "social/user/user_db.h"

namespace racer::launch {

// Asks for the player's new name and waits until the server has taken it.
class SettingRenameDialog : public core::Dialog<> {
 public:
  static constexpr const char* dialogKey = "SettingRenameDialog";
  static constexpr int MinLen = 4, MaxLen = 12;  // characters beyond ASCII count twice
  static constexpr float AnswerTime = 10;        // seconds that the server has
  static void ShowDialog() { core::DialogUtil::ShowDialog(dialogKey); }

  void OnCreated() override;
  void OnDestroyed() override;
  void Show() override;

  void OnEndEdit(const std::string& input) { ShowName = input; }
  void ContinueClick();

 private:
  void OnUserInfoUpdate(const social::EventUserInfoUpdate& event);
  void OnPush(const pb::GeneralMsgData& record);
  void OnNetworkError(const std::string&) { Fail(); }
  bool IsAllowed() const;
  void Fail();
  void EndWaiting();
  void RenameOk();

  engine::Ref<engine::TextInput> InputFieldCom;
  std::string ShowName;
  engine::TaskId waiting = 0;

  BOOST_DESCRIBE_CLASS(SettingRenameDialog, (Dialog<>), (OnEndEdit, ContinueClick), (),
                       (InputFieldCom))
};

}  // namespace racer::launch
