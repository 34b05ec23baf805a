/*
 * Runs the dialog in which the player looks for new friends. Ask sends either a search or a
 * request for suggestions and starts the wait. The answers come back through the events of
 * UserMgr, and LoadRecommendPlayers turns an accepted one into rows. Changes to friends or
 * requests do not ask the server again, but redraw the count and the rows through SetView.
 */
#include "social/friends/friend_rec_dialog.h"

#include "core/services/context.h"
#include "net/account/login_helper.h"
#include "net/push/ws_client_events.h"
#include "social/friends/friend.h"
#include "social/friends/friend_list.h"
#include "social/user/user_db.h"

namespace racer::social {

using core::Context;
using engine::Bind;

RACER_COMPONENT(RecommendFriendView);
RACER_COMPONENT(FriendRecDialog);

void RecommendFriendView::Setup(const std::string& userId) {
  constexpr float DisabledAlpha = 0.5f;
  const bool isSelf = net::LoginHelper::IsSelf(userId);
  content->Setup(UserDB::GetUserInfo(userId));
  // Search results can include the player, whose row stays visible at half opacity but does not
  // react to taps.
  canvasGroup->isInteractable = !isSelf;
  canvasGroup->SetAlpha(isSelf ? DisabledAlpha : 1);
  const bool isFriend = FriendDB::IsFriend(userId);
  const bool wasAsked = Context::Services<Friend>().IsRequestPending(userId);
  // At most one of the two is shown: applyBtn for a stranger, applyEd while a request is pending,
  // and neither for a friend, even if a request is still noted as pending.
  applyBtn->SetActive(!wasAsked && !isFriend);
  applyEd->SetActive(wasAsked && !isFriend);
}

void RecommendFriendView::OnClickAddFriend() {
  Context::Services<Friend>().AddFriend(content->GetViewModel().UserID);
}

void FriendRecDialog::Show() {
  Dialog::Show();
  auto& friends = Context::Services<Friend>().listener;
  refresh.Follow(*this, [this] { SetView(); });
  refresh.Follow(friends.OnFriendApply);
  refresh.Follow(friends.OnRequestClosed);
  refresh.Follow(friends.OnFriendAdded);
  refresh.Follow(friends.OnFriendDeleted);
  auto& found = Context::Services<UserMgr>().Listener;
  found.OnUserRecommend += Bind<&FriendRecDialog::OnUserRecommend>(this);
  found.OnUserInfos += Bind<&FriendRecDialog::OnUserInfos>(this);

  panel->SetActive(false);
  // Must be set before SetView, which refreshes the list and so may draw rows left from the last
  // time.
  content->bind = Bind<&FriendRecDialog::ShowRow>(this);
  SetView();
  // Uses the text still in the field, so a dialog that is shown again with text in it repeats that
  // search.
  Ask();
}

void FriendRecDialog::SetView() {
  countText->SetText(GetFriendCountText());
  content->Refresh();
}

void FriendRecDialog::OnClickSearch() { Ask(); }

// Searches for the text in the field. If it is empty, requests suggestions.
void FriendRecDialog::Ask() {
  const std::string& text = inputField->GetText();
  isSearch = !text.empty();
  auto& friends = Context::Services<Friend>();
  if (isSearch) {
    friends.SearchUser(text);
  } else {
    friends.GetRecommendFriends();
  }
  title->SetTerm(isSearch ? "ui_results" : "ui_suggestions");
  noSearchResult->SetActive(false);
  // The awaited event must fit the request just sent: UserInfo for SearchUser, UserRecommend for
  // GetRecommendFriends.
  awaited.Begin(*this,
                isSearch ? net::WsClientEvents::UserInfo : net::WsClientEvents::UserRecommend,
                [this] { loadingObj->SetActive(false); });
  // Reads the field again, so after a reconnect the current text counts, not the text of the lost
  // request.
  awaited.ResendAfterReconnect([this] {
    Ask();
    return true;
  });
  loadingObj->SetActive(true);
}

void FriendRecDialog::OnCancelSearchClick() {
  inputField->SetText("");
  loadingObj->SetActive(false);
}

// Ignores suggestions that arrive after the player has started a search.
void FriendRecDialog::OnUserRecommend(const CmsUsers& players) {
  if (!isSearch) LoadRecommendPlayers(players);
}

// While the player is waiting, shows any answer, because an answer to the search may look like one
// to RequestProfile. The next answer replaces a wrong one.
void FriendRecDialog::OnUserInfos(const CmsUsers& players, bool isLookUp) {
  if (isSearch && (awaited.IsUnderWay() || !isLookUp)) LoadRecommendPlayers(players);
}

void FriendRecDialog::LoadRecommendPlayers(const CmsUsers& players) {
  awaited.End();
  loadingObj->SetActive(false);
  userIds.clear();
  // Must be complete before SetCount, because ShowRow looks up each row's user here by index.
  for (const pb::CmsUser& player : players) userIds.push_back(player.user().userid());
  content->SetCount(static_cast<int>(userIds.size()));
  noSearchResult->SetActive(userIds.empty());
}

void FriendRecDialog::ShowRow(engine::SceneObject& row, int index) {
  row.Require<RecommendFriendView>().Setup(userIds.at(index));
}

}  // namespace racer::social
