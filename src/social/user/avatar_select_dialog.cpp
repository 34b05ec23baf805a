/*
 * Lets the player pick an avatar, and keeps the pick apart from the avatar in use until it is
 * confirmed. Show starts with the current avatar in selectedUrl, ItemClick changes it, and Refresh
 * compares the two to update the view. Confirming passes the pick to OnConfirm or, for the
 * player's own profile, saves it through UserMgr.
 */
#include "social/user/avatar_select_dialog.h"

#include "core/services/context.h"
#include "net/db/db.h"
#include "net/push/ws_client_events.h"
#include "social/user/user_db.h"
#include "social/user/user_mgr.h"

namespace racer::social {

using core::Context;
using engine::Bind;

RACER_COMPONENT(AvatarSelectDialogItem);
RACER_COMPONENT(AvatarSelectDialog);

void AvatarSelectDialogItem::Setup(const std::string& avatar, bool isSelected) {
  avatarUrl = avatar;
  HeadImage->SetPlayerHead(avatar);
  Select->SetActive(isSelected);
  auto* const users = Context::FindService<UserMgr>();
  // Without a UserMgr the row still works, but is not marked as new.
  if (RedDot) RedDot->SetActive(users && users->GetNewAvatarIds().contains(avatar));
}

void AvatarSelectDialog::ShowUserSetting() {
  auto* const users = Context::FindService<UserMgr>();
  if (!users) return;
  AvatarSelectCtx ctx;
  for (const auto& avatar : users->GetUserNewAvatar()) ctx.AvatarList.push_back(avatar.Avatar);
  ctx.AvatarUrl = UserMgr::GetFace(UserDB::GetSelfUserInfo().value_or(net::LocalUser()));
  ctx.OnSelect = [users](const std::string& avatar) { users->CloseNewAvatar(avatar); };
  ctx.IsOwn = true;
  core::Open<AvatarSelectDialog>(std::move(ctx));
}

void AvatarSelectDialog::Show() {
  Dialog::Show();
  selectedUrl = dialogContext.AvatarUrl;
  list->bind = Bind<&AvatarSelectDialog::ShowRow>(this);
  list->SetCount(static_cast<int>(dialogContext.AvatarList.size()));
  Refresh();
}

void AvatarSelectDialog::ShowRow(engine::SceneObject& row, int index) {
  const std::string& avatar = dialogContext.AvatarList.at(index);
  row.Require<AvatarSelectDialogItem>().Setup(avatar, avatar == selectedUrl);
}

void AvatarSelectDialog::Refresh() {
  // With a in use, a click on b shows the confirm button, and a click back on a hides it, since
  // there is nothing to change.
  const bool isInUse = selectedUrl == dialogContext.AvatarUrl;
  if (usingText) usingText->SetActive(isInUse);
  confirmBtn->SetActive(!isInUse);
  list->Refresh();
}

void AvatarSelectDialog::ItemClick(engine::Ref<AvatarSelectDialogItem> item) {
  selectedUrl = item->GetAvatar();
  if (dialogContext.OnSelect) dialogContext.OnSelect(selectedUrl);
  if (auto* const users = Context::FindService<UserMgr>()) users->RemoveRedDot(selectedUrl);
  Refresh();
}

void AvatarSelectDialog::ConfirmBtnClick() {
  if (dialogContext.IsOwn) return Save();
  Close();
  if (dialogContext.OnConfirm) dialogContext.OnConfirm(selectedUrl);
}

void AvatarSelectDialog::Save() {
  saving.Order(
      *this, net::WsClientEvents::UserProfile,
      [this] { return Context::Services<UserMgr>().ModifyUserAvatar(selectedUrl); },
      net::DB::Watch([wanted = selectedUrl] {
        // Compares with a copy of the pick, so that a click on another avatar during the save does
        // not change what is awaited.
        const auto self = UserDB::GetSelfUserInfo();
        return self && self->FaceURL == wanted;
      }),
      [this](bool isDone) {
        // After a failure the dialog stays open with the pick, and the player can confirm again.
        if (isDone) Close();
      });
}

}  // namespace racer::social
