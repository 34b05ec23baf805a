/*
 * Shows the open friend requests and hides each one while its answer is on the way. LoadApplicants
 * builds `applicants` from the database, and ShowRow turns an index into a row, so the vector and
 * the list's count must change together. An answer goes out through an AwaitedAnswer, which
 * watches the database and reports to OnAnswered, where the list is built again.
 */
#include "social/friends/friend_application_dialog.h"

#include "core/services/context.h"
#include "net/db/db.h"
#include "net/push/ws_client_events.h"
#include "social/base/constant.h"
#include "social/friends/friend_list.h"
#include "social/user/user_db.h"

namespace racer::social {

using engine::Bind;
using net::DB;

RACER_COMPONENT(FriendApplicationDialog);

void FriendApplicationDialog::Show() {
  Dialog::Show();
  auto& listener = core::Context::Services<Friend>().listener;
  refresh.Follow(*this, [this] { LoadApplicants(); });
  refresh.Follow(listener.OnApplicationAdded);
  refresh.Follow(listener.OnApplicationDeleted);
  refresh.Follow(listener.OnApplicationAccepted);
  refresh.Follow(listener.OnApplicationRejected);
  refresh.Follow(listener.OnFriendAdded);
  refresh.Follow(listener.OnFriendDeleted);
  // Set before LoadApplicants, which gives the list its count and may make it ask for rows.
  content->bind = Bind<&FriendApplicationDialog::ShowRow>(this);
  LoadApplicants();
}

void FriendApplicationDialog::LoadApplicants() {
  applicants.clear();
  for (const LocalFriendRequest& request : FriendDB::GetActiveApplicationList()) {
    // With A, B and C open and an answer to B under way, the list gets A and C. While answeringAll
    // is under way, it gets nobody.
    const bool isAnswered = answeringAll.IsUnderWay() || answering[request.FromUserID].IsUnderWay();
    if (!isAnswered) applicants.push_back(request.FromUserID);
  }
  content->SetCount(static_cast<int>(applicants.size()), true);
  RefreshNum();
}

void FriendApplicationDialog::ShowRow(engine::SceneObject& row, int index) {
  row.Require<ApplicationPlayerView>().Setup(UserDB::GetUserInfo(applicants.at(index)));
}

void FriendApplicationDialog::RefreshNum() {
  const bool isEmpty = applicants.empty();
  empty->SetActive(isEmpty);
  answers->SetActive(!isEmpty);
  numText->GetObject().SetActive(!isEmpty);
  // This is the number of friends against the limit, not the number of requests.
  numText->SetText(GetFriendCountText());
}

// Removes the row at once. Puts it back if the server refuses.
void FriendApplicationDialog::OnOptFriendApplication(engine::Ref<ApplicationPlayerView> view,
                                                     int result) {
  const std::string userId = view->GetUserId();
  const bool isAsked = answering[userId].Order(
      *this, net::WsClientEvents::FriendResponse,
      [&] { return core::Context::Services<Friend>().OptFriendApplication(userId, result); },
      DB::Watch([userId] { return !FriendDB::IsApplicant(userId); }),
      [this, userId, result](bool isDone) { OnAnswered(isDone, {userId}, result); });
  const auto place = std::ranges::find(applicants, userId);
  if (!isAsked || place == applicants.end()) return;
  // The index is taken before the erase, which invalidates `place`. For B in {A, B, C} it is 1,
  // and Remove then takes out that one row.
  const auto index = static_cast<int>(place - applicants.begin());
  applicants.erase(place);
  content->Remove(index, 1);
  RefreshNum();
}

// Closes rejected requests. An accepted request stays open until the user has become a friend.
void FriendApplicationDialog::OnAnswered(bool isDone, const std::vector<std::string>& userIds,
                                         std::int32_t result) {
  if (isDone && result == Constant::RejectApplication) {
    core::Context::Services<Friend>().CloseApplications(userIds, result);
  }
  // Runs after a failure too, so that a request that is still open gets its row back.
  LoadApplicants();
}

void FriendApplicationDialog::OnAcceptAllClick() { OptAll(Constant::AcceptApplication); }
void FriendApplicationDialog::OnRejectAllClick() { OptAll(Constant::RejectApplication); }

// Counts as done when any request is closed. The others may stay open, for example if the player
// has too many friends.
void FriendApplicationDialog::OptAll(std::int32_t result) {
  // The lambdas that outlast this call copy the applicants, because the vector is cleared below
  // while the answer is awaited. If A, B and C were open and A is closed, all_of turns false and
  // the watch is satisfied.
  const bool isAsked = answeringAll.Order(
      *this, net::WsClientEvents::FriendResponseAll,
      [&] { return core::Context::Services<Friend>().OptAllFriendApplication(result); },
      DB::Watch([all = applicants] { return !std::ranges::all_of(all, &FriendDB::IsApplicant); }),
      [this, all = applicants, result](bool isDone) { OnAnswered(isDone, all, result); });
  if (!isAsked) return;
  applicants.clear();
  content->SetCount(0);
  RefreshNum();
}

}  // namespace racer::social
