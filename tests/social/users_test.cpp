/*
 * Feeds user, group and presence pushes to the game and checks what the user database, its caches
 * and the event bus make of them. The Listener turns the events for changed users and states into
 * text, and Take empties it, so an expectation covers the events since the previous one. Player 7
 * is a special case: that profile comes from pushes of its own, not from lookups.
 */
#include "net/db/db.h"
#include "net/ws/ws_client.h"
#include "social/groups/group_convert.h"
#include "social/groups/group_db.h"
#include "social/social_test.h"
#include "social/user/user_db.h"
#include "social/user/user_mgr.h"
#include "social/user/user_state_mgr.h"

namespace racer::social {
namespace {

class UsersTest : public SocialTest {
 protected:
  struct Listener : engine::Tracked {
    Listener() {
      core::Bus().Subscribe(engine::Bind<&Listener::OnUsers>(this));
      core::Bus().Subscribe(engine::Bind<&Listener::OnState>(this));
    }
    void OnUsers(const EventUserInfoUpdate& update) {
      for (const auto& user : update.LocalUser) received += user.GetDisplayName() + " ";
    }
    void OnState(const EventUserStateUpdate& update) {
      received += fmt::format("{}:{} ", update.UserId, static_cast<int>(update.UserStateType));
    }
    std::string Take() { return std::exchange(received, {}); }
    std::string received;
  };
  Listener listener;
};

TEST_F(UsersTest, UnknownUserIsRequestedOnce) {
  EXPECT_EQ(UserDB::GetUserInfo("12").GetDisplayName(), "Player_12");
  EXPECT_EQ(UserDB::GetUserInfo("12").GetDisplayName(), "Player_12");
  // Neither an empty id nor the player's own id leads to a request, so the one for 12 stays alone.
  EXPECT_EQ(UserDB::GetUserInfo("").GetDisplayName(), "Player_");
  EXPECT_EQ(UserDB::GetUserInfo("7").GetDisplayName(), "Player_7");
  EXPECT_EQ(TakeRequests(1), Requests{R"(user.info {"operationID":"12","content":"12"})"});
  Push("user.info", R"({"userList": [{"user": {"userID": "12", "nickname": "Zoë"}}, {}]})");
  EXPECT_EQ(listener.Take(), "Zoë ");
  EXPECT_EQ(UserDB::GetUserInfo("12").Nickname, "Zoë");

  UserDB::GetUserInfo("13");
  core::Bus().Publish(core::EventStateReceived{});  // the answer was lost with the connection
  // User 13 is asked for once before the event and once after it; the third call finds a request
  // under way.
  UserDB::GetUserInfo("13");
  UserDB::GetUserInfo("13");
  EXPECT_EQ(TakeRequests(2).size(), 2u);
}

TEST_F(UsersTest, LookupDoesNotOverwriteOwnProfile) {
  Push("game.user.info.sync", R"({"userInfo": {"userID": "7", "nickname": "Me"}})");
  EXPECT_EQ(listener.Take(), "Me ");
  Push("user.update.name", R"({"userID": "7", "nickname": "Myself"})");
  EXPECT_EQ(listener.Take(), "Myself ");
  // An answer to a lookup may be older than the last change, so it must not touch the player's own
  // name.
  Push("user.info", R"({"userList": [{"user": {"userID": "7", "nickname": "Old"}}]})");
  EXPECT_EQ(UserDB::GetUserInfo("7").Nickname, "Myself");
}

TEST_F(UsersTest, PartialUpdatesKeepNames) {
  Push("game.user.info.sync", R"({"userInfo": {"userID": "7", "nickname": "Me"}})");
  Push("user.update.base", R"({"userInfo": {"userID": "7", "exp": 5}})");
  EXPECT_EQ(UserDB::GetUserInfo("7").Nickname, "Me");
  Push("user.info", R"({"userList": [{"user": {"userID": "12", "nickname": "Zoë"}}]})");
  // A field missing from a push means no change, not an empty value. Here the face arrives without
  // the name, below the name without the face.
  Push("user.info", R"({"userList": [{"user": {"userID": "12", "faceURL": "fox"}}]})");
  EXPECT_EQ(UserDB::GetUserInfo("12").Nickname, "Zoë");
  Push("user.info", R"({"userList": [{"user": {"userID": "12", "nickname": "Zoe"}}]})");
  EXPECT_EQ(UserDB::GetUserInfo("12").FaceURL, "fox");
}

TEST_F(UsersTest, OldestProfilesAreRemoved) {
  // The table is filled to its limit, with user 1000 the oldest. Two new users then push out 1000
  // and 1001, while 1002 stays and the row count is the same.
  std::vector<net::LocalUser> users(UserDB::maxRow);
  for (int i = 0; i < UserDB::maxRow; ++i) {
    users[i].UserID = std::to_string(1000 + i);
    users[i].UpdateTime = 100 + i;
  }
  net::DB::InsertOrReplaceAll(users);
  Push("user.info", R"({"userList": [{"user": {"userID": "12"}}, {"user": {"userID": "13"}}]})");
  EXPECT_EQ(net::DB::Query<net::LocalUser>().Count(), UserDB::maxRow);
  EXPECT_FALSE(net::DB::Get<net::LocalUser>("1001"));
  EXPECT_TRUE(net::DB::Get<net::LocalUser>("1002"));
}

TEST_F(UsersTest, ProfileIncludesItsClan) {
  // One answer fills three places: the extended profile, the clan with its roles, and the clan's
  // member. Ext is JSON inside a JSON string, and role 50 of clan c1 gets the id c1_50.
  Push("user.info.query", R"({"userInfo": {
      "userID": "12", "nickname": "Zoë", "clanID": "c1", "pvpScore": 90, "Ext": "{\"PraiseNum\":3}",
      "groupInfo": {"groupID": "c1", "groupName": "Owls", "groupRole": {"roleInfo": [{"roleId": 50}]}},
      "opUser": {"groupID": "c1", "roleLevel": 50, "userInfo": {"userID": "12"}}}})");
  const net::LocalUserEx extended = UserDBCache::GetUserInfoEx("12");
  EXPECT_EQ(extended.ClanID, "c1");
  EXPECT_EQ(extended.PvpScore, 90);
  EXPECT_EQ(extended.PraiseNum, 3);
  EXPECT_EQ(GroupDB::LoadGroupInfoCache("c1")->LocalGroup.GroupName, "Owls");
  EXPECT_EQ(GroupDB::LoadGroupInfoCache("c1")->GroupRoleList.at(0).Id, "c1_50");
  EXPECT_EQ(GroupDB::LoadGroupMemberInfoCache("c1", "12")->RoleLevel, 50);
}

