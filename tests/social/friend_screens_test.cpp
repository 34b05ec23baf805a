#include "core/dialog/dialog.h"
#include "engine/widgets/list_view.h"
#include "social/hub/hub_screens.h"
#include "social/social_test.h"
#include "ui/widgets/animated_button.h"

namespace racer::social {
namespace {

class FriendScreensTest : public SocialTest {
 protected:
  ~FriendScreensTest() override { core::Dialog<>::ClearAllDialogs(); }

  void Watch(core::Dialog<>* dialog) {
    screen = &dialog->GetObject();
    Run(1);
  }
  engine::SceneObject& Find(std::string_view name) { return *screen->Find(name); }
  bool IsShown(std::string_view name) { return Find(name).IsActive(); }
  // So many rows of the list are on screen.
  std::size_t CountRows() {
    Run(0);
    return Find("content").GetComponent<engine::ListView>()->GetRows().size();
  }
  void Click(engine::SceneObject& parent, std::string_view button) {
    parent.Find(button)->GetComponent<ui::AnimatedButton>()->onClick.Raise();
    Run(0);
  }
  void ClickInRow(int row, std::string_view button) {
    Click(*Find("content").GetComponent<engine::ListView>()->FindRow(row), button);
  }
  // What was asked, without the ids that differ each time.
  std::string TakeRequest() {
    std::string request = TakeRequests(1).at(0);
    return request.substr(0, request.find(' '));
  }

  engine::Ref<engine::SceneObject> screen;
};

TEST_F(FriendScreensTest, RequestsAreAnsweredOneByOneOrTogether) {
  Push("topic.friend.sync", R"({"friendpManageRequestList":
      [{"fromUserID": "1"}, {"fromUserID": "2"}, {"fromUserID": "3"}]})");
  Watch(core::Open<FriendApplicationDialog>());
  EXPECT_EQ(CountRows(), 3u);
  ClickInRow(1, "acceptBtn");
  EXPECT_EQ(TakeRequest(), "friend.response");
  EXPECT_EQ(CountRows(), 2u);
  // One of them has changed his mind, another one comes.
  Push("topic.friend.sync",
       R"({"friendpManageRequestList": [{"fromUserID": "3"}, {"fromUserID": "4"}]})");
  EXPECT_EQ(CountRows(), 2u);
  EXPECT_FALSE(IsShown("empty"));
  Click(*screen, "acceptAllBtn");
  EXPECT_EQ(TakeRequest(), "friend.response.all");
  EXPECT_TRUE(IsShown("empty"));
}

TEST_F(FriendScreensTest, SuggestionsAndSearchesShowInOneList) {
  Watch(core::Open<FriendRecDialog>());
  EXPECT_EQ(TakeRequest(), "user.recommend");
  EXPECT_TRUE(IsShown("loadingObj"));
  Push("user.recommend", R"({"userList": [{"user": {"userID": "1"}}, {"user": {"userID": "7"}}]})");
  EXPECT_FALSE(IsShown("loadingObj"));
  ASSERT_EQ(CountRows(), 2u);
  ClickInRow(0, "applyBtn");
  EXPECT_EQ(TakeRequest(), "friend.add");
  Push("user.info", R"({"userList": [{"user": {"userID": "2"}}, {"user": {"userID": "1"}}]})");
  ASSERT_EQ(CountRows(), 2u);
  const auto& list = *Find("content").GetComponent<engine::ListView>();
  EXPECT_FALSE(list.FindRow(0)->Find("applyEd")->IsActive());
  EXPECT_TRUE(list.FindRow(1)->Find("applyEd")->IsActive()) << "asked already";
  Push("user.info", "{}");
  EXPECT_TRUE(IsShown("noSearchResult"));
}

TEST_F(FriendScreensTest, TheCardOffersWhatFitsThePlayer) {
  Push("game.user.info.sync", R"({"userInfo": {"userID": "7"}})");
  Push("topic.friend.sync", R"({"friendInfoList": [{"friendUser": {"userID": "1"}}]})");
  const struct {
    const char *userId, *buttons;
    int exp;
  } cases[] = {
      {"1", "", 0}, {"1", "chat delete ", 900}, {"2", "apply stranger ", 900}, {"7", "", 900}};
  for (const auto& one : cases) {
    Push("game.item.sync", fmt::format(R"({{"currencyBalance": {{"501": {}}}}})", one.exp));
    Watch(core::Open<PlayerInfoDialog>(PlayerInfoContext{{}, one.userId}));
    std::string shown;
    for (const auto& [name, word] : {std::pair("applyBtn", "apply "),
                                     {"chatBtn", "chat "},
                                     {"deleteBtn", "delete "},
                                     {"strangerGroup", "stranger "}}) {
      if (Find(name).IsActiveInHierarchy()) shown += word;
    }
    EXPECT_EQ(shown, one.buttons) << one.userId << " " << one.exp;
    core::Close<PlayerInfoDialog>();
  }
}

}  // namespace
}  // namespace racer::social
