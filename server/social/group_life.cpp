#include <algorithm>
#include <boost/json.hpp>

#include "server/route.h"
#include "server/social/friends.h"
#include "server/social/groups.h"
#include "server/social/online.h"
#include "server/world.h"
#include "social/base/constant.h"

// What scripted players do in clans and teams, so that one person alone meets a living world.
namespace racer::server {

using social::Constant;
using social::GroupRole;
using social::GroupRolePerm;
using social::GroupType;

namespace {

// Clans in which no person decides let people in after a moment.
void OpenDoors(World& world) {
  constexpr std::int64_t Moment = 4;
  for (Player* applicant : world.players.GetConnected()) {
    NumbersById& asked = GetState<NumbersById>(*applicant, "clanRequests");
    std::vector<std::string> groupIds;
    for (const auto& [groupId, since] : asked) groupIds.emplace_back(groupId);
    for (const std::string& groupId : groupIds) {
      auto group = Group::Find(world, groupId);
      const auto* request = group ? group->FindRequest(applicant->GetUserId()) : nullptr;
      if (!request) {
        asked.erase(groupId);
        continue;
      }
      const std::vector<Player*> doorkeepers = group->GetDoorkeepers();
      const bool isTime = Timers::Now() - request->reqtime() >= Moment;
      if (!isTime || doorkeepers.empty() ||
          !std::all_of(doorkeepers.begin(), doorkeepers.end(),
                       [](const Player* doorkeeper) { return doorkeeper->IsScripted(); })) {
        continue;
      }
      AnswerRequests(*group, *doorkeepers.front(), {applicant->GetUserId()},
                     group->IsFull() ? Constant::RejectApplication : Constant::AcceptApplication);
    }
  }
}

// People of about the same trophies hear of a person's clan.
void SendNewcomers(World& world) {
  constexpr std::size_t MostRequests = 3, GoodSize = 15;
  constexpr int Chance = 3;
  for (Player* player : world.players.GetConnected()) {
    auto clan = Group::FindOf(*player, GroupType::Clan);
    if (!clan || !clan->MayDo(*player, GroupRolePerm::GroupApplication)) continue;
    if (clan->requests.size() >= MostRequests || clan->members.size() >= GoodSize) continue;
    if (world.random.Range(0, Chance) > 0) continue;
    for (Player* other : RecommendPlayers(*player, MostRequests)) {
      if (!other->IsScripted() || Group::FindOf(*other, GroupType::Clan)) continue;
      AskToJoin(*clan, *other, "");
      break;
    }
  }
}

void LetSomebodyGo(World& world) {
  constexpr std::size_t GoodSize = 8;
  for (Player* player : world.players.GetConnected()) {
    auto clan = Group::FindOf(*player, GroupType::Clan);
    if (!clan || clan->members.size() <= GoodSize) continue;
    const auto leaver = std::find_if(clan->members.begin(), clan->members.end(), [&](auto& member) {
      const Player* one = world.players.Find(member.userinfo().userid());
      return one && one->IsScripted() && member.rolelevel() == GroupRole::GroupMember;
    });
    if (leaver != clan->members.end()) {
      Leave(*clan, *world.players.Find(leaver->userinfo().userid()));
    }
  }
}

// A friend who is online would like to race together.
void SendInvitations(World& world) {
  constexpr int Chance = 3;
  for (Player* player : world.players.GetConnected()) {
    if (Group::FindOf(*player, GroupType::Team) || world.random.Range(0, Chance) > 0) continue;
    for (Player* other : GetFriends(*player)) {
      if (!other->IsScripted() || !IsOnline(*other)) continue;
      auto team = Group::FindOf(*other, GroupType::Team);
      if (!team) {
        Group::Info wanted;
        wanted.set_groupname(fmt::format("Player {}'s Team", other->GetUserId()));
        wanted.set_grouptype(static_cast<std::int32_t>(GroupType::Team));
        team.emplace(*other, wanted);
        team->Save();
      }
      if (!team->IsFull()) Invite(*team, *other, *player);
      break;
    }
  }
}

const StartStep life(+[](World& world) {
  constexpr double Moment = 2;
  world.timers.Every(Moment, [&world] { OpenDoors(world); });
  world.timers.Every(Minute, [&world] { SendNewcomers(world); });
  world.timers.Every(15 * Minute, [&world] { SendInvitations(world); });
  world.timers.Every(Hour, [&world] { LetSomebodyGo(world); });
});

}  // namespace
}  // namespace racer::server
