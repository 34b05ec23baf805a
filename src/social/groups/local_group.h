#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/type_description.h"

// The client's records of groups, which are clans and teams. Times are server times.
namespace racer::social {

enum class GroupType { Group = 0, Team = 1, Clan = 2 };

// The IDs of the roles that every group has. Roles created by members start at GroupCustom.
struct GroupRole {
  static constexpr std::int32_t GroupOwner = 1;
  static constexpr std::int32_t GroupManager = 50;
  static constexpr std::int32_t GroupMember = 99;
  static constexpr std::int32_t GroupCustom = 101;
};

// A group that the player belongs to.
struct LocalGroup {
  static constexpr std::string_view PrimaryKey = "GroupID";

  std::string GroupID, GroupName, Notification, Introduction;
  std::string FaceURL;
  std::string OwnerUserID;
  std::uint32_t CreateTime = 0, MemberCount = 0;
  std::string Ex;
  std::int32_t Status = 0;
  std::string CreatorUserID;
  std::int32_t GroupType = 0;
  std::int32_t MuteSwitch = 0;       // 1: members can only read
  std::int32_t InviteSwitch = 0;     // 1: all members can invite; 0: only the owner
  std::int32_t RecommendSwitch = 0;  // 1: suggested to other players
  std::int32_t NeedVerification = 0;
  std::string Lang;
  std::int32_t Trophy = 0, Rank = 0;
  std::int32_t MemberMax = 0;  // below 1 if unknown

  bool Is(social::GroupType type) const { return GroupType == static_cast<std::int32_t>(type); }
  bool operator==(const LocalGroup&) const = default;

  BOOST_DESCRIBE_CLASS(LocalGroup, (),
                       (GroupID, GroupName, Notification, Introduction, FaceURL, OwnerUserID,
                        CreateTime, MemberCount, Ex, Status, CreatorUserID, GroupType, MuteSwitch,
                        InviteSwitch, RecommendSwitch, NeedVerification, Lang, Trophy, Rank,
                        MemberMax),
                       (), ())
};

// A member of a group. Name and avatar are in UserDB.
struct LocalGroupMember {
  static constexpr std::string_view PrimaryKey = "Id";
  static constexpr std::array<std::string_view, 2> Indexed = {"GroupID", "UserID"};

  std::string Id;  // "<group ID>_<user ID>"
  std::string GroupID, UserID;
  std::int32_t RoleLevel = 0;  // a role ID
  std::int32_t JoinTime = 0, JoinSource = 0;
  std::string InviterUserID, OperatorUserID, Ex;

  bool operator==(const LocalGroupMember&) const = default;

  BOOST_DESCRIBE_CLASS(LocalGroupMember, (),
                       (Id, GroupID, UserID, RoleLevel, JoinTime, JoinSource, InviterUserID,
                        OperatorUserID, Ex),
                       (), ())
};

// A role, with its permissions.
struct LocalGroupRole {
  static constexpr std::string_view PrimaryKey = "Id";
  static constexpr std::array<std::string_view, 2> Indexed = {"GroupID", "RoleId"};

  std::string Id;  // "<group ID>_<role ID>"
  std::string GroupID;
  std::int32_t RoleId = 0;
  std::string RoleName;         // empty for the default name
  std::uint32_t RolePower = 0;  // a bit for each GroupRolePerm
  std::int32_t NotEditable = 0;

  bool operator==(const LocalGroupRole&) const = default;

  BOOST_DESCRIBE_CLASS(LocalGroupRole, (), (Id, GroupID, RoleId, RoleName, RolePower, NotEditable),
                       (), ())
};

// An application to join a group. Only the latest one of each user is kept. Visible to members who
// can answer it.
struct LocalGroupRequest {
  static constexpr std::string_view PrimaryKey = "Id";
  static constexpr std::array<std::string_view, 1> Indexed = {"GroupID"};

  std::string Id;  // "<group ID>_<user ID>"
  std::string GroupID, CreatorUserID, GroupName, Notification, Introduction, GroupFaceURL;
  std::int32_t Status = 0, GroupType = 0;
  std::string OwnerUserID;
  std::string UserID;             // the applicant
  std::int32_t HandleResult = 0;  // such as Constant::AcceptApplication
  std::string ReqMsg;
  std::int32_t ReqTime = 0;
  std::string HandleUserID, Ex;
  std::int32_t JoinSource = 0;
  std::string InviterUserID;

  bool operator==(const LocalGroupRequest&) const = default;

  BOOST_DESCRIBE_CLASS(LocalGroupRequest, (),
                       (Id, GroupID, CreatorUserID, GroupName, Notification, Introduction,
                        GroupFaceURL, Status, GroupType, OwnerUserID, UserID, HandleResult, ReqMsg,
                        ReqTime, HandleUserID, Ex, JoinSource, InviterUserID),
                       (), ())
};

// An application to a group in which the player can answer it. Only these are stored.
struct LocalAdminGroupRequest : LocalGroupRequest {
  BOOST_DESCRIBE_CLASS(LocalAdminGroupRequest, (LocalGroupRequest), (), (), ())
};

// An invitation of the player to a group. Never stored.
struct LocalGroupInvite {
  std::string GroupID, GroupName;
  std::int32_t GroupType = 0;
  std::string InviterUserID;
};

struct LocalGroupFull {
  social::LocalGroup LocalGroup;
  std::vector<LocalGroupRole> GroupRoleList;
};

}  // namespace racer::social
