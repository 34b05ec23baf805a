/*
 * Tests the friend screens with the test itself in the role of the server. Clicks make the client
 * send requests, whose events are checked, and the answers are pushed as JSON or given as
 * refusals, after which the rows and labels are read. An answer names its event but not the
 * request it belongs to, so the order of requests matters when several are open. The helpers look
 * names up below the object in screen, which Watch or the test must set first.
 */
#include "core/dialog/tips_dialog.h"
#include "core/events/event_bus.h"
#include "core/events/launch_events.h"
#include "core/services/context.h"
#include "engine/data/templates.h"
#include "engine/scene/copy.h"
#include "engine/text/text_input.h"
#include "engine/widgets/list_view.h"
#include "net/ws/ws_client.h"
#include "social/base/constant.h"
#include "social/friends/friend.h"
#include "social/friends/friend_list.h"
#include "social/hub/hub_screens.h"
#include "social/social_test.h"
#include "social/user/user_db.h"
#include "ui/widgets/animated_button.h"

namespace racer::social {
namespace {

class FriendScreensTest : public SocialTest {
 protected:
  // Closes what a test has left open, so that it does not carry over into the next one.
  ~FriendScreensTest() override { core::Dialog<>::ClearAllDialogs(); }

  void Watch(core::Dialog<>* dialog) {
    screen = &dialog->GetObject();
    Run(1);
  }
  engine::SceneObject& Find(std::string_view name) { return *screen->Find(name); }
  bool IsShown(std::string_view name) { return Find(name).IsActive(); }
  // Requests suggestions if the name is empty.
  void Search(const std::string& name) {
    Find("input").GetComponent<engine::TextInput>()->SetText(name);
    Click(*screen, "searchButton");
  }
  // Returns the number of list rows on the screen.
  std::size_t CountRows() {
    // A step of no length lets pending changes reach the rows before they are counted.
    Run(0);
    return Find("content").GetComponent<engine::ListView>()->GetRows().size();
  }
  void Click(engine::SceneObject& parent, std::string_view button) {
    parent.Find(button)->GetComponent<ui::AnimatedButton>()->onClick.Raise();
    Run(0);
  }
  // Rows count from 0. The list is looked up anew each time, so the index refers to the rows as
  // they are now.
  void ClickInRow(int row, std::string_view button) {
    Click(*Find("content").GetComponent<engine::ListView>()->FindRow(row), button);
  }
  // Returns the event of the next request, without its data, in which ids differ each time.
  std::string TakeRequest() {
    std::string request = TakeRequests(1).at(0);
    // Cuts at the first space. Without one, find returns npos and the whole text is kept.
    return request.substr(0, request.find(' '));
  }

