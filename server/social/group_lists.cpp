/*
 * Answers requests that read clans and teams, and sends players their groups, open requests and
 * invitations when they log in. Most handlers find groups by id or through the player, convert
 * them with MakeInfo and MakeMembers, and push the result without changing anything. Group lists
 * for recommendations and the search start from the table of names and load only the groups they
 * need. The clan ranking is filled with the initial clans at the start, and the chat rooms ask
 * here who may write and who reads.
 */
#include <unicode/unistr.h>

#include <algorithm>
#include <boost/json.hpp>

#include "server/route.h"
#include "server/social/chat.h"
#include "server/social/groups.h"
#include "server/social/initial_groups.h"
#include "server/world.h"
#include "social/base/constant.h"
#include "social/chat/chat_const.h"

// Requests for data about clans and teams: the player's own groups, other groups, and the ranking.
namespace racer::server {

namespace json = boost::json;
using namespace server_api_params;
using social::ChatConst;
using social::Constant;
using social::GroupRolePerm;
using social::GroupType;

namespace {

// Also decides the order in which a player's groups are sent, and which types the search accepts.
constexpr GroupType Types[] = {GroupType::Clan, GroupType::Team};

// Returns at most one clan and one team, the clan first.
std::vector<Group> GetGroups(Player& player) {
  std::vector<Group> groups;
  for (const GroupType type : Types) {
    if (auto group = Group::FindOf(player, type)) groups.push_back(std::move(*group));
  }
  return groups;
}

// Collects the requests from those groups where the player may answer them. Other members get an
// empty list.
google::protobuf::RepeatedPtrField<GroupRequest> GetRequests(Player& player) {
  google::protobuf::RepeatedPtrField<GroupRequest> requests;
  for (Group& group : GetGroups(player)) {
    if (!group.MayDo(player, GroupRolePerm::GroupApplication)) continue;
    for (const GroupRequest& request : group.requests) *requests.Add() = group.MakeRequest(request);
  }
  return requests;
}

const LoginStep sync(
    10, +[](Player& player) {
      SyncGroupResp sync;
      for (const Group& group : GetGroups(player)) {
        GroupListInfo& entry = *sync.add_grouplist();
        *entry.mutable_groupinfo() = group.MakeInfo();
        *entry.mutable_memberlist() = group.MakeMembers();
      }
      *sync.mutable_groupmanagerequestlist() = GetRequests(player);
      player.Push(Events::TopicGroupSync, sync);
      // Repeats the waiting invitations after the sync, including those that the player has seen
      // before.
      PushInvitations(player);
    });

const Route joined(
    Events::GroupJoinedList, +[](Player& player, const GetJoinedGroupListReq&) {
      GetJoinedGroupListResp answer;
      for (Group& group : GetGroups(player)) {
        // Must come before MakeInfo, so that the answer has the new value.
        if (group.IsClan()) group.Save();  // updates the clan's trophies
        *answer.add_grouplist() = group.MakeInfo();
      }
      player.Push(Events::GroupJoinedList, answer);
    });
const Route applications(
    Events::GroupAdminApplicationList, +[](Player& player, const GetGroupApplicationListReq&) {
      GetGroupApplicationListResp answer;
      *answer.mutable_grouprequestlist() = GetRequests(player);
      player.Push(Events::GroupAdminApplicationList, answer);
    });
const Route members(
    Events::GroupAllMemberList, +[](Player& player, const GetGroupMemberListReq& request) {
      auto group = Group::Find(player.GetWorld(), request.groupid());
      // Players who are not members get no answer at all, unlike in `info` below.
      if (!group || !group->FindMember(player.GetUserId())) return;
      GetGroupMemberListResp answer;
      answer.set_groupid(request.groupid());
      *answer.mutable_memberlist() = group->MakeMembers();
      player.Push(Events::GroupAllMemberList, answer);
    });
const Route info(
    Events::GroupInfo, +[](Player& player, const GetGroupsInfoReq& request) {
      GetGroupsInfoResp answer;
      // Anyone can ask for this. If the group does not exist, the answer is sent without a group.
      if (const auto group = Group::Find(player.GetWorld(), request.groupid())) {
        *answer.mutable_groupinfo() = group->MakeInfo();
        *answer.mutable_memberlist() = group->MakeMembers();
      }
      player.Push(Events::GroupInfo, answer);
    });

// Recommends random groups that the player could join.
void Recommend(Player& player, GroupType type,
               const SocketEvent<RecommendGroupsReq, RecommendGroupsResp>& event) {
  // Draws up to 60 groups and stops at 10 suitable ones. This bounds the number of groups to load,
  // even if hardly any are suitable.
  constexpr int Most = 10, Attempts = 60;
  World& world = player.GetWorld();
  std::vector<std::string> ids;
  for (const auto& [id, name] : GetGroupNames(world, type)) ids.emplace_back(id);
  RecommendGroupsResp answer;
  for (int i = 0; i < Attempts && !ids.empty() && answer.groupinfolist_size() < Most; ++i) {
    const int chosen = world.random.Range(0, static_cast<int>(ids.size()));
    const auto group = Group::Find(world, ids[chosen]);
    // Erased before the checks, so that no group is drawn twice, whether it is suitable or not.
    ids.erase(ids.begin() + chosen);
    constexpr int Closed = 2;
    if (!group || group->IsFull() || group->info.recommendswitch() != Constant::SwitchOn) continue;
    // A closed clan would refuse the request in AskToJoin, so it is not recommended.
    if (group->info.needverification() != Closed) *answer.add_groupinfolist() = group->MakeInfo();
  }
  player.Push(event, answer);
}
const Route recommendClans(
    Events::GroupClanRecommend, +[](Player& player, const RecommendGroupsReq&) {
      Recommend(player, GroupType::Clan, Events::GroupClanRecommend);
    });
const Route recommendTeams(
    Events::GroupTeamRecommend, +[](Player& player, const RecommendGroupsReq&) {
      Recommend(player, GroupType::Team, Events::GroupTeamRecommend);
    });

// Folds the case by the rules of Unicode, so that names in other scripts also match regardless of
// case.
icu::UnicodeString Fold(std::string_view text) {
  return icu::UnicodeString::fromUTF8({text.data(), static_cast<int>(text.size())}).foldCase();
}

// Finds groups by their complete id or a part of their name.
const Route search(
    Events::GroupSearch, +[](Player& player, const SearchGroupsReq& request) {
      constexpr int Most = 30;
      constexpr std::size_t LongestText = 200;
      SearchGroupsResp answer;
      answer.set_grouptype(request.grouptype());
      const auto type = static_cast<GroupType>(request.grouptype());
      // The type comes from the client, so it is compared with the known types before it is used.
      const bool isKnown = std::find(std::begin(Types), std::end(Types), type) != std::end(Types);
      const std::string& text = request.keyword();
      // An invalid search gets an empty answer instead of a refusal.
      if (!isKnown || text.empty() || text.size() > LongestText) {
        return player.Push(Events::GroupSearch, answer);
      }
      const icu::UnicodeString wanted = Fold(text);
      std::vector<std::string> found;
      for (const auto& [id, name] : GetGroupNames(player.GetWorld(), type)) {
        // Ends the scan at 30 matches. Further matches are not reported.
        if (std::ssize(found) >= Most) break;
        // The id must match exactly, but the name only has to contain the text: "ACE" finds a clan
        // called "Racers".
        if (id == text || Fold(name.as_string()).indexOf(wanted) >= 0) found.emplace_back(id);
      }
      for (const std::string& id : found) {
        const auto group = Group::Find(player.GetWorld(), id);
        if (group) *answer.add_groupinfolist() = group->MakeInfo();
      }
      player.Push(Events::GroupSearch, answer);
    });

// Adds the initial clans to the ranking, by the trophies of their members.
const StartStep rankInitialClans(+[](World& world) {
  Ranking& ranking = world.GetRanking("clans");
  for (const auto& [id, name] : GetInitialGroupNames(GroupType::Clan)) {
    const std::string groupId(id);
    // Clans that are already in the ranking keep their entry.
    if (ranking.GetRank(groupId)) continue;
    const auto group = Group::Find(world, groupId);
    if (group) ranking.Set(groupId, group->info.trophy());
  }
});

const Route rank(
    Events::GroupRank, +[](Player& player, const GroupRankReq& request) {
      constexpr int RowsOnPage = 20;
      World& world = player.GetWorld();
      const Ranking& ranking = world.GetRanking("clans");
      // Pages count from 1. Zero and negative numbers lead to the first page.
      const int page = std::max(request.page(), 1);
      GroupRankResp answer;
      answer.set_sid(request.sid());
      answer.set_page(page);
      // Rounds up: 41 clans give (41 + 19) / 20 = 3 pages.
      answer.set_pagecount(static_cast<int>((ranking.GetCount() + RowsOnPage - 1) / RowsOnPage));
      // Ranks also count from 1, so page 3 begins at 20 * 2 + 1 = 41.
      const std::size_t first = std::size_t{RowsOnPage} * (page - 1) + 1;
      // A page after the last one gets an empty list, but still the number of pages and the
      // player's own rank.
      if (page <= answer.pagecount()) {
        for (const Ranking::Row& row : ranking.GetRows(first, RowsOnPage)) {
          const auto group = Group::Find(world, row.id);
          if (group) *answer.add_list() = group->MakeInfo();
        }
      }
      if (const auto own = Group::FindOf(player, GroupType::Clan)) {
        const GroupInfo ownInfo = own->MakeInfo();
        answer.set_selftrophy(ownInfo.trophy());
        answer.set_selfrank(ownInfo.rank());
      }
      // The answer has a different event than the request.
      player.Push(Events::GroupRankSync, answer);
    });

// Returns the readers of a group's chat. If the player may not write there, sets `refusal`.
std::vector<Player*> FindReaders(Player& writer, const std::string& groupId, Refusal& refusal) {
  auto group = Group::Find(writer.GetWorld(), groupId);
  // Membership comes first, so outsiders do not learn whether the group is muted. Muting applies
  // to all members, including the owner.
  refusal = !group || !group->FindMember(writer.GetUserId()) ? NotInGroup
            : group->info.muteswitch() == Constant::SwitchOn ? NotAllowed
                                                             : Refusal();
  // Without a refusal the group exists, so it can be used here.
  return refusal ? std::vector<Player*>() : group->GetPlayers();
}
// Both rooms share one function, because the id alone decides which group is meant.
const ChatRoom clanRoom(ChatConst::ClanChatType, &FindReaders);
const ChatRoom teamRoom(ChatConst::TeamChatType, &FindReaders);

}  // namespace
}  // namespace racer::server
