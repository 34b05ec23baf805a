/*
 * Turns server messages into local records, and groups also back into messages. Transfer::Adapt
 * makes the record, and the code here then sets what comes from a nested message, such as the user
 * ID, or is derived, such as the key. The keys come from GroupDB::MakeId, which GroupDB also uses
 * for its lookups.
 */
#include "social/groups/group_convert.h"

#include "net/copy/transfer.h"
#include "social/groups/group_db.h"

namespace racer::social {

using net::Transfer;

LocalGroup GroupConvert::ServerDataToLocal(const pb::GroupInfo& group) {
  return Transfer::Adapt<LocalGroup>(group);
}

pb::GroupInfo GroupConvert::LocalToServerData(const LocalGroup& group) {
  return Transfer::Adapt<pb::GroupInfo>(group);
}

LocalGroupMember GroupConvert::ServerDataToLocal(const std::string& groupId,
                                                 const pb::GroupMemberFullInfo& member) {
  auto local = Transfer::Adapt<LocalGroupMember>(member);
  // Has to come before MakeId, which needs the final group ID. A member "u2" without a group,
  // converted for "g1", gets the key "g1_u2".
  if (local.GroupID.empty()) local.GroupID = groupId;
  local.UserID = member.userinfo().userid();
  local.Id = GroupDB::MakeId(local.GroupID, local.UserID);
  return local;
}

std::vector<LocalGroupMember> GroupConvert::ServerDataToLocal(
    const std::string& groupId,
    const google::protobuf::RepeatedPtrField<pb::GroupMemberFullInfo>& members) {
  std::vector<LocalGroupMember> locals;
  for (const pb::GroupMemberFullInfo& member : members) {
    // Without a user ID, such members of a group would all share one key, such as "g1_".
    if (member.userinfo().userid().empty()) continue;
    locals.push_back(ServerDataToLocal(groupId, member));
  }
  return locals;
}

// Copies the group after the request, so that the group's Ex replaces the request's Ex.
LocalAdminGroupRequest GroupConvert::ServerDataToLocal(const pb::GroupRequest& request) {
  auto local = Transfer::Adapt<LocalAdminGroupRequest>(request);
  Transfer::Adapt(request.groupinfo(), local);
  // Set after both copies, so that neither can overwrite these fields.
  local.UserID = request.userinfo().userid();
  local.GroupFaceURL = request.groupinfo().faceurl();
  local.ReqTime = static_cast<std::int32_t>(request.reqtime());
  local.Id = GroupDB::MakeId(local.GroupID, local.UserID);
  return local;
}

LocalGroupInvite GroupConvert::ServerDataToLocal(const pb::BeInvitedToGroupTips& invitation) {
  const pb::GroupInfo& group = invitation.group();
  // The order of the values has to match LocalGroupInvite.
  return {group.groupid(), group.groupname(), group.grouptype(), invitation.fromuser().userid()};
}

std::vector<LocalGroupRole> GroupConvert::ServerDataToLocal(const std::string& groupId,
                                                            const pb::GroupRole& roles) {
  std::vector<LocalGroupRole> locals;
  for (const pb::RoleInfo& role : roles.roleinfo()) {
    locals.push_back(ServerDataToLocal(groupId, role));
  }
  return locals;
}

LocalGroupRole GroupConvert::ServerDataToLocal(const std::string& groupId,
                                               const pb::RoleInfo& role) {
  auto local = Transfer::Adapt<LocalGroupRole>(role);
  // The group comes from the caller, and role 3 of "g1" gets the key "g1_3".
  local.GroupID = groupId;
  local.Id = GroupDB::MakeId(groupId, role.roleid());
  return local;
}

}  // namespace racer::social
