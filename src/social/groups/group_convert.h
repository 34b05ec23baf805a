#pragma once

#include "net/ws/pb.h"
#include "social/groups/local_group.h"

namespace racer::social {

// Converts between the server's and the client's records of groups.
struct GroupConvert {
  static LocalGroup ServerDataToLocal(const pb::GroupInfo& group);
  static LocalAdminGroupRequest ServerDataToLocal(const pb::GroupRequest& request);
  static LocalGroupInvite ServerDataToLocal(const pb::BeInvitedToGroupTips& invitation);
  // `groupId` is used if the member itself does not name its group.
  static LocalGroupMember ServerDataToLocal(const std::string& groupId,
                                            const pb::GroupMemberFullInfo& member);
  // Leaves out members without an ID.
  static std::vector<LocalGroupMember> ServerDataToLocal(
      const std::string& groupId,
      const google::protobuf::RepeatedPtrField<pb::GroupMemberFullInfo>& members);
  static std::vector<LocalGroupRole> ServerDataToLocal(const std::string& groupId,
                                                       const pb::GroupRole& roles);
  static LocalGroupRole ServerDataToLocal(const std::string& groupId, const pb::RoleInfo& role);

  static pb::GroupInfo LocalToServerData(const LocalGroup& group);
};

}  // namespace racer::social
