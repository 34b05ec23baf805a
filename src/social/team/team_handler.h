#pragma once

#include <optional>
#include <set>
#include <string>
#include <vector>

#include "net/push/awaited_answer.h"
#include "social/groups/local_group.h"

namespace racer::social {

class Group;

// The player's team, read from the database on each call. A player is in one team at most.
struct TeamHandler {
  static std::optional<LocalGroup> GetLocalTeam();
  static bool IsInTeam() { return GetLocalTeam().has_value(); }
  static std::vector<LocalGroupMember> GetLocalTeamMembers();
  static std::string GetOwnerId();
  // In a team, only the leader may invite players, unless InviteSwitch is on.
  static bool CanInvite();
  // Returns false, and tells the player, if inviting is not allowed.
  static bool InviteUserToGroup(const std::string& userId);
  // If the player's current team has other members, only shows a message.
  static void Join(const std::string& groupId);
};

// Founds the player's team and invites friends to it. Also asks the player about invitations to
// other teams.
class TeamInviteHandler : public engine::Tracked {
 public:
  explicit TeamInviteHandler(Group& groups);
  // Founds only one team, however often it is called before the team exists.
  void Found(const std::string& firstFriend = {});
  // If the player has no team, founds one with that friend. Friends invited in the meantime are
  // invited when the team exists.
  void Invite(const std::string& userId);
  // Asks the player about the newest invitation, and again later if there is no answer. Called by
  // the lobby and the team's screen when nothing covers them.
  void TryShowNotification();
  // Tells the player when that team has been joined.
  void Await(const std::string& groupId) { awaited = groupId; }

 private:
  void OnFounded(bool isDone);
  void OnTeamAdded(const LocalGroup& team);
  void OnGroupBeInvited(const LocalGroupInvite&);
  void OnQuestionClosed(const LocalGroupInvite& invitation);
  void Answer(const LocalGroupInvite& invitation, bool isAccepted);
  void OnJoinedGroupAdded(const LocalGroup& group);

  Group& groups;
  bool isAsking = false;
  std::string awaited;  // ID of the team that the player wants to join
  net::AwaitedAnswer founding;
  std::string first;             // the friend who becomes a member when the team is created
  std::set<std::string> others;  // the friends who are invited when the team exists
};

}  // namespace racer::social
