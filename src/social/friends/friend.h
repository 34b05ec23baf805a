#pragma once

#include <set>
#include <string>
#include <vector>

#include "net/push/routes.h"
#include "net/push/sure_requests.h"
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

// The player's friends, and who wants to become one. What he asks for is done when the server says
// so; the listener then tells.
class Friend : public core::ManagerOf<Friend, FriendMsgHandler> {
 public:
  // Raised when the tables are written.
  struct Listener {
    engine::Event<const std::string&> OnFriendApply;  // just before that user is asked or answered
    engine::Event<> OnFriendAsked;                    // one could not be asked, or has said no
    engine::Event<const LocalFriend&> OnFriendAdded, OnFriendDeleted, OnFriendInfoChanged;
    engine::Event<const LocalFriendRequest&> OnApplicationAdded, OnApplicationDeleted,
        OnApplicationAccepted, OnApplicationRejected;
  };
  Listener listener;

  void Init() override;

  // The player hears at once that he has asked.
  void AddFriend(const std::string& toUserId);
  // He need not be asked again.
  bool HasAsked(const std::string& userId) const { return asked.contains(userId); }
  // These give false when nothing could be asked.
  bool DeleteFriend(const std::string& toUserId);
  // Constant::AcceptApplication or RejectApplication.
  bool OptFriendApplication(const std::string& toUserId, std::int32_t handleResult);
  bool OptAllFriendApplication(std::int32_t handleResult);
  // They wait no longer. The server need not tell so after it has agreed.
  void CloseApplications(const std::vector<std::string>& userIds, std::int32_t handleResult);
  void GetFriendList();
  // The answers come as the push "user.info" and as UserListener::OnUserRecommend.
  void SearchUser(const std::string& content);
  void GetRecommendFriends();

 private:
  friend FriendMsgHandler;
  void RefreshRedDot();  // before any screen hears of a request
  void OnFriendsChanged(const LocalFriend& other) { asked.erase(other.FriendUserID); }
  void OnFriendAdded(const LocalFriend& other);
  void OnAnswered(const net::EventPushAnswered& answer);
  void OnRefused(const std::string& userId);

  std::set<std::string> asked;  // and have not answered
  net::SureRequests requests;
};

}  // namespace racer::social
