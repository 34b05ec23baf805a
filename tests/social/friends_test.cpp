/*
 * Feeds friend lists and notifications to the client as JSON and checks the events it raises, the
 * stored friends and users and the number on the red dot. A listener turns each event into a short
 * piece of text, and the tests compare the joined text, so the order of events is checked too. The
 * player is user 7 here. State builds up within a test, so each step depends on the ones before
 * it.
 */
#include "social/friends/friend.h"
#include "social/social_test.h"
#include "social/user/user_db.h"
#include "ui/toolkit/red_dot_const.h"
#include "ui/toolkit/red_dot_manager.h"

namespace racer::social {
namespace {

class FriendsTest : public SocialTest {
 protected:
  // Records the events that screens receive, with the number of open requests at that moment.
  struct Listener : engine::Tracked {
    explicit Listener(Friend::Listener& events) {
      events.OnFriendAdded += engine::Bind<&Listener::OnAdded>(this);
      events.OnFriendDeleted += engine::Bind<&Listener::OnDeleted>(this);
      events.OnFriendInfoChanged += engine::Bind<&Listener::OnChanged>(this);
      events.OnApplicationAdded += engine::Bind<&Listener::OnAsked>(this);
      events.OnApplicationDeleted += engine::Bind<&Listener::OnForgotten>(this);
      events.OnApplicationAccepted += engine::Bind<&Listener::OnAccepted>(this);
      events.OnApplicationRejected += engine::Bind<&Listener::OnRejected>(this);
    }
    // Friend events are noted as a sign and the user id: "+1" for added, "-1" for deleted, "~1"
    // for changed.
    void OnAdded(const LocalFriend& one) { received += "+" + one.FriendUserID + " "; }
    void OnDeleted(const LocalFriend& one) { received += "-" + one.FriendUserID + " "; }
    void OnChanged(const LocalFriend& one) { received += "~" + one.FriendUserID + " "; }
    void OnAsked(const LocalFriendRequest& one) { Record("asked", one); }
    void OnForgotten(const LocalFriendRequest& one) { Record("forgotten", one); }
    void OnAccepted(const LocalFriendRequest& one) { Record("yes", one); }
    void OnRejected(const LocalFriendRequest& one) { Record("no", one); }
    // Writes, for example, "asked:5(2)" for an application from user 5 while the dot shows 2. The
    // number is read during the event, which proves that it is already up to date when screens
    // hear of the change.
    void Record(std::string_view what, const LocalFriendRequest& one) {
      const auto& dots = core::Context::Services<ui::RedDotManager>();
      received += fmt::format("{}:{}({}) ", what, one.FromUserID,
                              dots.GetDotNum(ui::RedDotConst::HomeFriendsAdd));
    }
    // Empties the record, so each check sees just the events since the previous one.
    std::string Take() { return std::exchange(received, {}); }
    std::string received;
  };

  static void NotifyFriend(std::int32_t type, std::string_view message, std::string_view json) {
    Notify("friend.notification", type, message, json);
  }

  Friend& friends = core::Context::Services<Friend>();
  // Must be declared after friends, because members are initialised in this order and this one
  // subscribes to the service.
  Listener listener{friends.listener};
};

// A login brings all changes since the last session, and only changes may raise events.
TEST_F(FriendsTest, SyncReportsOnlyChanges) {
  Push("topic.friend.sync", R"({
    "friendInfoList": [{"friendUser": {"userID": "1", "nickname": "Ann"}},
                       {"friendUser": {"userID": "2", "nickname": "Ben"}}],
    "friendpManageRequestList": [{"fromUserID": "5", "fromNickname": "Eve"}, {"fromUserID": "6"}]})");
  // Even the first application is reported with 2 on the dot: the whole list is stored before the
  // first event is raised.
  EXPECT_EQ(listener.Take(), "+1 +2 asked:5(2) asked:6(2) ");
  const std::string now = R"({
    "friendInfoList": [{"friendUser": {"userID": "3"}}, {"friendUser": {"userID": "2"}},
                       {"friendUser": {"userID": "3"}}],
    "friendpManageRequestList": [{"fromUserID": "5", "handleResult": 1}, {"fromUserID": "8"}]})";
  Push("topic.friend.sync", now);
  // User 3 is listed twice but added once, and user 1 is missing and therefore deleted.
  // Application 5 has been accepted, 6 has vanished and 8 is new. That leaves one open
  // application, hence the 1 in all three events.
  EXPECT_EQ(listener.Take(), "+3 -1 asked:8(1) forgotten:6(1) yes:5(1) ");
  // The same list again, repeated user included, must be silent.
  Push("topic.friend.sync", now);
  EXPECT_EQ(listener.Take(), "");
  // The second list had no nickname for this user, and that must not erase the known one.
  EXPECT_EQ(UserDB::GetUserInfo("5").Nickname, "Eve");

  // An answer with an error code is not a list.
  Push("friend.list", R"({"ErrCode": 500})");
  EXPECT_EQ(FriendDB::GetFriendListCount(), 2);
  // Without an error code, an answer that lacks the list means that there are no friends left.
  Push("friend.list", R"({})");
  EXPECT_EQ(listener.Take(), "-2 -3 ");
}

