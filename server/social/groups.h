#pragma once

#include <optional>
#include <string>
#include <vector>

#include "server/player_state.h"
#include "social/groups/group_role_util.h"

// Clans and teams. A player is in at most one clan and one team.
namespace racer::server {

// A copy of a clan's or team's current data. Save writes it back.
class Group {
 public:
  using Info = server_api_params::GroupInfo;
  using Member = server_api_params::GroupMemberFullInfo;
  using Request = server_api_params::GroupRequest;

  static std::optional<Group> Find(World& world, const std::string& groupId);
  // The player's clan or team.
  static std::optional<Group> FindOf(Player& player, social::GroupType type);
  // Creates a group that the player owns. It is not stored before Save.
  Group(Player& owner, const Info& wanted);

  Info info;
  // Members and requests contain only the ids of their players. The Make functions add the rest,
  // such as names.
  std::vector<Member> members;
  std::vector<Request> requests;  // requests to join, the oldest first

  bool IsClan() const { return info.grouptype() == static_cast<int>(social::GroupType::Clan); }
  bool IsOwner(const Player& player) const { return info.owneruserid() == player.GetUserId(); }
  bool IsFull() const;
  Member* FindMember(const std::string& userId);
  Request* FindRequest(const std::string& userId);
  server_api_params::RoleInfo* FindRole(std::int32_t roleId);
  // Returns the player's permissions as bits of GroupRolePerm. In a team, only the owner has
  // permissions.
  std::uint32_t GetPower(const Player& player);
  bool MayDo(const Player& player, social::GroupRolePerm permission);
  std::vector<Player*> GetPlayers() const;
  // Returns the members who can accept requests to join.
  std::vector<Player*> GetApprovers();

  // The Make functions return the stored data with everything else that the game shows, such as
  // names.
  Info MakeInfo() const;
  Member MakeMember(const Member& member) const;
  Request MakeRequest(const Request& request) const;
  google::protobuf::RepeatedPtrField<Member> MakeMembers() const;

  // Notifies all connected members other than `except`. `type` is one of social::Constant.
  void NotifyMembers(std::int32_t type, const google::protobuf::Message& detail,
                     const Player* except = nullptr) const;
  // Pushes the group's current data, such as name and trophies, to all members except `newcomer`,
  // who receives it anyway.
  void PushInfo(const Player* newcomer = nullptr) const;
  // Adds a notice about the player to the group's chat.
  void Note(Player& player, std::int32_t type) const;
  void Save();

 private:
  explicit Group(World& world) : world(world) {}
  bool ForgetDeleted();  // returns false if no member is left

  World& world;
};

// Pushes the player's current name, avatar and trophies to the members of their groups.
void UpdateGroups(Player& player);

// These functions notify the members. Enter makes the player leave their former clan or team.
void Enter(Group& group, Player& player);
void Leave(Group& group, Player& player);
void LeaveGroups(Player& player);
void Kick(Group& group, Player& player);
// Whether the group has removed the player within the last day. If so, the player can only join
// again if a member agrees.
bool WasKickedFrom(Player& player, const std::string& groupId);
// Makes another member the owner.
void TransferOwnership(Group& group, Player& owner, const Player& successor);
// Asks to join the group. Returns 0, or why it is not possible. Also returns 0 for members.
Refusal AskToJoin(Group& group, Player& player, const std::string& words);
void Invite(Group& group, Player& inviter, Player& invited);
// Called at the login. Pushes all unanswered invitations.
void PushInvitations(Player& player);
// Handles the answer to an invitation. `inviter` may be null. Returns 0, or why the player cannot
// join.
Refusal AnswerInvitation(Player& invited, Player* inviter, const std::string& groupId,
                         std::int32_t result);
// Accepts or rejects requests to join. Returns 0, or why it was not possible for one of them.
Refusal AnswerRequests(Group& group, const Player& doorkeeper,
                       const std::vector<std::string>& userIds, std::int32_t result);

// Withdraws the player's requests to join clans. Called when the player has joined or founded a
// clan.
void WithdrawRequests(Player& player);

// An invitation to a group.
struct Invitation {
  std::string from;
  bool isTold = false;
  BOOST_DESCRIBE_CLASS(Invitation, (), (from, isTold), (), ())
};
std::map<std::string, Invitation>& GetInvitations(Player& player);  // by group

// Returns the names of all groups of a type, by id.
const boost::json::object& GetGroupNames(World& world, social::GroupType type);
// Adds what others see of the player's clan.
void FillClan(Player& player, server_api_params::UserInfo& user);

}  // namespace racer::server
