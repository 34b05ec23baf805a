/*
 * Shows players from two lists in one list view: friends from the local database, and strangers
 * from a server answer. Both lists stay in memory and showIndex picks the one that supplies the
 * row count and contents, so changing tabs sends no request. Show draws the friends first and then
 * asks for the strangers, whose answer arrives in StrangerResp. Clicking a row loads that player's
 * home through HubManager.
 */
#include "home/visits/visit_home_list_dialog.h"

#include "core/events/event_bus.h"
#include "core/services/context.h"
#include "engine/widgets/list_view.h"
#include "home/hub/hub_manager.h"
#include "net/copy/transfer.h"
#include "net/push/ws_client_events.h"
#include "progression/player/player_level_handler.h"
#include "social/friends/friend.h"
#include "social/friends/friend_db.h"
#include "social/user/user_db.h"
#include "ui/widgets/tab_button_hub.h"

namespace racer::home {

using core::Context;

RACER_COMPONENT(VisitHomeListItem);
RACER_COMPONENT(VisitHomeListDialog);

void VisitHomeListItem::Setup(const VisitHomeListItemVm& viewModel) {
  playerView->Setup(viewModel.userInfo);
  // Experience that matches no level row is shown as level 1.
  const auto row = progression::PlayerLevelHandler::GetLevel(viewModel.userInfoEx.Exp);
  level->SetText(std::to_string(row ? row->Level : 1));
}

void VisitHomeListItem::OnClick() {
  Context::Services<HubManager>().LoadOtherLayout(playerView->GetViewModel().UserID);
}

void VisitHomeListDialog::Show() {
  Dialog::Show();
  // Subscribes before Ask sends the request at the end of this method, so the answer finds its
  // listener.
  core::Bus().Subscribe<pb::HomeStrangerList>(
      engine::Bind<&VisitHomeListDialog::StrangerResp>(this));
  auto& friends = Context::Services<social::Friend>().listener;
  refresh.Follow<social::EventUserInfoUpdate>(*this, [this] { ShowFriendList(); });
  refresh.Follow(friends.OnFriendAdded);
  refresh.Follow(friends.OnFriendDeleted);
  refresh.Follow(friends.OnFriendInfoChanged);
  scrollRect->bind = engine::Bind<&VisitHomeListDialog::ShowRow>(this);
  scrollRect->GetObject().SetActive(false);
  tabs->Init();
  tabs->Select(Friends);
  refreshBtn->SetActive(false);
  ShowFriendList();
  Ask(false);
}

void VisitHomeListDialog::OnShowComplete() { scrollRect->GetObject().SetActive(true); }

void VisitHomeListDialog::ShowFriendList() {
  friendList.clear();
  for (const social::LocalFriend& one : social::FriendDB::GetFriendList()) {
    friendList.push_back({social::UserDB::GetUserInfo(one.FriendUserID),
                          social::UserDBCache::GetUserInfoEx(one.FriendUserID)});
  }
  // Friend events can arrive while either tab is open. ShowUsers redraws the open one, and the
  // list keeps its place because the player did not ask for the change.
  ShowUsers(true);
}

void VisitHomeListDialog::ShowTab(int index) {
  showIndex = index;
  tabs->Select(index);
  refreshBtn->SetActive(index == Others);
  ShowUsers();
}

void VisitHomeListDialog::ShowUsers(bool keepsPlace) {
  // While strangers are awaited, the list gets 0 rows even if strangerList still holds older ones.
  const bool isLoading = showIndex == Others && loading.IsExpected();
  const auto& shown = showIndex == Others ? strangerList : friendList;
  loadingObj->SetActive(isLoading);
  scrollRect->SetCount(isLoading ? 0 : static_cast<int>(shown.size()), keepsPlace);
  emptyContent->SetActive(showIndex == Friends && shown.empty());
}

void VisitHomeListDialog::ShowRow(engine::SceneObject& row, int item) {
  // The index fits because ShowUsers took the row count from the same list; at() throws if the two
  // ever disagree.
  row.Require<VisitHomeListItem>().Setup(
      (showIndex == Others ? strangerList : friendList).at(item));
}

void VisitHomeListDialog::OnRefresh() {
  // Clicks are ignored while a request is still unanswered.
  if (!loading.IsExpected()) Ask(true);
}

// Requests new suggestions if `isRefresh` is set, otherwise the current ones.
void VisitHomeListDialog::Ask(bool isRefresh) {
  auto& hub = Context::Services<HubManager>();
  isRefresh ? hub.StrangerListRefreshReq() : hub.StrangerListReq();
  loading.Begin(
      *this, isRefresh ? net::WsClientEvents::HubStrangerRefresh : net::WsClientEvents::HubStranger,
      [this] { ShowUsers(); });
  // Captures `isRefresh` so that the same kind of request is repeated after a reconnect.
  loading.ResendAfterReconnect([this, isRefresh] {
    Ask(isRefresh);
    return true;
  });
  ShowUsers();
}

void VisitHomeListDialog::StrangerResp(const pb::HomeStrangerList& respectList) {
  // Must come before ShowUsers, which would otherwise still see a pending request and show 0 rows.
  loading.End();
  strangerList.clear();
  for (const pb::UserInfo& user : respectList.userlist()) {
    strangerList.push_back(
        {net::Transfer::Adapt<net::LocalUser>(user), social::UserDBCache::Transfer(user)});
  }
  // With the friends tab open the answer is only stored; ShowTab displays it later.
  if (showIndex == Others) ShowUsers();
}

}  // namespace racer::home