TEST_F(UsersTest, OnlineStatesAreReportedWhenTheyChange) {
  Push("user.status.boot.sync",
       R"({"userWatchlist": [{"userID": "1", "onlineStatus": 1}, {"userID": "2"}]})");
  EXPECT_EQ(listener.Take(), "1:1 2:0 ");
  // The cases build on each other. User 1 is already at 1, so the first reports only user 2; the
  // second adds user 3; the third sets user 1 to -1 and says nothing of user 4, who never had a
  // state; the last changes nothing.
  const struct {
    std::int32_t type;
    const char *json, *received;
  } cases[] = {
      {1210,
       R"({"userWatchlist": [{"userID": "1", "onlineStatus": 1}, {"userID": "2", "onlineStatus": 1}]})",
       "2:1 "},
      {1211, R"({"userWatchlist": [{"userID": "3"}]})", "3:0 "},
      {1212, R"({"userWatchlist": [{"userID": "1"}, {"userID": "4"}]})", "1:-1 "},
      {1213, R"({"userWatchlist": [{"userID": "2"}]})", ""},
  };
  for (const auto& one : cases) {
    Notify("user.status.notification", one.type, "UserWatchlistTips", one.json);
    EXPECT_EQ(listener.Take(), one.received) << one.type;
  }
  const auto pushOne = [] {
    Push("user.status.boot.sync", R"({"userWatchlist": [{"userID": "2", "onlineStatus": 1}]})");
  };
  pushOne();
  EXPECT_EQ(listener.Take(), "") << "must keep states that the list does not contain";
  // Users 2 and 3 have states by now. The list that changed nothing before counts as complete
  // after a lost connection, so user 3, whom it omits, becomes -1, while user 2 stays at 1 and is
  // not reported.
  net::WsClient::Instance().EventConnectionLost.Raise();
  pushOne();
  EXPECT_EQ(listener.Take(), "3:-1 ") << "must be unknown after a reconnect";
}

// Others see the team as the card in a chat describes it, so the conversion must be lossless.
TEST_F(UsersTest, GroupsRoundTripWithoutLoss) {
  pb::GroupInfo group;
  // The numbers all differ, so that swapped fields show, and the creation time exceeds the largest
  // signed 32-bit value, 2147483647.
  FromJson(R"({"groupID": "g", "groupName": "Oaks", "createTime": 3000000000, "memberCount": 4,
      "groupType": 1, "needVerification": 2, "lang": "en", "trophy": 9, "rank": 3})",
           group);
  const LocalGroup local = GroupConvert::ServerDataToLocal(group);
  EXPECT_TRUE(local.Is(GroupType::Team));
  EXPECT_EQ(ToJson(GroupConvert::LocalToServerData(local)), ToJson(group));
}

TEST_F(UsersTest, NewAvatarsAreMarkedUntilSeen) {
  UserDB::UpdateLocalAvatar({"fox"});
  UserDB::AddAvatars({"fox", "cat"});
  EXPECT_FALSE(UserDB::IsNewAvatar("fox"));
  EXPECT_TRUE(UserDB::IsNewAvatar("cat"));
  // This list replaces the avatars: fox is no longer unlocked, and cat keeps its mark.
  UserDB::UpdateLocalAvatar({"cat", "dog"});
  EXPECT_TRUE(UserDB::IsNewAvatar("cat")) << "must keep the marks";
  EXPECT_FALSE(UserDB::AvatarUnlock("fox"));
  EXPECT_EQ(UserDB::GetAllAvatars().size(), 2u);
  UserDB::CloseNewAvatar("cat");
  EXPECT_FALSE(UserDB::IsNewAvatar("cat"));
}

}  // namespace
}  // namespace racer::social