  // The root for lookups by name: a dialog after Watch, or a panel that a test has created itself.
  engine::Ref<engine::SceneObject> screen;
};

TEST_F(FriendScreensTest, RequestsAreAnsweredOneByOneOrTogether) {
  Push("topic.friend.sync", R"({"friendpManageRequestList":
      [{"fromUserID": "1"}, {"fromUserID": "2"}, {"fromUserID": "3"}]})");
  Watch(core::Open<FriendApplicationDialog>());
  EXPECT_EQ(CountRows(), 3u);
  // The row goes at the click, before an answer, which takes the list from 3 to 2. The refusal
  // below must bring it back to 3.
  ClickInRow(1, "acceptBtn");
  EXPECT_EQ(TakeRequest(), "friend.response");
  EXPECT_EQ(CountRows(), 2u);
  Refuse("friend.response", 1013);
  EXPECT_EQ(CountRows(), 3u) << "must return if the friend list is full";
  ClickInRow(1, "refuseBtn");
  EXPECT_EQ(TakeRequest(), "friend.response");
  // One player has withdrawn the request, and another one has sent one.
  Push("topic.friend.sync",
       R"({"friendpManageRequestList": [{"fromUserID": "3"}, {"fromUserID": "4"}]})");
  // The pushed list replaces the old one, leaving players 3 and 4. Merging the two would give more
  // than two rows.
  EXPECT_EQ(CountRows(), 2u);
  EXPECT_FALSE(IsShown("empty"));
  Click(*screen, "acceptAllBtn");
  EXPECT_EQ(TakeRequest(), "friend.response.all");
  EXPECT_TRUE(IsShown("empty"));
}

TEST_F(FriendScreensTest, OnlyRefusedAnswerBringsRequestBack) {
  Push("topic.friend.sync",
       R"({"friendpManageRequestList": [{"fromUserID": "1"}, {"fromUserID": "2"}]})");
  Watch(core::Open<FriendApplicationDialog>());
  for (int i = 0; i < 2; ++i) {
    // Once the first row has gone, the second moves up to index 0, so the same index accepts both
    // players.
    ClickInRow(0, "acceptBtn");
    EXPECT_EQ(TakeRequest(), "friend.response");
  }
  EXPECT_TRUE(IsShown("empty"));
  // Answers only one of the two open requests, so one row returns and the other stays away.
  Refuse("friend.response", 1014);
  Run(0.1);
  EXPECT_EQ(CountRows(), 1u);
}

TEST_F(FriendScreensTest, SuggestionsAndSearchResultsShareOneList) {
  Watch(core::Open<FriendRecDialog>());
  EXPECT_EQ(TakeRequest(), "user.recommend");
  EXPECT_TRUE(IsShown("loadingObj"));
  Push("user.recommend", R"({"userList": [{"user": {"userID": "1"}}, {"user": {"userID": "7"}}]})");
  EXPECT_FALSE(IsShown("loadingObj"));
  ASSERT_EQ(CountRows(), 2u);
  ClickInRow(0, "applyBtn");
  EXPECT_EQ(TakeRequest(), "friend.add");
  const auto isAsked = [&](int row) {
    Run(0.1);
    const auto& list = *Find("content").GetComponent<engine::ListView>();
    return list.FindRow(row)->Find("applyEd")->IsActive();
  };
  EXPECT_TRUE(isAsked(0));
  Refuse("friend.add", 1014);
  EXPECT_FALSE(isAsked(0)) << "must be reset after a refusal";
  // Asks player 1 again and leaves this request open during the search that follows.
  ClickInRow(0, "applyBtn");
  Search("Ann");
  // Player 1 moves from row 0 to row 1, so the mark must follow the player and not the position.
  Push("user.info", R"({"userList": [{"user": {"userID": "2"}}, {"user": {"userID": "1"}}]})");
  ASSERT_EQ(CountRows(), 2u);
  EXPECT_FALSE(isAsked(0));
  EXPECT_TRUE(isAsked(1)) << "must stay marked as requested";
  // The server has taken the request, but the other player has not decided yet, so the mark stays
  // until the rejection below.
  Push("friend.add", "{}");
  EXPECT_TRUE(isAsked(1));
  Notify("friend.notification", Constant::FriendApplicationRejectedNotification,
         "FriendApplicationResultTips",
         R"({"fromUserId": "1", "toUserId": "7", "handleResult": -1})");
  EXPECT_FALSE(isAsked(1)) << "must be reset after a rejection";
  ClickInRow(1, "applyBtn");
  // Player 2, in row 0, becomes a friend while the results are on show, so the button there must
  // go without a new search.
  Push("topic.friend.sync", R"({"friendInfoList": [{"friendUser": {"userID": "2"}}]})");
  Run(0.1);
  EXPECT_FALSE(
      Find("content").GetComponent<engine::ListView>()->FindRow(0)->Find("applyBtn")->IsActive())
      << "must not offer to add a friend again";
  // Closed first, so that an open tip afterwards must come from the refusal below.
  core::Close<core::TipsDialog>();
  Refuse("friend.add", 1014);
  EXPECT_TRUE(core::IsOpen<core::TipsDialog>());
  EXPECT_FALSE(isAsked(1));
  Search("");
  Push("user.recommend", "{}");
  EXPECT_TRUE(IsShown("noSearchResult"));
  Search("");
  EXPECT_TRUE(IsShown("loadingObj"));
  // A refusal must end the loading state just as an answer does.
  Refuse("user.recommend", 504);
  EXPECT_FALSE(IsShown("loadingObj"));
}

TEST_F(FriendScreensTest, FriendsAreFoundByName) {
  Push("topic.friend.sync",
       R"({"friendInfoList": [{"friendUser": {"userID": "1", "nickname": "Ann"}},
                                                   {"friendUser": {"userID": "2"}}]})");
  // The panel is not a dialog, so it is created from its template and screen is set here instead
  // of by Watch.
  screen = &engine::Instantiate(*engine::FindTemplate("social/friends"));
  auto& panel = screen->Require<FriendsPanel>();
  panel.Show();
  const auto countFriends = [&] {
    return Find("friendList").GetComponent<engine::ListView>()->GetCount();
  };
  Search("Ann");
  EXPECT_EQ(countFriends(), 1);
  EXPECT_FALSE(IsShown("noResult"));
  Search("Bob");
  EXPECT_EQ(countFriends(), 0);
  EXPECT_TRUE(IsShown("noResult"));
  panel.Show();  // as after a reconnect
  EXPECT_EQ(countFriends(), 0);
  EXPECT_EQ(Find("input").GetComponent<engine::TextInput>()->GetText(), "Bob");
  // Showing a visible panel again keeps the search, but hiding it in between must clear the text
  // and bring back both friends.
  panel.Hide();
  panel.Show();
  EXPECT_EQ(countFriends(), 2);
  EXPECT_FALSE(IsShown("noResult"));
  EXPECT_EQ(Find("input").GetComponent<engine::TextInput>()->GetText(), "");
}

