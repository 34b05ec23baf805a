#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/type_description.h"

// What the client keeps of groups: clans and teams. Times are those of the server.
namespace racer::social {

enum class GroupType { Group = 0, Team = 1, Clan = 2 };

// The ids of the roles that every group has. Others are made by its members.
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
  std::int32_t MuteSwitch = 0;       // 1: only reading
  std::int32_t InviteSwitch = 0;     // 1: every member may invite, else only the owner
  std::int32_t RecommendSwitch = 0;  // 1: shown to others
  std::int32_t NeedVerification = 0;
  std::string Lang;
  std::int32_t Trophy = 0, Rank = 0;
  std::int32_t MemberMax = 0;  // below 1: not known

  bool Is(social::GroupType type) const { return GroupType == static_cast<std::int32_t>(type); }
  bool operator==(const LocalGroup&) const = default;

  BOOST_DESCRIBE_CLASS(LocalGroup, (),
                       (GroupID, GroupName, Notification, Introduction, FaceURL, OwnerUserID,
                        CreateTime, MemberCount, Ex, Status, CreatorUserID, GroupType, MuteSwitch,
                        InviteSwitch, RecommendSwitch, NeedVerification, Lang, Trophy, Rank,
                        MemberMax),
                       (), ())
};

// A member of such a group. Name and picture are in UserDB.
struct LocalGroupMember {
  static constexpr std::string_view PrimaryKey = "Id";
  static constexpr std::array<std::string_view, 2> Indexed = {"GroupID", "UserID"};

  std::string Id;  // "group_user"
  std::string GroupID, UserID;
  std::int32_t RoleLevel = 0;  // the id of a role
  std::int32_t JoinTime = 0, JoinSource = 0;
  std::string InviterUserID, OperatorUserID, Ex;

  bool operator==(const LocalGroupMember&) const = default;

  BOOST_DESCRIBE_CLASS(LocalGroupMember, (),
                       (Id, GroupID, UserID, RoleLevel, JoinTime, JoinSource, InviterUserID,
                        OperatorUserID, Ex),
                       (), ())
};

// What members of one role may do.
struct LocalGroupRole {
  static constexpr std::string_view PrimaryKey = "Id";
  static constexpr std::array<std::string_view, 2> Indexed = {"GroupID", "RoleId"};

  std::string Id;  // "group_role"
  std::string GroupID;
  std::int32_t RoleId = 0;
  std::string RoleName;         // empty: as the role's id is called
  std::uint32_t RolePower = 0;  // a bit for each GroupRolePerm
  std::int32_t NotEditable = 0;

  bool operator==(const LocalGroupRole&) const = default;

  BOOST_DESCRIBE_CLASS(LocalGroupRole, (), (Id, GroupID, RoleId, RoleName, RolePower, NotEditable),
                       (), ())
};

// Somebody who wants to join; the last time counts. Those who may decide see it.
struct LocalGroupRequest {
  static constexpr std::string_view PrimaryKey = "Id";
  static constexpr std::array<std::string_view, 1> Indexed = {"GroupID"};

  std::string Id;  // "group_user"
  std::string GroupID, CreatorUserID, GroupName, Notification, Introduction, GroupFaceURL;
  std::int32_t Status = 0, GroupType = 0;
  std::string OwnerUserID;
  std::string UserID;             // who wants it
  std::int32_t HandleResult = 0;  // Constant::AcceptApplication and its like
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

// The stored ones: for groups in which the player decides.
struct LocalAdminGroupRequest : LocalGroupRequest {
  BOOST_DESCRIBE_CLASS(LocalAdminGroupRequest, (LocalGroupRequest), (), (), ())
};

// Somebody wants the player in a group. Never stored.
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
