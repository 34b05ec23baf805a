#pragma once

#include <optional>
#include <set>
#include <string>
#include <vector>

#include "net/push/awaited_answer.h"
#include "social/groups/local_group.h"

namespace racer::social {

class Group;

// The player's team, as it stands in his database at that moment. He is in one at most.
struct TeamHandler {
  static std::optional<LocalGroup> GetLocalTeam();
  static bool IsInTeam() { return GetLocalTeam().has_value(); }
  static std::vector<LocalGroupMember> GetLocalTeamMembers();
  static std::string GetOwnerId();
  // Only its leader may, unless the team's rule lets all.
  static bool MayInvite();
  // False, with a word to the player, when he may not.
  static bool InviteUserToGroup(const std::string& userId);
  // Who has friends in his own stays there.
  static void Join(const std::string& groupId);
};

// Founds the player's team, invites friends into it, and asks him whether he wants to join when
// somebody invites him.
class TeamInviteHandler : public engine::Tracked {
 public:
  explicit TeamInviteHandler(Group& groups);
  // Once, however often it is asked for before the team is there.
  void Found(const std::string& firstFriend = {});
  // Who has no team founds one with that friend. Others whom he invites meanwhile follow.
  void Invite(const std::string& userId);
  // Asks about the newest invitation. The lobby calls it when it stands free, and so does the
  // team's page. A question that closes without an answer comes again.
  void TryShowNotification();
  // The player wants to be in that team, and hears when he is.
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
  std::string awaited;  // the team that he wants to be in
  net::AwaitedAnswer founding;
  std::string first;             // comes with the new team
  std::set<std::string> others;  // wait for it
};

}  // namespace racer::social
