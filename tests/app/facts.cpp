/*
 * Turns the state held by the game's services into a flat map from readable names to texts, and
 * compares two such maps. CollectFacts passes one map through the collectors in turn, and each
 * adds the facts of its own area. The collectors share nothing but this map and assign by name, so
 * a name used twice would keep only the later text. FindDifferences then needs no knowledge of the
 * services, because it compares names and texts alone.
 */
#include "app/facts.h"

#include <fmt/ranges.h>

#include <set>

#include "athletes/dress_up/athlete_dress_up.h"
#include "core/services/context.h"
#include "economy/gifts/offline_res.h"
#include "economy/resources/currency_manager.h"
#include "economy/shop/goods_manager.h"
#include "home/beat_run/beat_run_manager.h"
#include "home/hub/hub_manager.h"
#include "modes/arena/arena_manager.h"
#include "modes/pvp/pvp_manager.h"
#include "modes/relay_race/relay_race_manager.h"
#include "modes/timing_race/timing_race_manager.h"
#include "net/account/login_helper.h"
#include "progression/battle_pass/battle_pass_manager.h"
#include "progression/career_road/career_road_mgr.h"
#include "progression/tasks/task_manager.h"
#include "roster/athletes/athlete.h"
#include "social/friends/friend.h"
#include "social/groups/group_db.h"
#include "social/mail/mail_manager.h"
#include "social/user/user_db.h"