TEST_F(FriendsTest, NotificationsChangeFriendsAndRequests) {
  // The cases run in order on the same state. A repeated application is reported again but counted
  // once, so the dot stays at 1. A friend added twice is a change the second time. The joint
  // refusal names 2, 7, 4 and 3, but just 2 and 3 have open applications, so the dot falls from 2
  // to 0. Deleting someone who is not a friend raises nothing.
  const struct {
    std::int32_t type;
    const char *message, *json, *received;
  } cases[] = {
      {1203, "FriendApplicationTips", R"({"fromToUser": {"fromUserID": "1"}})", "asked:1(1) "},
      {1203, "FriendApplicationTips", R"({"fromToUser": {"fromUserID": "1"}})", "asked:1(1) "},
      {1203, "FriendApplicationTips", R"({"fromToUser": {"fromUserID": "2"}})", "asked:2(2) "},
      {1203, "FriendApplicationTips", R"({"fromToUser": {"fromUserID": "3"}})", "asked:3(3) "},
      // Another player has answered this request.
      {1201, "FriendApplicationResultTips",
       R"({"fromUserId": "9", "toUserId": "1", "handleResult": 1})", ""},
      {1201, "FriendApplicationResultTips",
       R"({"fromUserId": "7", "toUserId": "1", "handleResult": 1})", "yes:1(2) "},
      {1204, "FriendAddedTips", R"({"friend": {"friendUser": {"userID": "1"}}})", "+1 "},
      {1204, "FriendAddedTips", R"({"friend": {"friendUser": {"userID": "1"}}})", "~1 "},
      {1215, "MultiFriendApplicationResultTips",
       R"({"toUserIdList": ["2", "7", "4", "3"], "handleResult": -1})", "no:2(1) no:3(0) "},
      {1214, "MultiFriendAddedTips",
       R"({"friendList": [{"friendUser": {"userID": "4"}}, {"friendUser": {"userID": "4"}}]})",
       "+4 ~4 "},
      {1205, "FriendDeletedTips", R"({"userID": "8"})", ""},
      {1205, "FriendDeletedTips", R"({"userID": "1"})", "-1 "},
      {1216, "FriendDeletedTips", R"({"userID": "4"})", "-4 "},
      {1209, "FriendDeletedTips", R"({"userID": "4"})", ""},
  };
  for (const auto& one : cases) {
    NotifyFriend(one.type, one.message, one.json);
    EXPECT_EQ(listener.Take(), one.received) << one.type << " " << one.json;
  }
}

TEST_F(FriendsTest, FriendsAreFoundByNameAndId) {
  Push("topic.friend.sync", R"({"friendInfoList": [
      {"friendUser": {"userID": "123", "nickname": "Łukasz"}},
      {"friendUser": {"userID": "456", "nickname": "陈思远"}}]})");
  // An empty keyword finds everyone, and "23" matches inside the id 123. The last two keywords
  // must be taken literally: the percent sign is no wildcard, and the quotation mark must not end
  // the text of a query.
  const std::pair<const char*, std::size_t> searches[] = {{"", 2},   {"23", 1}, {"思", 1},
                                                          {"Łu", 1}, {"%", 0},  {"' or 1=1", 0}};
  for (const auto& [keyword, count] : searches) {
    EXPECT_EQ(FriendDB::SearchFriends(keyword).size(), count) << keyword;
  }
}

}  // namespace
}  // namespace racer::social
