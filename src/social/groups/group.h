#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/task/task.h"
#include "net/push/orders.h"
#include "net/push/reliable_requests.h"
#include "net/push/routes.h"
#include "social/groups/local_group.h"

namespace racer::social {

class Group;

// Updates the tables of GroupDB with the server's pushes, and raises the listener's events.
class GroupMsgHandler : public engine::Tracked {
 public:
  explicit GroupMsgHandler(Group& group) : Mgr(group) {}
  void AddListener();

 private:
  template <class Record>
  using List = google::protobuf::RepeatedPtrField<Record>;

  void OnHandleTopicSync(const pb::SyncGroupResp& sync);
  void OnHandleNotifyMessages(const pb::TipsComm& tips);
  void OnRecvApplicationList(const pb::GetGroupApplicationListResp& list, std::int32_t errCode);
  void OnGroupJoinedList(const pb::GetJoinedGroupListResp& list, std::int32_t errCode);
  void OnGroupAllMemberList(const pb::GetGroupMemberListResp& list, std::int32_t errCode);
  void GetGroupInfoResp(const pb::GetGroupsInfoResp& answer, std::int32_t errCode);
  void OnTeamRecommendResp(const pb::RecommendGroupsResp& answer, std::int32_t errCode);
  void OnClanRecommendResp(const pb::RecommendGroupsResp& answer, std::int32_t errCode);
  void OnGroupSearchResp(const pb::SearchGroupsResp& answer, std::int32_t errCode);
  void OnAnswered(const net::EventPushAnswered& answer);

  void RequestMembers(bool isAnyChanged);  // if false, only for groups without stored members
  void OnSyncGroupInfoList(const List<pb::GroupInfo>& groups);
  void OnSyncGroupRole(const pb::GroupInfo& group);
  void OnSyncGroupMemberByGroupID(const std::string& groupId,
                                  const List<pb::GroupMemberFullInfo>& members);
  void ReplaceApplications(const List<pb::GroupRequest>& requests);

  bool OnGroupNotification(const pb::TipsComm& tips);
  bool OnMemberNotification(const pb::TipsComm& tips);
  bool OnApplicationNotification(const pb::TipsComm& tips);
  void OnCreatedNotification(const pb::GroupCreatedTips& created);
  void OnInfoSetNotification(const pb::GroupInfo& info);
  void OnOwnerTransferred(const pb::GroupOwnerTransferredTips& transferred);
  void OnMembersKicked(const pb::MemberKickedTips& kicked);
  void OnMembersEntered(const std::string& groupId, std::int32_t groupType,
                        const List<pb::GroupMemberFullInfo>& members);
  void OnGroupSwitchChange(const pb::GroupSwitchTips& tips, std::int32_t LocalGroup::*field);
  void OnJoinApplication(const pb::GroupRequest& request);
  void OnApplicationHandleResult(const pb::GroupRequest& request);
  void OnBeInvited(const pb::BeInvitedToGroupTips& tips);
  void OnInviteAnswered(const pb::MemberBeInvitedToGroupTips& answer);

  void DeleteJoinedGroupImmediately(const std::string& groupId);
  void DeleteMemberImmediately(const std::string& groupId, const std::string& userId);
  void UpdateMemberImmediately(const LocalGroupMember& changed);
  void UpdateMemberCount(const std::string& groupId);

  Group& Mgr;
  net::Routes routes;
};

// Manages the player's clan and team, and finds other groups to join. The server decides what the
// player may do. The listener is notified when a change has taken effect. Methods return false if
// the request could not be sent. Methods without a result tell the player if the request fails.
class Group : public engine::Tracked {
 public:
  using Members = std::vector<LocalGroupMember>;
  using Groups = std::vector<LocalGroup>;
  using UserIds = std::vector<std::string>;

