#include "home/visits/visit_home_list_dialog.h"

#include "core/events/event_bus.h"
#include "core/services/context.h"
#include "engine/widgets/list_view.h"
#include "home/hub/hub_manager.h"
#include "net/copy/transfer.h"
#include "progression/player/player_level_handler.h"
#include "social/friends/friend_db.h"
#include "social/user/user_db.h"
#include "ui/widgets/tab_button_hub.h"

namespace racer::home {

using core::Context;

RACER_COMPONENT(VisitHomeListItem);
RACER_COMPONENT(VisitHomeListDialog);

void VisitHomeListItem::Setup(const VisitHomeListItemVm& viewModel) {
  playerView->Setup(viewModel.userInfo);
  const auto row = progression::PlayerLevelHandler::GetLevel(viewModel.userInfoEx.Exp);
  level->SetText(std::to_string(row ? row->Level : 1));
}

void VisitHomeListItem::OnClick() {
  Context::Services<HubManager>().LoadOtherLayout(playerView->GetViewModel().UserID);
}

void VisitHomeListDialog::Show() {
  Dialog::Show();
  core::Bus().Subscribe<pb::HomeStrangerList>(
      engine::Bind<&VisitHomeListDialog::StrangerResp>(this));
  core::Bus().Subscribe(engine::Bind<&VisitHomeListDialog::OnStateTold>(this));
  scrollRect->bind = engine::Bind<&VisitHomeListDialog::ShowRow>(this);
  scrollRect->GetObject().SetActive(false);
  ShowFriendList();
  tabs->Init();
  ShowTab(Friends);
  refreshes = 1;
  Context::Services<HubManager>().StrangerListReq();
}

void VisitHomeListDialog::OnShowComplete() { scrollRect->GetObject().SetActive(true); }

void VisitHomeListDialog::ShowFriendList() {
  for (const social::LocalFriend& one : social::FriendDB::GetFriendList()) {
    friendList.push_back({social::UserDB::GetUserInfo(one.FriendUserID),
                          social::UserDBCache::GetUserInfoEx(one.FriendUserID)});
  }
}

void VisitHomeListDialog::ShowTab(int index) {
  showIndex = index;
  tabs->Select(index);
  refreshBtn->SetActive(index == Others);
  ShowUsers();
}

void VisitHomeListDialog::ShowUsers() {
  const auto& shown = showIndex == Others ? strangerList : friendList;
  loadingObj->SetActive(false);
  scrollRect->SetCount(static_cast<int>(shown.size()));
  emptyContent->SetActive(showIndex == Friends && shown.empty());
}

void VisitHomeListDialog::ShowRow(engine::SceneObject& row, int item) {
  row.GetComponent<VisitHomeListItem>()->Setup(
      (showIndex == Others ? strangerList : friendList).at(item));
}

void VisitHomeListDialog::OnRefresh() {
  ++refreshes;
  strangerList.clear();
  ShowUsers();
  Context::Services<HubManager>().StrangerListRefreshReq();
  loadingObj->SetActive(true);
}

// Whatever was asked for may have been lost with the connection.
void VisitHomeListDialog::OnStateTold(const core::EventStateTold&) {
  refreshes = 1;
  Context::Services<HubManager>().StrangerListReq();
}

void VisitHomeListDialog::StrangerResp(const pb::HomeStrangerList& respectList) {
  if (refreshes > 0) {
    --refreshes;
    strangerList.clear();
  }
  for (const pb::UserInfo& user : respectList.userlist()) {
    strangerList.push_back(
        {net::Transfer::Adapt<net::LocalUser>(user), social::UserDBCache::Transfer(user)});
  }
  if (showIndex == Others) ShowUsers();
}

}  // namespace racer::home
