/*
 * Shows the friend list with its search, and the panel around it. FriendList keeps the last
 * submitted keyword and applies it again when a friend event reloads the list. FriendsPanel swaps
 * the list for the empty content when there are no friends at all, loads it in Show and resets the
 * search in Hide.
 */
#include "social/friends/friend_list.h"

#include "core/kits/string_kit.h"
#include "core/kits/text_kit.h"
#include "core/services/context.h"
#include "engine/data/localisation.h"
#include "net/analytics/page_open_report.h"
#include "net/config/boot_config_manager.h"
#include "social/hub/hub_screens.h"
#include "social/team/team_screens.h"
#include "social/user/user_db.h"
#include "ui/toolkit/red_dot_const.h"
#include "ui/toolkit/red_dot_manager.h"

namespace racer::social {

using core::Context;
using engine::Bind;

RACER_COMPONENT(FriendView);
RACER_COMPONENT(FriendList);
RACER_COMPONENT(FriendsPanel);

// With 40 friends and a limit of 100, the label receives "40/100".
std::string GetFriendCountText() {
  return core::TextKit::FormatWithLabel(
      "label_friend_numbers", fmt::format("{}/{}", FriendDB::GetFriendListCount(),
                                          net::BootConfigManager::Social->FriendCfg.FriendLimit));
}

void FriendView::Setup(const std::string& userId) {
  content->Setup(UserDB::GetUserInfo(userId));
  const net::LocalUserEx extended = UserDBCache::GetUserInfoEx(userId);
  stage->Setup(extended.PvpStage);
  trophy->SetText(core::StringKit::NumberStr(extended.PvpScore));
}

void FriendList::OnCreated() {
  friendList->bind = Bind<&FriendList::ShowFriend>(this);
  auto& listener = Context::Services<Friend>().listener;
  refresh.Follow(*this, [this] { LoadFriends(); });
  refresh.Follow(listener.OnFriendAdded);
  refresh.Follow(listener.OnFriendDeleted);
  refresh.Follow(listener.OnFriendInfoChanged);
}

// Does not reload: `friends` keeps the last result until LoadFriends runs, which
// FriendsPanel::Show sees to.
void FriendList::EndSearch() {
  searchInput->SetText("");
  keyword.clear();
  SetListEnable(true);
}

void FriendList::OnClickSearch() {
  // The typed text is taken over only on this click, so a half-typed word does not filter the list
  // when a friend event refreshes it.
  keyword = searchInput->GetText();
  SetListEnable(true);
  LoadFriends();
}

void FriendList::LoadFriends() {
  friends = FriendDB::SearchFriends(keyword);
  friendList->SetCount(static_cast<int>(friends.size()), true);
  // Also depends on listEnable, so that a reload does not show noResult while the list is folded.
  noResult->SetActive(listEnable && friends.empty());
  countText->SetText(GetFriendCountText());
}

void FriendList::ShowFriend(engine::SceneObject& row, int index) {
  row.Require<FriendView>().Setup(friends.at(index).FriendUserID);
}

void FriendList::SetListEnable(bool enable) {
  listEnable = enable;
  arrowClosed->SetActive(!enable);
  arrowOpen->SetActive(enable);
  friendList->GetObject().SetActive(enable);
  noResult->SetActive(enable && friends.empty());
}

void FriendsPanel::OnCreated() {
  auto& manager = Context::Services<Friend>();
  refresh.Follow(*this, [this] { RefreshView(); });
  refresh.Follow(manager.listener.OnFriendAdded);
  refresh.Follow(manager.listener.OnFriendDeleted);
  // Asks for the list once, when the panel is created. Until it arrives, the panel shows what the
  // database holds.
  manager.GetFriendList();
  Context::Services<ui::RedDotManager>().SetRedDotNodeCallback(ui::RedDotConst::HomeFriendsAdd, {},
                                                               redDot, redDotCount);
}

void FriendsPanel::Show() {
  net::PageOpenReport::Report(net::PageOpenEvent::SocialFriend);
  friendListPanel->LoadFriends();
  RefreshView();
}

void FriendsPanel::Hide() { friendListPanel->EndSearch(); }

void FriendsPanel::RefreshView() {
  // Counts all friends, not search results. A search without a match among 5 friends keeps the
  // list panel active, and LoadFriends shows noResult.
  const bool hasFriends = FriendDB::GetFriendListCount() > 0;
  friendListPanel->GetObject().SetActive(hasFriends);
  EmptyContent->SetActive(!hasFriends);
}

void FriendsPanel::OnApplicationClick() { core::Open<FriendApplicationDialog>(); }
void FriendsPanel::OnRecommendClick() { core::Open<FriendRecDialog>(); }
void FriendsPanel::OnTeamClick() { core::Open<TeamHallDialog>(); }

}  // namespace racer::social
