#pragma once

#include <set>
#include <string>
#include <vector>

#include "net/push/reliable_requests.h"
#include "net/push/routes.h"
#include "social/friends/friend_db.h"

namespace racer::social {

class Friend;

class FriendMsgHandler : public net::ManagerMsgHandler<Friend> {
 public:
  using ManagerMsgHandler::ManagerMsgHandler;
  void AddListener() override;

 private:
  using FriendInfos = google::protobuf::RepeatedPtrField<pb::FriendInfo>;
  using FriendRequests = google::protobuf::RepeatedPtrField<pb::FriendRequest>;

  void OnHandleSync(const pb::SyncFriendResp& sync);
  void OnHandleList(const pb::GetFriendListResp& list, std::int32_t errCode);
  void OnHandleApplyList(const pb::GetFriendApplyListResp& list, std::int32_t errCode);
  void OnHandleNotifyMessages(const pb::TipsComm& tips);

  void OnSyncFriendInfoList(const FriendInfos& friends);
  void OnSyncFriendRequestList(const FriendRequests& requests);

  void OnFriendApplyNotify(const pb::FriendApplicationResultTips& result);
  void OnFriendApplicationNotification(const pb::FriendRequest& request);
  void OnFriendAddedNotification(const pb::FriendInfo& info);
  void OnMulFriendAddedNotification(const FriendInfos& friends);
  void OnMultiFriendApplyResult(const pb::MultiFriendApplicationResultTips& result);
  bool OnFriendDeletedNotification(const std::string& userId);
  void UpdateLocalFriend(const pb::FriendInfo& info);
};

// Manages the player's friends and friend requests. A change takes effect when the server confirms
// it. The listener is then notified.
class Friend : public core::ManagerOf<Friend, FriendMsgHandler> {
 public:
  // Raised after the database has been updated.
  struct Listener {
    engine::Event<const std::string&> OnFriendApply;  // a request is about to be sent or answered
    engine::Event<> OnRequestClosed;                  // a request has failed or was rejected
    engine::Event<const LocalFriend&> OnFriendAdded, OnFriendDeleted, OnFriendInfoChanged;
    engine::Event<const LocalFriendRequest&> OnApplicationAdded, OnApplicationDeleted,
        OnApplicationAccepted, OnApplicationRejected;
  };
  Listener listener;

  void Init() override;

  // Sends a friend request. The player is told at once that it was sent.
  void AddFriend(const std::string& toUserId);
  // Whether a request to that user is pending.
  bool IsRequestPending(const std::string& userId) const { return asked.contains(userId); }
  // These return false if the request could not be sent.
  bool DeleteFriend(const std::string& toUserId);
  // `handleResult` is Constant::AcceptApplication or RejectApplication.
  bool OptFriendApplication(const std::string& toUserId, std::int32_t handleResult);
  bool OptAllFriendApplication(std::int32_t handleResult);
  // Marks requests as answered, because the server may accept an answer without pushing the change.
  void CloseApplications(const std::vector<std::string>& userIds, std::int32_t handleResult);
  void GetFriendList();
  // The answers arrive as the push "user.info" and as UserListener::OnUserRecommend.
  void SearchUser(const std::string& content);
  void GetRecommendFriends();

 private:
  friend FriendMsgHandler;
  void RefreshRedDot();  // call it before notifying screens of a request
  void OnFriendsChanged(const LocalFriend& other) { asked.erase(other.FriendUserID); }
  void OnFriendAdded(const LocalFriend& other);
  void OnAnswered(const net::EventPushAnswered& answer);
  void OnStateReceived(const core::EventStateReceived&);
  void OnRefused(const std::string& userId);

  std::set<std::string> asked;  // users with a pending request
  net::ReliableRequests requests;
};

}  // namespace racer::social
