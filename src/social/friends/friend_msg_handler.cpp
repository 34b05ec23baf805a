/*
 * Applies the server's friend messages to the local database and tells the listener what changed.
 * AddListener routes four kinds of message here: a full sync, the friend list, the application
 * list and single notifications. Full lists are compared with the stored records, so a list that
 * brings nothing new raises no events, while a notification touches just the users it names. Where
 * a record is written or deleted, this happens before its event, so that a callback that reads the
 * database finds the new state.
 */
#include "core/dialog/tips_dialog.h"
#include "engine/data/localisation.h"
#include "net/account/login_helper.h"
#include "net/db/db.h"
#include "net/push/ws_client_events.h"
#include "social/base/constant.h"
#include "social/base/event_name_const.h"
#include "social/base/social_helper.h"
#include "social/base/ws_utils.h"
#include "social/friends/friend.h"
#include "social/user/user_db.h"

namespace racer::social {

using engine::Bind;
using net::DB;
using Events = EventNameConst;

namespace {

void ShowTip(std::string_view text) { core::TipsDialog::ShowDialog(engine::Localise(text)); }

// Keeps just the user's ID. The profile in the same message is stored separately, through UserDB
// and UserDBCache.
LocalFriend ServerDataToLocal(const pb::FriendInfo& info) { return {info.frienduser().userid()}; }
LocalFriendRequest ServerDataToLocal(const pb::FriendRequest& request) {
  return {request.fromuserid(), request.handleresult()};
}
template <class Messages>
auto ServerListToLocal(const Messages& messages) {
  // The overload for the message type decides the record type: FriendInfo gives LocalFriend,
  // FriendRequest gives LocalFriendRequest. The call inside decltype is not run, so Get(0) does no
  // harm when the list is empty.
  std::vector<decltype(ServerDataToLocal(messages.Get(0)))> records;
  records.reserve(messages.size());
  for (const auto& message : messages) records.push_back(ServerDataToLocal(message));
  return records;
}

template <class Record>
void RaiseAll(const engine::Event<const Record&>& event, const std::vector<Record>& records) {
  // Callers finish all their database writes first, so a callback for the first record already
  // sees the state after the last one.
  for (const Record& record : records) event(record);
}

void StoreExtendedProfiles(const google::protobuf::RepeatedPtrField<pb::FriendInfo>& friends) {
  std::vector<pb::UserInfo> users;
  users.reserve(friends.size());
  for (const pb::FriendInfo& one : friends) users.push_back(one.frienduser());
  UserDBCache::UpdateUserInfosEx(users);
}

}  // namespace

void FriendMsgHandler::AddListener() {
  routes.On(Events::TopicFriendSync, Bind<&FriendMsgHandler::OnHandleSync>(this));
  routes.On(Events::FriendNotification, Bind<&FriendMsgHandler::OnHandleNotifyMessages>(this));
  routes.On(Events::FriendList, Bind<&FriendMsgHandler::OnHandleList>(this));
  routes.On(Events::FriendApplyList, Bind<&FriendMsgHandler::OnHandleApplyList>(this));
}

void FriendMsgHandler::OnHandleSync(const pb::SyncFriendResp& sync) {
  OnSyncFriendInfoList(sync.friendinfolist());
  OnSyncFriendRequestList(sync.friendpmanagerequestlist());
}

// Ignores refusals. Their list is empty, which does not mean that the player has no friends.
void FriendMsgHandler::OnHandleList(const pb::GetFriendListResp& list, std::int32_t errCode) {
  if (!net::IsRefusal(errCode)) OnSyncFriendInfoList(list.friendinfolist());
}
// Skips refusals for the same reason as OnHandleList: compared with an empty list, every stored
// application would count as deleted.
void FriendMsgHandler::OnHandleApplyList(const pb::GetFriendApplyListResp& list,
                                         std::int32_t errCode) {
  if (!net::IsRefusal(errCode)) OnSyncFriendRequestList(list.friendrequestlist());
}

void FriendMsgHandler::OnSyncFriendInfoList(const FriendInfos& friends) {
  // Must be read before the writes below, because it is the old side of the comparison. If A and B
  // are stored and the server sends B and C, then C is added, A is deleted and B raises no event.
  const std::vector<LocalFriend> stored = FriendDB::GetFriendList();
  UserDB::UpdateUserInfos(friends);
  StoreExtendedProfiles(friends);
  const std::vector<LocalFriend> sent = ServerListToLocal(friends);
  const auto changes = WSUtils::FindChanges(sent, stored, &LocalFriend::FriendUserID);
  DB::InsertOrReplaceAll(changes.added);
  DB::DeleteAll(changes.deleted);
  RaiseAll(Mgr.listener.OnFriendAdded, changes.added);
  RaiseAll(Mgr.listener.OnFriendDeleted, changes.deleted);
}

void FriendMsgHandler::OnSyncFriendRequestList(const FriendRequests& requests) {
  const std::vector<LocalFriendRequest> stored = FriendDB::GetApplicationList();
  UserDB::UpdateUserInfos(requests);
  const std::vector<LocalFriendRequest> sent = ServerListToLocal(requests);
  // Matches requests by the sender's ID. A sender who is on both sides, but with another
  // HandleResult, lands in `changed`.
  const auto [added, changed, deleted] =
      WSUtils::FindChanges(sent, stored, &LocalFriendRequest::FromUserID);
  DB::InsertOrReplaceAll(added);
  DB::DeleteAll(deleted);
  DB::InsertOrReplaceAll(changed);
  Mgr.RefreshRedDot();
  RaiseAll(Mgr.listener.OnApplicationAdded, added);
  RaiseAll(Mgr.listener.OnApplicationDeleted, deleted);
  // Reports a changed request by its new result. A request that was open and now holds
  // AcceptApplication raises OnApplicationAccepted. A result that is neither acceptance nor
  // rejection counts as open again, so it raises OnApplicationAdded.
  for (const LocalFriendRequest& request : changed) {
    const bool isAccepted = request.HandleResult == Constant::AcceptApplication;
    const bool isRejected = request.HandleResult == Constant::RejectApplication;
    (isAccepted   ? Mgr.listener.OnApplicationAccepted
     : isRejected ? Mgr.listener.OnApplicationRejected
                  : Mgr.listener.OnApplicationAdded)(request);
  }
}

// Unpacks the notification into the message that belongs to its type. A type without a case here
// is ignored.
void FriendMsgHandler::OnHandleNotifyMessages(const pb::TipsComm& tips) {
  switch (tips.tipstype()) {
    case Constant::FriendApplicationApprovedNotification:
    case Constant::FriendApplicationRejectedNotification:
      // Approval and rejection arrive in the same message, and its handleresult tells them apart.
      return OnFriendApplyNotify(
          ReadTips<pb::FriendApplicationResultTips>(tips, "OnFriendApplyNotify"));
    case Constant::FriendApplicationNotification:
      return OnFriendApplicationNotification(
          ReadTips<pb::FriendApplicationTips>(tips, "OnFriendApplicationNotification")
              .fromtouser());
    case Constant::FriendAddedNotification:
      return OnFriendAddedNotification(
          ReadTips<pb::FriendAddedTips>(tips, "OnFriendAddedNotification").friend_());
    case Constant::FriendDeletedNotification:
      // The tip depends on whether a stored friend was removed, so a second message about the same
      // user shows nothing.
      if (OnFriendDeletedNotification(
              ReadTips<pb::FriendDeletedTips>(tips, "OnFriendDeletedNotification").userid())) {
        ShowTip("tip_friend_delete");
      }
      return;
    case Constant::MultiFriendAddedTips:
      return OnMulFriendAddedNotification(
          ReadTips<pb::MultiFriendAddedTips>(tips, "OnMulFriendAddedNotification").friendlist());
    case Constant::MultiFriendApplicationResultTips:
      return OnMultiFriendApplyResult(
          ReadTips<pb::MultiFriendApplicationResultTips>(tips, "OnMultiFriendApplyResult"));
    case Constant::DeletedByFriendNotification:
      // Removes the friend in the same way, but drops the result: the player gets no tip about
      // having been deleted by someone else.
      OnFriendDeletedNotification(
          ReadTips<pb::FriendDeletedTips>(tips, "OnFriendBeDeleted").userid());
      return;
  }
}

// If the user has answered the player's request, the player can send another one. The player is not
// told about a rejection.
void FriendMsgHandler::OnFriendApplyNotify(const pb::FriendApplicationResultTips& result) {
  // The erase is both the test and the update. A repeated message finds no entry any more, so it
  // does not raise OnRequestClosed again.
  if (Mgr.asked.erase(result.fromuserid()) > 0) return Mgr.listener.OnRequestClosed();
  if (!net::LoginHelper::IsSelf(result.fromuserid())) return;
  // Here the player is the one who answered, so the application to close is that of the other
  // user, in touserid.
  Mgr.CloseApplications({result.touserid()}, result.handleresult());
  if (result.handleresult() == Constant::AcceptApplication) ShowTip("label_chat_notice_addfriend");
}

void FriendMsgHandler::OnMultiFriendApplyResult(
    const pb::MultiFriendApplicationResultTips& result) {
  std::vector<std::string> userIds(result.touseridlist().begin(), result.touseridlist().end());
  // The list can contain the player's own ID, which does not stand for an applicant. The result
  // applies to the users who remain.
  std::erase_if(userIds, &net::LoginHelper::IsSelf);
  Mgr.CloseApplications(userIds, result.handleresult());
}

void FriendMsgHandler::OnFriendApplicationNotification(const pb::FriendRequest& request) {
  if (request.fromuserid().empty()) return;
  UserDB::UpdateUserInfo(request);
  const LocalFriendRequest record = ServerDataToLocal(request);
  // Replaces an earlier application from the same user, so a repeated one does not add a second
  // record.
  DB::InsertOrReplace(record);
  Mgr.RefreshRedDot();
  Mgr.listener.OnApplicationAdded(record);
}

void FriendMsgHandler::OnFriendAddedNotification(const pb::FriendInfo& info) {
  UserDB::UpdateUserInfo(info);
  // Both profile stores are filled before UpdateLocalFriend raises its event, so a view that
  // reacts to it can already show the new friend's profile.
  UserDBCache::UpdateUserInfosEx({info.frienduser()});
  UpdateLocalFriend(info);
}

void FriendMsgHandler::OnMulFriendAddedNotification(const FriendInfos& friends) {
  UserDB::UpdateUserInfos(friends);
  for (const pb::FriendInfo& info : friends) UpdateLocalFriend(info);
  StoreExtendedProfiles(friends);
}

void FriendMsgHandler::UpdateLocalFriend(const pb::FriendInfo& info) {
  const LocalFriend record = ServerDataToLocal(info);
  if (record.FriendUserID.empty()) return;
  // Must be asked before the insert, which would make the answer true for everyone. It decides
  // whether the listener hears of a new friend or of a change to a known one.
  const bool isKnown = FriendDB::IsFriend(record.FriendUserID);
  DB::InsertOrReplace(record);
  (isKnown ? Mgr.listener.OnFriendInfoChanged : Mgr.listener.OnFriendAdded)(record);
}

bool FriendMsgHandler::OnFriendDeletedNotification(const std::string& userId) {
  // The stored record is needed for the deletion and for the event. Returns false, and raises
  // nothing, if the user is not a stored friend.
  const auto record = FriendDB::GetFriend(userId);
  if (!record) return false;
  DB::DeleteItem(*record);
  Mgr.listener.OnFriendDeleted(*record);
  return true;
}

}  // namespace racer::social