namespace racer::app {
namespace {

using core::Context;
using economy::ResHandler;

// Copies the items into a set ordered by value, so that the resulting text depends only on which
// items are present and not on the order in which the source yields them.
std::set<std::int32_t> Sorted(const engine::OrderedSet<std::int32_t>& items) {
  return {items.begin(), items.end()};
}
// Writes a map as text in ascending order of its keys, whatever order the map itself has. Values
// are cast to integers, so flags and enumerations appear as numbers: 3 → true and 1 → false become
// "{1: 0, 3: 1}". Keys must convert to an integer without a cast.
template <class Map>
std::string List(const Map& numbers) {
  std::map<std::int64_t, std::int64_t> sorted;
  for (const auto& [key, value] : numbers) sorted[key] = static_cast<std::int64_t>(value);
  return fmt::format("{}", sorted);
}

// Puts all attributes of an athlete into one text, so a change in any of them is reported once,
// with the whole athlete on both sides. An athlete wearing 12 and 5 ends in "wears 5,12".
void CollectAthletes(Facts& facts) {
  for (const auto& [id, athlete] : Context::Services<roster::Athlete>().AthleteInfoDict) {
    facts[fmt::format("athlete {}", id)] = fmt::format(
        "{} {} level {} star {} power {} skin {} wears {}", athlete->BasicInfo.ModelId,
        athlete->Name, athlete->Lv, athlete->BasicInfo.Star, athlete->BasicInfo.CombatPower,
        athlete->SkinId, fmt::join(Sorted(athlete->FashionSet), ","));
  }
  const auto clothes = Sorted(Context::Services<athletes::AthleteDressUp>().ItemSet);
  facts["clothes"] = fmt::format("{}", fmt::join(clothes, ","));
}

void CollectEconomy(Facts& facts) {
  // Only the items listed here are compared; a new currency stays unnoticed until its number is
  // added.
  for (const int item :
       {101, 201, 301, 401, 501, 601, 701, 801, 901, 1001, 1101, 1201, 1301, 122, 222, 10122}) {
    facts[fmt::format("balance of {}", item)] = std::to_string(ResHandler::GetResCnt(item));
  }
  for (const auto& [id, goods] : Context::Services<economy::GoodsManager>().ViewModelDict) {
    facts[fmt::format("stock of goods {}", id)] = std::to_string(goods->BuyLeft);
  }
  const auto& gifts = Context::Services<economy::OfflineRes>();
  facts["idle rewards"] = fmt::format("level {}, claimed {}", gifts.Level, gifts.LastClaimTime);
}

void CollectProgress(Facts& facts) {
  for (const auto& [id, group] : Context::Services<progression::TaskManager>().GroupDict) {
    for (const auto& [taskId, task] : group.TaskDict) {
      // The name holds both numbers, so that equal task numbers in different groups do not
      // overwrite each other.
      facts[fmt::format("task {} of group {}", taskId, id)] =
          fmt::format("{} of {}, status {}", task->CurProg, task->Prog, int(task->Status));
    }
  }
  // Needs a current season pass, because the result is dereferenced at once.
  const progression::LocalBP& pass =
      *Context::Services<progression::BattlePassManager>().GetNowBp();
  facts["season pass"] = fmt::format("season {}, level {}, {} points, free {}", pass.Sid, pass.BpLv,
                                     pass.BpProg, List(pass.FreeClaimState));
  const auto& road = Context::Services<progression::CareerRoadMgr>();
  facts["career road"] = fmt::format("{} of {}", road.GetClaimIndex(), road.GetAllowClaimIndex());
}

void CollectRaces(Facts& facts) {
  const auto& races = Context::Services<modes::PvPManager>();
  facts["trophies"] = std::to_string(races.MaxTrophy);
  // A missing ticket becomes a text of its own, so it still differs from a ticket that the other
  // side has.
  facts["next track"] = races.GetTicket() ? races.GetTicket()->MatchToken : "none";
  for (const auto& [map, record] : races.PvpBestRecord) {
    facts[fmt::format("best time on {}", map)] =
        fmt::format("{} by {}", record.mintime(), record.modelid());
  }
  facts["league"] =
      fmt::format("{} stars, period {}", races.League.Data.Score, races.League.Data.Id);
  const modes::ArenaData& arena = Context::Services<modes::ArenaManager>().ArenaData;
  facts["arena"] = fmt::format("season {}, score {}, {} tickets", arena.Id, arena.Score,
                               arena.TicketData.LeftCount);
  for (const auto& [type, athletes] : arena.LayoutData.LayoutData) {
    // Keeps the order of the lineup, so 3,5 and 5,3 count as different.
    facts[fmt::format("lineup {}", int(type))] = fmt::format("{}", fmt::join(athletes, ","));
  }
}

void CollectActivities(Facts& facts) {
  const auto songs = Context::Services<home::BeatRunManager>().BeatRunUserData;
  facts["songs"] = songs ? List(songs->LevelScore) : "none";
  for (const auto& race : {Context::Services<modes::RelayRaceManager>().GetRaceData(1001),
                           Context::Services<modes::TimingRaceManager>().GetRaceData(901)}) {
    // A missing race adds no fact. If only one side has the race, the difference shows up as a
    // missing name.
    if (!race) continue;
    facts["activity on " + race->GameTicket.MatchToken] =
        fmt::format("{}, {} medals", race->GetScore(), race->ClaimCount);
  }
}

void CollectHome(Facts& facts) {
  const auto& hub = Context::Services<home::HubManager>();
  // Relies on the games being numbered from 1 without gaps, with this one last. A game numbered
  // after it would be left out.
  for (int game = 1; game <= static_cast<int>(home::GameModel::GameWeightLift); ++game) {
    facts[fmt::format("best score in game {}", game)] =
        std::to_string(hub.GetBestScore(home::GameModel(game)));
  }
  // Sorted, unlike the lineups, so only who is at home matters.
  facts["athletes at home"] = fmt::format("{}", fmt::join(Sorted(hub.HubData->AthleteLayout), ","));
  facts["lamp"] = List(hub.HubData->InteractStateDict);
  for (const auto& [athlete, play] : hub.HubData->AthletePlayDict) {
    facts[fmt::format("place of athlete {}", athlete)] =
        fmt::format("{} at {}", play.InteractId, play.PlayIndex);
  }
}

void CollectPeople(Facts& facts) {
  for (const social::LocalMailModel& mail :
       Context::Services<social::MailManager>().GetThisMails()) {
    facts[fmt::format("mail {}", mail.Id)] = fmt::format("read status {}", mail.IsReviewed);
  }
  for (const social::LocalFriend& friendship : social::FriendDB::GetFriendList()) {
    // The name alone carries the information; the text is the same for each friend.
    facts["friend " + friendship.FriendUserID] = "yes";
  }
  for (const social::LocalGroup& group : social::GroupDB::GetJoinedGroupList()) {
    facts["group " + group.GroupID] =
        fmt::format("{} of {}, {} members", group.GroupName, group.OwnerUserID, group.MemberCount);
    for (const auto& member : social::GroupDB::GetGroupMemberListByGroupID(group.GroupID)) {
      facts["member " + member.Id] = fmt::format("role {}", member.RoleLevel);
    }
  }
  const auto self = social::UserDBCache::GetUserInfoEx(net::LoginHelper::GetUserId());
  facts["likes"] = std::to_string(self.PraiseNum);
}

}  // namespace

Facts CollectFacts() {
  Facts facts;
  // A new collector takes effect only once it is listed here, and needs the same signature as the
  // others.
  for (const auto collect : {&CollectAthletes, &CollectEconomy, &CollectProgress, &CollectRaces,
                             &CollectActivities, &CollectHome, &CollectPeople}) {
    collect(facts);
  }
  return facts;
}

// Returns one line per differing fact, and nothing if both sides agree. The first pass finds facts
// that the game lacks or has with another text; the second adds only names unknown to the server,
// so no fact is reported twice. With likes of 3 on the server and 2 in the game, the line is:
// likes: the server has "3", the game 2.
std::vector<std::string> FindDifferences(const Facts& game, const Facts& server) {
  std::vector<std::string> differences;
  for (const auto& [name, value] : server) {
    const auto known = game.find(name);
    if (known != game.end() && known->second == value) continue;
    differences.push_back(fmt::format("{}: the server has \"{}\", the game {}", name, value,
                                      known == game.end() ? "nothing" : known->second));
  }
  for (const auto& [name, value] : game) {
    if (!server.contains(name)) differences.push_back(name + " exists only in the game: " + value);
  }
  return differences;
}

}  // namespace racer::app
