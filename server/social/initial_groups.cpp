/*
 * Builds the table of starting groups from clans.json on first use and answers lookups in it.
 * Groups that list their members are added first. Generated groups are then filled with scripted
 * players who have no group of that type yet, so this order decides who ends up where. Afterwards
 * the table stays constant, and the public functions only read from it.
 */
#include "server/social/initial_groups.h"

#include <boost/json.hpp>
#include <map>

#include "engine/base/find_value.h"
#include "engine/base/ordered_map.h"
#include "server/scripted_players.h"
#include "server/server_data.h"

namespace racer::server {

namespace json = boost::json;
using social::GroupRole;
using social::GroupType;

namespace {

struct InitialGroups {
  engine::OrderedMap<std::string, json::object> groups;               // initial data by id
  std::map<std::pair<std::string, GroupType>, std::string> groupIds;  // by member and type
};

GroupType GetType(const json::object& info) {
  return static_cast<GroupType>(info.at("groupType").to_number<int>());
}

// Fills both maps together, so that a member's entry leads to a group in the table. A player who
// is listed in two groups of one type stays in both member lists, but the lookup gives the group
// added last.
void Add(InitialGroups& initial, const json::object& info, const json::array& members) {
  const std::string id(info.at("groupID").as_string());
  for (const json::value& member : members) {
    const std::string userId(member.at("userInfo").at("userID").as_string());
    initial.groupIds[{userId, GetType(info)}] = id;
  }
  initial.groups[id] = {{"info", info}, {"members", members}, {"requests", json::array()}};
}

json::object MakeMember(const std::string& groupId, const std::string& userId, int role) {
  return {{"groupID", groupId}, {"userInfo", {{"userID", userId}}}, {"roleLevel", role}};
}

// Adds the groups that an entry of "generated" in clans.json describes. The members of a group are
// neighbors in the ranking, and the best member is the owner.
void AddGenerated(InitialGroups& initial, const json::object& rule) {
  const json::object& pattern = rule.at("groupInfo").as_object();
  const bool isClan = GetType(pattern) == GroupType::Clan;
  const auto& players = GetScriptedPlayers();
  std::size_t place = rule.at("firstPlace").to_number<std::size_t>();
  std::int64_t id = rule.at("firstId").as_int64();
  for (const json::value& one : rule.at("list").as_array()) {
    json::object info = pattern;
    for (const auto& [field, value] : one.as_object()) info[field] = value;
    const std::string groupId = std::to_string(id++);
    const auto count = info.at("memberCount").to_number<std::size_t>();
    json::array members;
    std::int64_t trophies = 0;
    // Counts members and not places, so a group reaches one place further down the ranking for
    // each player it skips.
    while (members.size() < count) {
      const ScriptedPlayer& player = players.at(place++);
      if (initial.groupIds.contains({player.userId, GetType(info)})) continue;
      // In a clan of five, the first is the owner, the next two are managers and the last two are
      // plain members. A team has no managers.
      const int role = members.empty()                ? GroupRole::GroupOwner
                       : isClan && members.size() < 3 ? GroupRole::GroupManager
                                                      : GroupRole::GroupMember;
      // The owner is known only once the first free player is found. A team is named after that
      // player, even if its list entry has a groupName.
      if (members.empty()) {
        for (const char* field : {"ownerUserID", "creatorUserID"}) info[field] = player.userId;
        if (!isClan) info["groupName"] = fmt::format("Player {}'s Team", player.userId);
      }
      members.push_back(MakeMember(groupId, player.userId, role));
      trophies += player.trophies;
    }
    // With firstPlace 0, memberCount 3 and step 2, the first group takes places 0 to 2 and the
    // next begins at 5, unless players were skipped.
    place += rule.at("step").to_number<std::size_t>();
    info["groupID"] = groupId;
    info["trophy"] = trophies;
    Add(initial, info, members);
  }
}

const InitialGroups& GetInitialGroups() {
  static const InitialGroups initial = [] {
    InitialGroups result;
    for (const json::value& group : GetServerData<"clans.json", "list">().as_array()) {
      Add(result, group.at("groupInfo").as_object(), group.at("memberList").as_array());
    }
    for (const json::value& rule : GetServerData<"clans.json", "generated">().as_array()) {
      AddGenerated(result, rule.as_object());
    }
    return result;
  }();
  return initial;
}

}  // namespace

json::object MakeInitialGroup(const std::string& groupId) {
  const auto& groups = GetInitialGroups().groups;
  return engine::GetValue(groups, groupId);
}

json::object GetInitialGroupNames(GroupType type) {
  json::object names;
  for (const auto& [id, group] : GetInitialGroups().groups) {
    const json::object& info = group.at("info").as_object();
    if (GetType(info) == type) names[id] = info.at("groupName");
  }
  return names;
}

std::string FindInitialGroup(const std::string& userId, GroupType type) {
  const auto& groupIds = GetInitialGroups().groupIds;
  // The key needs both parts, because a player can have one group of each type.
  const auto found = groupIds.find({userId, type});
  return found == groupIds.end() ? "" : found->second;
}

}  // namespace racer::server
