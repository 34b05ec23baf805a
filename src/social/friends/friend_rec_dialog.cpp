#include "social/friends/friend_rec_dialog.h"

#include "core/dialog/tips_dialog.h"
#include "core/events/event_bus.h"
#include "core/services/context.h"
#include "engine/data/localisation.h"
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

void RecommendFriendView::Setup(const std::string& userId, bool wasAsked) {
  constexpr float DisabledAlpha = 0.5f;
  const bool isSelf = net::LoginHelper::IsSelf(userId);
  content->Setup(UserDB::GetUserInfo(userId));
  canvasGroup->isInteractable = !isSelf;
  canvasGroup->SetAlpha(isSelf ? DisabledAlpha : 1);
  const bool isFriend = FriendDB::IsFriend(userId);
  applyBtn->SetActive(!wasAsked && !isFriend);
  applyEd->SetActive(wasAsked && !isFriend);
}

// The list hears of it and marks the row.
void RecommendFriendView::OnClickAddFriend() {
  Context::Services<Friend>().AddFriend(content->GetViewModel().UserID);
  core::TipsDialog::ShowDialog(engine::Localise("label_friend_applied"));
}

void FriendRecDialog::Show() {
  Dialog::Show();
  auto& friends = Context::Services<Friend>();
  auto& found = Context::Services<UserMgr>().Listener;
  friends.listener.OnFriendApply += Bind<&FriendRecDialog::OnFriendApply>(this);
  friends.listener.OnFriendAdded += Bind<&FriendRecDialog::OnFriendAdded>(this);
  core::Bus().Subscribe(Bind<&FriendRecDialog::OnRefused>(this));
  core::Bus().Subscribe(Bind<&FriendRecDialog::OnStateTold>(this));
  found.OnUserRecommend += Bind<&FriendRecDialog::LoadRecommendPlayers>(this);
  found.OnUserInfos += Bind<&FriendRecDialog::LoadRecommendPlayers>(this);

  panel->SetActive(false);
  countText->SetText(GetFriendCountText());
  content->bind = Bind<&FriendRecDialog::ShowRow>(this);
  Ask();
}

void FriendRecDialog::OnClickSearch() { Ask(); }

// For who is named in the field, or for suggestions.
void FriendRecDialog::Ask() {
  const std::string& text = inputField->GetText();
  auto& friends = Context::Services<Friend>();
  if (text.empty()) {
    friends.GetRecommendFriends();
  } else {
    friends.SearchUser(text);
  }
  title->SetTerm(text.empty() ? "ui_suggestions" : "ui_results");
  noSearchResult->SetActive(false);
  loadingObj->SetActive(true);
  awaited.Begin(*this,
                text.empty() ? net::WsClientEvents::UserRecommend : net::WsClientEvents::UserInfo,
                [this] { loadingObj->SetActive(false); });
  awaited.FindWhenLost([this] {
    Ask();
    return true;
  });
}

void FriendRecDialog::OnCancelSearchClick() {
  inputField->SetText("");
  loadingObj->SetActive(false);
}

void FriendRecDialog::LoadRecommendPlayers(const CmsUsers& players) {
  awaited.End();
  loadingObj->SetActive(false);
  userIds.clear();
  for (const pb::CmsUser& player : players) userIds.push_back(player.user().userid());
  content->SetCount(static_cast<int>(userIds.size()));
  noSearchResult->SetActive(userIds.empty());
}

void FriendRecDialog::ShowRow(engine::SceneObject& row, int index) {
  const std::string& userId = userIds.at(index);
  row.GetComponent<RecommendFriendView>()->Setup(userId, asked.contains(userId));
}

void FriendRecDialog::OnFriendAdded(const LocalFriend&) {
  countText->SetText(GetFriendCountText());
  content->Refresh();
}

void FriendRecDialog::OnFriendApply(const std::string& userId) {
  asked.insert(userId);
  lastAsked = userId;
  content->Refresh();
}

// Nobody knows which requests were lost with the connection: all can be asked again.
void FriendRecDialog::OnStateTold(const core::EventStateTold&) {
  asked.clear();
  content->Refresh();
}

// He can be asked again.
void FriendRecDialog::OnRefused(const net::EventPushRefused& refusal) {
  if (refusal.EventName != net::WsClientEvents::FriendAdd) return;
  asked.erase(lastAsked);
  content->Refresh();
}

}  // namespace racer::social
