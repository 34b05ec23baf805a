#pragma once

#include "social/groups/local_group.h"

// Shared by the samples of clans and teams.
namespace racer::social {

// Simulates the server's pushes about the player's clan, team and friends. In the clan, the player
// has the role `ownRole`, and other players apply to join.
struct SampleGroups {
  static constexpr const char *ClanId = "800102", *TeamId = "700118";

  static LocalGroup JoinClan(std::int32_t ownRole);
  static void JoinTeam();
  static void AddFriends();
};

}  // namespace racer::social
