#pragma once

#include "social/groups/local_group.h"

// What the samples of clans and teams have in common.
namespace racer::social {

// The player's clan and team, as the server would tell them. In the clan he has that role, and
// people ask to join it.
struct SampleGroups {
  static constexpr const char *ClanId = "800102", *TeamId = "700118";

  static LocalGroup JoinClan(std::int32_t ownRole);
  static void JoinTeam();
  static void MeetFriends();
};

}  // namespace racer::social