  // Raised after the database has been updated. If a group was not stored, only its ID is set.
  struct Listener {
    engine::Event<const LocalGroup&> OnJoinedGroupAdded, OnJoinedGroupDeleted, OnGroupInfoChanged,
        OnGroupSwitchChanged;
    engine::Event<const LocalGroupMember&> OnGroupMemberAdded, OnGroupMemberDeleted,
        OnGroupMemberChanged;
    engine::Event<const LocalGroupRequest&> OnGroupApplicationAdded, OnGroupApplicationDeleted,
        OnGroupApplicationAccepted, OnGroupApplicationRejected;
    engine::Event<> OnGroupApplicationsReplaced;  // the whole list has changed
    engine::Event<const LocalGroupInvite&> OnGroupBeInvited;
    engine::Event<const std::string& /*groupId*/, const std::string& /*userId*/>
        OnGroupInviteAccepted, OnGroupInviteRejected;
    engine::Event<const LocalGroupRole&> OnGroupRoleAdded, OnGroupRoleUpdate;
    // The first argument is nullopt if there is no such group.
    engine::Event<const std::optional<LocalGroupFull>&, const Members&> OnGroupInfoReq;
    engine::Event<GroupType, const Groups&> OnGroupSearchResp;
    engine::Event<const Groups&> OnGroupTeamRecommendResp, OnGroupClanRecommendResp;
  };
  Listener listener;
  std::vector<LocalGroupInvite> GroupInvites;  // unanswered, the newest last

  Group() { handler.AddListener(); }

  // Removes and returns the newest invitation, to show it. Call KeepInvite if the player does not
  // answer.
  std::optional<LocalGroupInvite> PopGroupInvites();
  void KeepInvite(const LocalGroupInvite& invitation);
  // Shows the red dot while players are waiting to join the player's clan.
  void CheckRedGuildApplication();

  bool CreateGroup(const pb::GroupInfo& groupInfo, const UserIds& memberList = {});
  // Tells the player at once that the request was sent, because a member may have to approve it.
  // Repeated taps show the message again, but send nothing.
  void JoinGroup(const std::string& groupId, const std::string& msg = {});
  bool QuitGroup(const std::string& groupId);
  void TransferGroup(const std::string& groupId, const std::string& newOwnerId);
  void KickGroupUser(const std::string& groupId, const UserIds& userIds);
  bool AddUserToGroup(const std::string& groupId, const UserIds& userIds);

  // `handleResult` is Constant::AcceptApplication or RejectApplication.
  bool ProcessGroupApplication(const std::string& groupId, const std::string& fromUserId,
                               std::int32_t handleResult);
  bool ProcessGroupAllApplication(const std::string& groupId, std::int32_t handleResult);
  void InviteUserToGroup(const std::string& groupId, const UserIds& userIds);
  void AcceptGroupInvite(const std::string& groupId, const std::string& fromUserId);
  void RefuseGroupInvite(const std::string& groupId, const std::string& fromUserId);

  bool SetGroupInfo(const pb::GroupInfoForSet& groupInfoForSet);
  void SetGroupMemberInfo(const std::string& groupId, const std::string& userId, std::int32_t role);
  bool AddGroupRole(const std::string& groupId, const std::string& roleName);
  bool UpdateGroupRole(const LocalGroupRole& groupRole);
  // `eventName` is an event such as EventNameConst::GroupMuteSwitch.
  bool GroupSwitch(const std::string& groupId, std::int32_t switchValue,
                   std::string_view eventName);

  // Request data from the server. The answers update the database or reach the listener.
  void SyncGroupAdminApplicationList();
  void SyncGroupJoinedList();
  void SyncGroupMemberByGroupID(const std::string& groupId, std::int32_t groupType);
  void GetTeamRecommend();
  void GetClanRecommend();
  void SearchGroup(const std::string& keyWord, GroupType groupType);
  void GetGroupInfo(const std::string& groupId);

 private:
  void ForgetInvite(const std::string& groupId);
  template <class Request>
  bool IsRepeated(Request request);
  void ScheduleConfirmation();
  void ProcessGroupInvite(const std::string& groupId, const std::string& fromUserId,
                          std::int32_t handleResult);
  void GetGroupRecommend(std::string_view eventName);

  friend GroupMsgHandler;
  net::Orders orders;
  net::ReliableRequests joins, invitations;
  std::map<std::string, double> asked;  // time of sending in seconds, by request
  engine::TaskId invited = 0;
  GroupMsgHandler handler{*this};
};

}  // namespace racer::social
