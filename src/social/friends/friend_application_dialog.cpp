#include "social/friends/friend_application_dialog.h"

#include "core/events/event_bus.h"
#include "core/services/context.h"
#include "social/base/constant.h"
#include "social/friends/friend_list.h"
#include "social/user/user_db.h"

namespace racer::social {

using engine::Bind;

RACER_COMPONENT(FriendApplicationDialog);

void FriendApplicationDialog::Show() {
  Dialog::Show();
  auto& listener = core::Context::Services<Friend>().listener;
  listener.OnApplicationAdded += Bind<&FriendApplicationDialog::OnApplicationAdded>(this);
  const auto remove = Bind<&FriendApplicationDialog::OnApplicationGone>(this);
  listener.OnApplicationDeleted += remove;
  listener.OnApplicationAccepted += remove;
  listener.OnApplicationRejected += remove;
  listener.OnFriendAdded += Bind<&FriendApplicationDialog::OnFriendsChanged>(this);
  listener.OnFriendDeleted += Bind<&FriendApplicationDialog::OnFriendsChanged>(this);

  core::Bus().Subscribe(Bind<&FriendApplicationDialog::OnRefused>(this));
  core::Bus().Subscribe(Bind<&FriendApplicationDialog::OnStateTold>(this));
  content->bind = Bind<&FriendApplicationDialog::ShowRow>(this);
  LoadApplicants();
}

void FriendApplicationDialog::LoadApplicants() {
  applicants.clear();
  for (const LocalFriendRequest& request : FriendDB::GetActiveApplicationList()) {
    applicants.push_back(request.FromUserID);
  }
  content->SetCount(static_cast<int>(applicants.size()), true);
  RefreshNum();
}

void FriendApplicationDialog::ShowRow(engine::SceneObject& row, int index) {
  row.GetComponent<ApplicationPlayerView>()->Setup(UserDB::GetUserInfo(applicants.at(index)));
}

void FriendApplicationDialog::RefreshNum() {
  const bool isEmpty = applicants.empty();
  empty->SetActive(isEmpty);
  answers->SetActive(!isEmpty);
  numText->GetObject().SetActive(!isEmpty);
  numText->SetText(GetFriendCountText());
}

// The row leaves at once; it returns when the server refuses, or has never heard of it.
void FriendApplicationDialog::OnOptFriendApplication(engine::Ref<ApplicationPlayerView> view,
                                                     int result) {
  const std::string userId = view->GetUserId();
  core::Context::Services<Friend>().OptFriendApplication(userId, result);
  Remove(userId);
}

void FriendApplicationDialog::OnAcceptAllClick() { OptAll(Constant::AcceptApplication); }
void FriendApplicationDialog::OnRejectAllClick() { OptAll(Constant::RejectApplication); }

void FriendApplicationDialog::OptAll(std::int32_t result) {
  core::Context::Services<Friend>().OptAllFriendApplication(result);
  applicants.clear();
  content->SetCount(0);
  RefreshNum();
}

void FriendApplicationDialog::OnApplicationAdded(const LocalFriendRequest& request) {
  if (std::find(applicants.begin(), applicants.end(), request.FromUserID) != applicants.end()) {
    return;
  }
  applicants.push_back(request.FromUserID);
  content->Append(1);
  RefreshNum();
}

void FriendApplicationDialog::Remove(const std::string& userId) {
  const auto place = std::find(applicants.begin(), applicants.end(), userId);
  if (place == applicants.end()) return;
  const auto index = static_cast<int>(place - applicants.begin());
  applicants.erase(place);
  content->Remove(index, 1);
  RefreshNum();
}

}  // namespace racer::social
