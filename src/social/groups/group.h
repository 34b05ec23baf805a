#pragma once

#include <optional>
#include <string>
#include <vector>

#include "net/push/routes.h"
#include "social/groups/local_group.h"

namespace racer::social {

class Group;

// Keeps the tables of GroupDB as the server tells, and raises the listener's events.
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
  void OnInviteAnswered(const pb::MemberBeInvitedToGroupTips& answer);

  void DeleteJoinedGroupImmediately(const std::string& groupId);
  void DeleteMemberImmediately(const std::string& groupId, const std::string& userId);
  void UpdateMemberImmediately(const pb::GroupMemberFullInfo& member);
  void UpdateMemberCount(const std::string& groupId);

  Group& Mgr;
  net::Routes routes;
};

// The player's clan and team, and the others that there are. Whether he may do what he asks for the
// server decides; the listener tells when it is done.
class Group : public engine::Tracked {
 public:
  using Members = std::vector<LocalGroupMember>;
  using Groups = std::vector<LocalGroup>;
  using UserIds = std::vector<std::string>;

  // Raised when the tables are written. Of a group that was not stored only the id is told.
  struct Listener {
    engine::Event<const LocalGroup&> OnJoinedGroupAdded, OnJoinedGroupDeleted, OnGroupInfoChanged,
        OnGroupSwitchChanged;
    engine::Event<const LocalGroupMember&> OnGroupMemberAdded, OnGroupMemberDeleted,
        OnGroupMemberChanged;
    engine::Event<const LocalGroupRequest&> OnGroupApplicationAdded, OnGroupApplicationDeleted,
        OnGroupApplicationAccepted, OnGroupApplicationRejected;
    engine::Event<> OnGroupApplicationsReplaced;  // the list as a whole is another one
    engine::Event<const LocalGroupInvite&> OnGroupBeInvited;
    engine::Event<const std::string& /*groupId*/, const std::string& /*userId*/>
        OnGroupInviteAccepted, OnGroupInviteRejected;
    engine::Event<const LocalGroupRole&> OnGroupRoleAdded, OnGroupRoleUpdate;
    // Nothing when there is no such group.
    engine::Event<const std::optional<LocalGroupFull>&, const Members&> OnGroupInfoReq;
    // The player's own request has arrived; somebody there decides.
    engine::Event<const std::string& /*groupId*/> OnAskedToJoin;
    engine::Event<GroupType, const Groups&> OnGroupSearchResp;
    engine::Event<const Groups&> OnGroupTeamRecommendResp, OnGroupClanRecommendResp;
  };
  Listener listener;
  std::vector<LocalGroupInvite> GroupInvites;  // that were not shown yet, the newest last

  Group() { handler.AddListener(); }

  // The newest invitation that nobody has shown yet.
  std::optional<LocalGroupInvite> PopGroupInvites();
  // Lit while somebody waits to be let into the player's clan.
  void CheckRedGuildApplication();

  void CreateGroup(const pb::GroupInfo& groupInfo, const UserIds& memberList = {});
  void JoinGroup(const std::string& groupId, const std::string& msg = {});
  void QuitGroup(const std::string& groupId);
  void TransferGroup(const std::string& groupId, const std::string& newOwnerId);
  void KickGroupUser(const std::string& groupId, const UserIds& userIds);
  void AddUserToGroup(const std::string& groupId, const UserIds& userIds);

  // Constant::AcceptApplication or RejectApplication.
  void ProcessGroupApplication(const std::string& groupId, const std::string& fromUserId,
                               std::int32_t handleResult);
  void ProcessGroupAllApplication(const std::string& groupId, std::int32_t handleResult);
  void InviteUserToGroup(const std::string& groupId, const UserIds& userIds);
  void AcceptGroupInvite(const std::string& groupId, const std::string& fromUserId);
  void RefuseGroupInvite(const std::string& groupId, const std::string& fromUserId);

  void SetGroupInfo(const pb::GroupInfoForSet& groupInfoForSet);
  void SetGroupMemberInfo(const std::string& groupId, const std::string& userId, std::int32_t role);
  void AddGroupRole(const std::string& groupId, const std::string& roleName);
  void UpdateGroupRole(const LocalGroupRole& groupRole);
  // The event is EventNameConst::GroupMuteSwitch or its like.
  void GroupSwitch(const std::string& groupId, std::int32_t switchValue,
                   std::string_view eventName);

  // What the server knows; the answers reach the tables or the listener.
  void SyncGroupAdminApplicationList();
  void SyncGroupJoinedList();
  void SyncGroupMemberByGroupID(const std::string& groupId, std::int32_t groupType);
  void GetTeamRecommend();
  void GetClanRecommend();
  void SearchGroup(const std::string& keyWord, GroupType groupType);
  void GetGroupInfo(const std::string& groupId);

 private:
  void ProcessGroupInvite(const std::string& groupId, const std::string& fromUserId,
                          std::int32_t handleResult);
  void GetGroupRecommend(std::string_view eventName);

  GroupMsgHandler handler{*this};
};

}  // namespace racer::social
