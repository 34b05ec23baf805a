#pragma once

#include <optional>
#include <string>
#include <vector>

#include "net/ws/pb.h"
#include "social/groups/local_group.h"

namespace racer::social {

class Group;

// The player's team, as it stands in his database at that moment. He is in one at most.
struct TeamHandler {
  static std::optional<LocalGroup> GetLocalTeam();
  static bool IsInTeam() { return GetLocalTeam().has_value(); }
  static std::vector<LocalGroupMember> GetLocalTeamMembers();
  static std::string GetOwnerId();
  // A team of the player's own, as it begins.
  static pb::GroupInfo MakeTeam();
  // Who has no team founds one with that friend. False, with a word to the player, when he may not.
  static bool InviteUserToGroup(const std::string& userId);
};

// Asks the player whether he wants to join when somebody invites him.
class TeamInviteHandler : public engine::Tracked {
 public:
  explicit TeamInviteHandler(Group& groups);
  // Asks about the newest invitation. The lobby calls it when it stands free.
  void TryShowNotification();

 private:
  void OnGroupBeInvited(const LocalGroupInvite&);

  Group& groups;
};

}  // namespace racer::social
