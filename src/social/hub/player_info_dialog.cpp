/*
 * Draws a player's card from the local databases and keeps it current while it is open. Show
 * subscribes to user, connection and friend events and then calls Query, which draws what is
 * stored and asks the server for the rest. Each later event leads back to UpdateInfoContext, which
 * rereads everything, so no event has to carry the data to the widgets. The buttons work on the
 * user ID in dialogContext.
 */
#include "social/hub/player_info_dialog.h"

#include "core/dialog/ask_to_confirm.h"
#include "core/events/event_bus.h"
#include "core/kits/string_kit.h"
#include "core/platform/reg.h"
#include "core/services/context.h"
#include "engine/data/localisation.h"
#include "net/account/login_helper.h"
#include "net/db/db.h"
#include "net/push/ws_client_events.h"
#include "progression/unlock/unlock_check.h"
#include "social/chat/chat_const.h"
#include "social/chat/chat_screens.h"
#include "social/friends/friend.h"
#include "social/user/user_db.h"
#include "social/user/user_mgr.h"
#include "ui/home/home_events.h"

namespace racer::social {

using core::Context;
using engine::Localise;

RACER_COMPONENT(PlayerInfoDialog);

void PlayerInfoDialog::Show() {
  Dialog::Show();
  Context::Services<UserMgr>().Listener.OnUserInfoQuery +=
      engine::Bind<&PlayerInfoDialog::OnUserInfoQuery>(this);
  core::Bus().Subscribe(engine::Bind<&PlayerInfoDialog::OnStateReceived>(this));
  auto& friends = Context::Services<Friend>().listener;
  refresh.Follow(*this, [this] { UpdateInfoContext(); });
  refresh.Follow(friends.OnFriendAdded);
  refresh.Follow(friends.OnFriendDeleted);
  refresh.Follow(friends.OnFriendInfoChanged);
  Query();
}

void PlayerInfoDialog::Query() {
  UpdateInfoContext();
  const std::string& userId = dialogContext.UserID;
  // The player's own card is drawn from local data alone, without a request.
  if (!net::LoginHelper::IsSelf(userId)) Context::Services<UserMgr>().QueryUserInfo(userId);
}

void PlayerInfoDialog::OnUserInfoQuery(const pb::UserInfo& userInfo) {
  // The listener reports answers for other users too, so those that do not match this card are
  // ignored.
  if (userInfo.userid() == dialogContext.UserID) UpdateInfoContext();
}

void PlayerInfoDialog::UpdateInfoContext() {
  const std::string& userId = dialogContext.UserID;
  const net::LocalUserEx extended = UserDBCache::GetUserInfoEx(userId);
  playerView->Setup(UserDB::GetUserInfo(userId));
  clanView->Setup(extended);
  levelSlider->UpdateSlider(extended.Exp);
  stageItem->Setup(extended.PvpStage);
  trophy->SetText(core::StringKit::NumberStr(extended.PvpScore));
  playerId->SetText("ID: " + userId);
  likeNum->SetText(core::StringKit::NumberStr(extended.PraiseNum));
  SetFriendView();
}

void PlayerInfoDialog::SetFriendView() {
  const std::string& userId = dialogContext.UserID;
  // False for the player's own card and also while the social module is locked; either case hides
  // the actions and the delete button.
  const bool isOther = !net::LoginHelper::IsSelf(userId) &&
                       progression::UnlockCheck::ModelUnlock(net::ModuleType::WholeSocial);
  const bool isFriend = FriendDB::IsFriend(userId);
  actions->SetActive(isOther);
  // For a stranger with the module unlocked, this group and the apply button are on, and chat and
  // delete are off. For a friend it is the reverse.
  strangerGroup->SetActive(isOther && !isFriend);
  applyBtn->SetActive(!isFriend);
  chatBtn->SetActive(isFriend);
  deleteBtn->SetActive(isOther && isFriend);
}

void PlayerInfoDialog::OnDeleteClick() {
  core::AskToConfirm(Localise("label_notice"), Localise("label_confirm_remove_friend"),
                     [card = engine::Ref<PlayerInfoDialog>(this)] {
                       // The card may be gone by the time the player confirms, so the reference is
                       // checked before use.
                       if (card) card->DeleteFriend();
                     });
}

void PlayerInfoDialog::DeleteFriend() {
  const std::string& userId = dialogContext.UserID;
  removing.Order(
      *this, net::WsClientEvents::FriendDelete,
      [&] { return Context::Services<Friend>().DeleteFriend(userId); },
      net::DB::Watch([userId] { return !FriendDB::IsFriend(userId); }),
      [this](bool isDone) {
        if (isDone) Close();
      });
}

void PlayerInfoDialog::OnClickAddFriend() {
  Context::Services<Friend>().AddFriend(dialogContext.UserID);
  Close();
}

void PlayerInfoDialog::OnChatClick() {
  // A copy, not a reference into dialogContext, because the ID is still needed after Close.
  // OnClickVisitHome does the same.
  const std::string userId = dialogContext.UserID;
  Close();
  core::Open<ChatDialog>(ChatDialogCtx{
      {}, UserDB::GetUserInfo(userId).GetDisplayName(), userId, "", ChatConst::SingleChatType});
}

void PlayerInfoDialog::OnClickVisitHome() {
  const std::string userId = dialogContext.UserID;
  Close();
  core::Bus().Publish(ui::EventVisitHome{userId});
}

void PlayerInfoDialog::OnIdClick() {
  // Copies the bare ID, without the "ID: " prefix shown on the card.
  core::Reg::PlatformAPI().CopyToClipboard(dialogContext.UserID);
}

}  // namespace racer::social
