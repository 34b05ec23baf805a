/*
 * Opens a conversation in a dialog: ChatDialog::Show turns its context into a ChatPanelVM, and
 * ChatPanel::Enter draws the header and starts the ChatField.
 */
#include "social/chat/chat_dialog.h"

#include "social/base/social_helper.h"
#include "social/groups/group_db.h"
#include "social/user/user_db.h"

namespace racer::social {

RACER_COMPONENT(ChatPanel);
RACER_COMPONENT(ChatDialog);

void ChatPanel::Enter(const ChatPanelVM& viewModel) {
  const bool isSingle = viewModel.SessionType == ChatConst::SingleChatType;
  userHead->GetObject().SetActive(isSingle);
  groupHead->GetObject().SetActive(!isSingle);
  if (isSingle) {
    userHead->Setup(viewModel.SourceId);
    userName->Setup(viewModel.SourceId);
  } else {
    const auto group = GroupDB::GetJoinedGroup(viewModel.SourceId);
    if (group) groupHead->Setup(group->FaceURL);
    // The title comes from the caller, so the name appears even if the group isn't found.
    userName->SetNameText(viewModel.Title);
  }
  chatField->Enter(viewModel.SourceId, viewModel.SessionType,
                   UserDB::GetUserInfo(SocialHelper::UserId()));
}

void ChatDialog::Show() {
  Dialog::Show();
  const ChatDialogCtx& chat = dialogContext;
  chatPanel->Enter(
      {chat.Title, chat.Receiver.empty() ? chat.GroupId : chat.Receiver, chat.SessionType});
  // Chats without a GroupId have no membership to watch.
  if (!chat.GroupId.empty()) membershipGuard.Begin(chat.GroupId, [this] { Close(); });
}

void ChatDialog::OnBackClick() {
  // Clears the field first, so that it belongs to no conversation once the dialog is left.
  chatPanel->Leave();
  BackBtnClick();
}

}  // namespace racer::social