// The game uses the same event to look up unknown players.
TEST_F(FriendScreensTest, ListShowsOnlySearchResults) {
  // Asks for an unknown player and answers with no users at once. A list that took this answer for
  // its own would lose its rows.
  const auto lookUp = [](const char* stranger) {
    UserDB::GetUserInfo(stranger);
    Push("user.info", "{}");
  };
  lookUp("901");
  Watch(core::Open<FriendRecDialog>());
  Push("user.recommend", R"({"userList": [{"user": {"userID": "1"}}, {"user": {"userID": "2"}}]})");
  lookUp("902");
  EXPECT_EQ(CountRows(), 2u);
  // This id was looked up before without a result, and a search for it must still show the player.
  Search("901");
  Push("user.info", R"({"userList": [{"user": {"userID": "901"}}]})");
  EXPECT_EQ(CountRows(), 1u);
  lookUp("903");
  EXPECT_EQ(CountRows(), 1u);
}

TEST_F(FriendScreensTest, LateAnswersGoToTheirRequest) {
  auto& friends = core::Context::Services<Friend>();
  for (const char* userId : {"1", "2"}) friends.AddFriend(userId);
  // Lets both requests wait a long time before they are answered. The answers carry no player, so
  // they are matched in the order of sending: success goes to player 1 and the refusal to player
  // 2.
  Run(11);
  Push("friend.add", "{}");
  Run(0.1);
  EXPECT_TRUE(friends.IsRequestPending("1"));
  Refuse("friend.add", 1014);
  Run(0.1);
  EXPECT_FALSE(friends.IsRequestPending("2"));
  auto& connection = net::WsClient::Instance();
  connection.EventAcknowledged.Raise(1, connection.RequestAck());
  Reconnect();
  EXPECT_FALSE(friends.IsRequestPending("1")) << "a rejection may have been lost";
}

TEST_F(FriendScreensTest, CardButtonsDependOnThePlayer) {
  Push("game.user.info.sync", R"({"userInfo": {"userID": "7"}})");
  Push("topic.friend.sync", R"({"friendInfoList": [{"friendUser": {"userID": "1"}}]})");
  // The last case is the player's own card, which offers nothing. The first two differ only in
  // experience: with 0 even a friend's card has no buttons, with 900 it has two.
  const struct {
    const char *userId, *buttons;
    int exp;
  } cases[] = {
      {"1", "", 0}, {"1", "chat delete ", 900}, {"2", "apply stranger ", 900}, {"7", "", 900}};
  for (const auto& one : cases) {
    // Doubled braces come out as single ones, so 900 gives {"currencyBalance": {"501": 900}}.
    Push("game.item.sync", fmt::format(R"({{"currencyBalance": {{"501": {}}}}})", one.exp));
    Watch(core::Open<PlayerInfoDialog>(PlayerInfoContext{{}, one.userId}));
    std::string shown;
    for (const auto& [name, word] : {std::pair("applyBtn", "apply "),
                                     {"chatBtn", "chat "},
                                     {"deleteBtn", "delete "},
                                     {"strangerGroup", "stranger "}}) {
      // Looks at the parents too, so a button inside a hidden group does not count as shown. Words
      // are added in the order of this list, which the expected texts must follow, each with its
      // trailing space.
      if (Find(name).IsActiveInHierarchy()) shown += word;
    }
    EXPECT_EQ(shown, one.buttons) << one.userId << " " << one.exp;
    core::Close<PlayerInfoDialog>();
  }
}

}  // namespace
}  // namespace racer::social
