#pragma once

#include "net/ws/pb.h"
#include "social/groups/local_group.h"

namespace racer::social {

// The server's records of groups as the client keeps them.
struct GroupConvert {
  static LocalGroup ServerDataToLocal(const pb::GroupInfo& group);
  static LocalAdminGroupRequest ServerDataToLocal(const pb::GroupRequest& request);
  static LocalGroupInvite ServerDataToLocal(const pb::BeInvitedToGroupTips& invitation);
  // The group is that of the message around them, which they need not name again.
  static LocalGroupMember ServerDataToLocal(const std::string& groupId,
                                            const pb::GroupMemberFullInfo& member);
  // Without those who have no id.
  static std::vector<LocalGroupMember> ServerDataToLocal(
      const std::string& groupId,
      const google::protobuf::RepeatedPtrField<pb::GroupMemberFullInfo>& members);
  static std::vector<LocalGroupRole> ServerDataToLocal(const std::string& groupId,
                                                       const pb::GroupRole& roles);
  static LocalGroupRole ServerDataToLocal(const std::string& groupId, const pb::RoleInfo& role);

  static pb::GroupInfo LocalToServerData(const LocalGroup& group);
};

}  // namespace racer::social
