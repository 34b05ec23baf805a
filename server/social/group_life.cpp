/*
 * Regular steps, run for the players in the world, that let scripted players answer requests, ask
 * to join, leave clans and invite friends to teams. They use the same functions as the requests of
 * real players, so limits and notifications apply here too. Apart from the applicants'
 * "clanRequests" record, which AskToJoin fills, the steps keep no state of their own and look up
 * the groups each time.
 */
#include <algorithm>
#include <boost/json.hpp>

#include "server/route.h"
#include "server/social/friends.h"
#include "server/social/groups.h"
#include "server/social/online.h"
#include "server/world.h"
#include "social/base/constant.h"

// Lets scripted players act in clans and teams, so that groups are lively even for a single person.
namespace racer::server {

using social::Constant;
using social::GroupRole;
using social::GroupRolePerm;
using social::GroupType;

namespace {

// Answers the player's requests to join clans, except in clans where a person can answer them.
void AcceptApplicants(Player& applicant) {
  // This runs every 2, so a request is answered when it is about 4 to 6 old.
  constexpr std::int64_t Moment = 4;
  if (ReadState<NumbersById>(applicant, "clanRequests").empty()) return;
  NumbersById& asked = GetState<NumbersById>(applicant, "clanRequests");
  std::vector<std::string> groupIds;
  // Copies the ids, because the loop erases entries from the map.
  for (const auto& [groupId, since] : asked) groupIds.emplace_back(groupId);
  for (const std::string& groupId : groupIds) {
    auto group = Group::Find(applicant.GetWorld(), groupId);
    const auto* request = group ? group->FindRequest(applicant.GetUserId()) : nullptr;
    // The group is gone or the request has been answered, perhaps by this function in its previous
    // run, so the record is no longer needed.
    if (!request) {
      asked.erase(groupId);
      continue;
    }
    const std::vector<Player*> doorkeepers = group->GetApprovers();
    const bool isTime = Timers::Now() - request->reqtime() >= Moment;
    // A single real player among the approvers is enough to leave the request to them.
    if (!isTime || doorkeepers.empty() ||
        !std::ranges::all_of(doorkeepers,
                             [](const Player* doorkeeper) { return doorkeeper->IsScripted(); })) {
      continue;
    }
    AnswerRequests(*group, *doorkeepers.front(), {applicant.GetUserId()},
                   group->IsFull() ? Constant::RejectApplication : Constant::AcceptApplication);
  }
}

// Sometimes, a scripted player with similar trophies asks to join the player's clan.
void SendNewcomer(Player& player) {
  constexpr std::size_t MaxRequests = 3, GoodSize = 15;
  constexpr int Chance = 3;
  auto clan = Group::FindOf(player, GroupType::Clan);
  if (!clan || !clan->MayDo(player, GroupRolePerm::GroupApplication)) return;
  if (clan->requests.size() >= MaxRequests || clan->members.size() >= GoodSize) return;
  // Range excludes its upper end, so the result is 0, 1 or 2 and one run in three continues.
  if (player.GetWorld().random.Range(0, Chance) > 0) return;
  Player* const other = FindNeighbour(player);
  // In an open clan the newcomer enters at once. Otherwise the request waits for a member's
  // answer.
  if (other && !Group::FindOf(*other, GroupType::Clan)) AskToJoin(*clan, *other, "");
}

// Shrinks clans of more than 8 members by one scripted player per call. Members with a special
// role stay.
void LetSomebodyGo(Player& player) {
  constexpr std::size_t GoodSize = 8;
  auto clan = Group::FindOf(player, GroupType::Clan);
  if (!clan || clan->members.size() <= GoodSize) return;
  // The loop must end right after Leave, which changes the list of members.
  for (const auto& member : clan->members) {
    Player* one = player.GetWorld().players.Find(member.userinfo().userid());
    if (one && one->IsScripted() && member.rolelevel() == GroupRole::GroupMember)
      return Leave(*clan, *one);
  }
}

// Sometimes, a scripted friend who is online invites the player to a team.
void SendInvitation(Player& player) {
  constexpr int Chance = 3;
  if (Group::FindOf(player, GroupType::Team) || player.GetWorld().random.Range(0, Chance) > 0)
    return;
  // Only the first suitable friend is considered. If that friend's team is full, there is no
  // invitation this time.
  for (Player* other : GetFriends(player)) {
    if (!other->IsScripted() || !IsOnline(*other)) continue;
    auto team = Group::FindOf(*other, GroupType::Team);
    // The friend founds a team if necessary. It is saved first, because the invitation refers to
    // it by id alone.
    if (!team) {
      Group::Info wanted;
      wanted.set_groupname(fmt::format("Player {}'s Team", other->GetUserId()));
      wanted.set_grouptype(static_cast<std::int32_t>(GroupType::Team));
      team.emplace(*other, wanted);
      team->Save();
    }
    if (!team->IsFull()) Invite(*team, *other, player);
    return;
  }
}

const StartStep life(+[](World& world) {
  constexpr double Moment = 2;
  world.players.Every(Moment, &AcceptApplicants);
  world.players.Every(Minute, &SendNewcomer);
  world.players.Every(15 * Minute, &SendInvitation);
  world.players.Every(Hour, &LetSomebodyGo);
});

}  // namespace
}  // namespace racer::server
