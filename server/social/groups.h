#pragma once

#include <optional>
#include <string>
#include <vector>

#include "server/player_state.h"
#include "social/groups/group_role_util.h"

// Clans and teams. Everybody is in one of each at most.
namespace racer::server {

// One of them as it is at this moment: a copy, which Save keeps.
class Group {
 public:
  using Info = server_api_params::GroupInfo;
  using Member = server_api_params::GroupMemberFullInfo;
  using Request = server_api_params::GroupRequest;

  static std::optional<Group> Find(World& world, const std::string& groupId);
  // The player's clan or team.
  static std::optional<Group> FindOf(Player& player, social::GroupType type);
  // A new one, which belongs to the player. It is not kept yet.
  Group(Player& owner, const Info& wanted);

  Info info;
  std::vector<Member> members;    // of the people here and below only the id is kept
  std::vector<Request> requests;  // of those who want to join, the oldest first

  bool IsClan() const { return info.grouptype() == static_cast<int>(social::GroupType::Clan); }
  bool IsOwner(const Player& player) const { return info.owneruserid() == player.GetUserId(); }
  bool IsFull() const;
  Member* FindMember(const std::string& userId);
  Request* FindRequest(const std::string& userId);
  server_api_params::RoleInfo* FindRole(std::int32_t roleId);
  // Bits of GroupRolePerm. In a team only the owner has power.
  std::uint32_t GetPower(const Player& player);
  bool MayDo(const Player& player, social::GroupRolePerm permission);
  std::vector<Player*> GetPlayers() const;
  // Who may let others in.
  std::vector<Player*> GetDoorkeepers();

  // With all that the client shows.
  Info MakeInfo() const;
  Member MakeMember(const Member& member) const;
  Request MakeRequest(const Request& request) const;
  google::protobuf::RepeatedPtrField<Member> MakeMembers() const;

  // To the members who play now, but for one; a notification of the type that Constant names.
  void Tell(std::int32_t type, const google::protobuf::Message& detail,
            const Player* except = nullptr) const;
  // What it is like now, such as its name and trophies. Who has just entered hears it anyway.
  void TellInfo(const Player* newcomer = nullptr) const;
  // A line in the group's chat about that player.
  void Note(Player& player, std::int32_t type) const;
  void Save();

 private:
  explicit Group(World& world) : world(world) {}
  bool ForgetDeleted();  // false when nobody is left

  World& world;
};

// The members of his groups see how the player is now: his name, picture and trophies.
void TellGroups(Player& player);

// Everybody hears of it. Whoever enters leaves his former team, and no other clan waits for him.
void Enter(Group& group, Player& player);
void Leave(Group& group, Player& player);
void LeaveGroups(Player& player);
void Kick(Group& group, Player& player);
// For a day somebody there has to let him in again.
bool IsThrownOut(Player& player, const std::string& groupId);
// Another member leads from now on.
void PassOn(Group& group, Player& owner, const Player& successor);
// The player would like to join. 0, or why he cannot; also 0 when he has joined already.
Refusal AskToJoin(Group& group, Player& player, const std::string& words);
void Invite(Group& group, Player& inviter, Player& invited);
// All that he has not answered, when he comes.
void TellInvitations(Player& player);
// What the invited one says. The inviter may be gone. 0, or why he cannot have what he wants.
Refusal AnswerInvitation(Player& invited, Player* inviter, const std::string& groupId,
                         std::int32_t result);
// What a doorkeeper says to those who asked. 0, or why it could not be for one of them.
Refusal AnswerRequests(Group& group, const Player& doorkeeper,
                       const std::vector<std::string>& userIds, std::int32_t result);

// A group that would like to have the player.
struct Invitation {
  std::string from;
  bool isTold = false;
  BOOST_DESCRIBE_CLASS(Invitation, (), (from, isTold), (), ())
};
std::map<std::string, Invitation>& GetInvitations(Player& player);  // by group

// Ids and names of all groups of a kind.
const boost::json::object& GetGroupNames(World& world, social::GroupType type);
// What others see of the player's clan.
void FillClan(Player& player, server_api_params::UserInfo& user);

}  // namespace racer::server
