/*
 * Simulates server pushes by building JSON text and handing it to net::ReceivePush(). The text is
 * nested in steps: DescribeMember() writes one member, DescribeGroup() joins members with the
 * group's details, and Join() wraps the result in a push together with applications to the clan.
 * JoinClan() then reads the clan back from GroupDB, so the push must have been stored by the time
 * ReceivePush() returns.
 */
#include "social/groups/group_samples.h"

#include "net/push/receive_push.h"
#include "social/base/social_helper.h"
#include "social/groups/group_db.h"

namespace racer::social {
namespace {

// Holds pointers without owning the text, so the strings must outlive the Person.
struct Person {
  const char *userId, *name;
  int face, trophies, stage, role;
};
// The order matters, because DescribeTeam() picks entries 0 and 5 by index. Entry 0 is also the
// clan's owner, whose ID DescribeClan() repeats. The last number is a role ID and should have an
// entry in the roleInfo of Clan.
constexpr Person People[] = {{"200060", "Juniper", 202, 2905, 12, 1},
                             {"200028", "小林はるか", 1402, 2310, 11, 50},
                             {"200041", "Alexandra Torres", 2502, 1988, 8, 101},
                             {"200012", "Олександр", 502, 1460, 7, 99},
                             {"200013", "민서", 2202, 1105, 6, 99},
                             {"200014", "Bartholomew Finn", 1602, 980, 6, 99},
                             {"200015", "Zoë", 402, 905, 5, 99}};

// Doubled braces become single ones in the output. Values are inserted without escaping, so a
// quote or backslash in a name would break the JSON.
std::string DescribeMember(const std::string& groupId, const Person& person) {
  return fmt::format(
      R"({{"groupID": "{}", "roleLevel": {}, "userInfo": {{"userID": "{}", "nickname": "{}",
        "faceURL": "local://avatar_animal_{}", "pvpScore": {}, "pvpStage": {}, "exp": 400}}}})",
      groupId, person.role, person.userId, person.name, person.face, person.trophies, person.stage);
}

std::string DescribeSelf(const std::string& groupId, int role) {
  // Keeps the ID alive while DescribeMember() reads it through the pointer in Person.
  const std::string userId = SocialHelper::UserId();
  return DescribeMember(groupId, {userId.c_str(), "Noor", 1302, 1240, 7, role});
}

// Has no outer braces because DescribeGroup() places it inside groupInfo and adds the owner. The
// rolePower values are sums of permission bits: 15 is all four, 11 (1 + 2 + 8) lacks only
// GroupMemberRoleModify, and 4 is that one alone.
constexpr const char* Clan = R"("groupID": "800102", "groupName": "Sunny Steps", "groupType": 2,
    "introduction": "Race every day, cheer for everyone!", "faceURL": "local://avatar_animal_102",
    "memberCount": 8, "needVerification": 1, "lang": "en", "trophy": 21521, "rank": 2,
    "groupRole": {"roleInfo": [{"roleId": 1, "rolePower": 15, "notEditable": 1},
      {"roleId": 50, "roleName": "Deputy", "rolePower": 11},
      {"roleId": 101, "roleName": "Coach", "rolePower": 4}, {"roleId": 99, "notEditable": 1}]})";
// The member count of 3 is the player and the two people that DescribeTeam() adds.
constexpr const char* Team = R"("groupID": "700118", "groupType": 1, "memberCount": 3,
    "groupName": "Noor's Team", "inviteSwitch": 1, "recommendSwitch": 1)";

std::string DescribeGroup(const char* info, const std::string& owner, const std::string& members) {
  // The braces inside `info` need no doubling, since it is an argument and not part of the format
  // string.
  return fmt::format(R"({{"groupInfo": {{{}, "ownerUserID": "{}"}}, "memberList": [{}]}})", info,
                     owner, members);
}

std::string DescribeClan(int ownRole) {
  // The player comes first, so each later member can be added with a leading comma and no check
  // for an empty list.
  std::string members = DescribeSelf("800102", ownRole);
  for (const Person& person : People) {
    // If the player is the owner, the sample owner is left out, so that the clan has one owner.
    // Other roles can be shared: with 50, the player is a second deputy.
    if (person.role == ownRole && ownRole == GroupRole::GroupOwner) continue;
    members += "," + DescribeMember("800102", person);
  }
  return DescribeGroup(Clan, ownRole == GroupRole::GroupOwner ? SocialHelper::UserId() : "200060",
                       members);
}

std::string DescribeTeam() {
  return DescribeGroup(Team, SocialHelper::UserId(),
                       DescribeSelf("700118", 1) + "," + DescribeMember("700118", People[0]) + "," +
                           DescribeMember("700118", People[5]));
}

void Join(const std::string& groups) {
  net::ReceivePush("game.item.sync", R"({"currencyBalance": {"501": 900}})");
  std::string requests;
  // The first element names std::tuple, which gives the braced elements after it their type.
  for (const auto& [userId, name, face] : {std::tuple("20", "陈思远", 902),
                                           {"21", "Rosalind", 602},
                                           {"22", "Максимилиан Крюк", 1802},
                                           {"23", "Ayşe Yılmaz", 1902}}) {
    // The new text is formatted before it is appended, so `requests` is still empty for the first
    // applicant, who gets no comma.
    requests += fmt::format(
        R"({}{{"groupInfo": {{"groupID": "800102", "groupType": 2}}, "userInfo": {{"userID": "{}",
          "nickname": "{}", "faceURL": "local://avatar_animal_{}"}}}})",
        requests.empty() ? "" : ",", userId, name, face);
  }
  net::ReceivePush(
      "topic.group.sync",
      fmt::format(R"({{"groupList": [{}], "groupManageRequestList": [{}]}})", groups, requests));
}

}  // namespace

LocalGroup SampleGroups::JoinClan(std::int32_t ownRole) {
  Join(DescribeClan(ownRole));
  // ClanId must equal the ID written in the clan's JSON, or the lookup finds no group and value()
  // fails.
  return GroupDB::GetJoinedGroup(ClanId).value();
}

void SampleGroups::JoinTeam() { Join(DescribeTeam()); }

void SampleGroups::AddFriends() {
  net::ReceivePush("topic.friend.sync", R"({"friendInfoList": [
    {"friendUser": {"userID": "11", "nickname": "김민준", "faceURL": "local://avatar_animal_2202", "pvpScore": 2870, "pvpStage": 12}},
    {"friendUser": {"userID": "12", "nickname": "Маргарита", "faceURL": "local://avatar_animal_1802", "pvpScore": 1610, "pvpStage": 10}},
    {"friendUser": {"userID": "13", "nickname": "João Carlos Melo", "faceURL": "local://avatar_animal_1302", "pvpScore": 402, "pvpStage": 5}},
    {"friendUser": {"userID": "15", "nickname": "Ivy", "faceURL": "local://avatar_animal_602", "pvpScore": 61, "pvpStage": 2}}]})");
  // Refers to the friends above by user ID. User 12 deliberately differs in the data: it has no
  // onlineStatus, while the other three have 1.
  net::ReceivePush("user.status.boot.sync", R"({"userWatchlist": [
    {"userID": "11", "onlineStatus": 1}, {"userID": "12"}, {"userID": "13", "onlineStatus": 1},
    {"userID": "15", "onlineStatus": 1}]})");
}

}  // namespace racer::social
