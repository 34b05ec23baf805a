/*
 * Drives the chat screens as a player would: messages arrive through pushes, buttons and touches
 * are raised on the scene, and then rows, texts and outgoing requests are compared. The player is
 * user 7, who chats with friend 1 or in clan c1. The lookup helpers search below screen, so a test
 * has to set it first, usually through Enter. Run and RunFrames let time pass between an action
 * and a check, since the screens follow the data over several frames.
 */
#include "social/chat/chat_screens.h"

#include "app/touch_points.h"
#include "core/dialog/dialog.h"
#include "engine/data/templates.h"
#include "engine/input/input.h"
#include "engine/scene/copy.h"
#include "engine/text/text_input.h"
#include "engine/ui/popup.h"
#include "engine/widgets/list_view.h"
#include "social/base/constant.h"
#include "social/chat/chat_const.h"
#include "social/chat/chat_list.h"
#include "social/chat/chat_msg_bubble.h"
#include "social/chat/conversation_handler.h"
#include "social/chat/conversation_panel.h"
#include "social/groups/group_db.h"
#include "social/social_test.h"
#include "ui/widgets/animated_button.h"

namespace racer::social {
namespace {

class ChatScreensTest : public SocialTest {
 protected:
  ChatScreensTest() {
    Push("topic.friend.sync",
         R"({"friendInfoList": [{"friendUser": {"userID": "1", "nickname": "Bob"}}]})");
  }
  ~ChatScreensTest() override { core::Dialog<>::ClearAllDialogs(); }

  void Enter(std::int32_t sessionType) {
    const bool isSingle = sessionType == ChatConst::SingleChatType;
    screen = &core::Open<ChatDialog>(
                  ChatDialogCtx{{}, "Bob", isSingle ? "1" : "", isSingle ? "" : "c1", sessionType})
                  ->GetObject();
    Run(1);
  }
  engine::SceneObject& Find(std::string_view name) { return *screen->Find(name); }
  void Click(engine::SceneObject& parent, std::string_view button) {
    parent.Find(button)->GetComponent<ui::AnimatedButton>()->onClick.Raise();
    Run(0.1f);
  }
  engine::TextInput& GetInput() {
    return *Find("resizeVerticalInputField").GetComponent<engine::TextInput>();
  }
  engine::ListView& GetList() { return *Find("list").GetComponent<engine::ListView>(); }
  // Delivers a message as the server would. The time is in seconds and becomes milliseconds. An
  // empty clanId makes it a private message: one written by player 7 goes to friend 1, and others
  // go to player 7.
  static void Receive(const std::string& id, const std::string& writer, std::int32_t type,
                      const std::string& content, int time, const std::string& clanId = {}) {
    pb::MsgData data;
    data.set_clientmsgid(id);
    data.set_sendid(writer);
    // Each member of a clan receives a separate copy of a message.
    data.set_recvid(writer == "7" && clanId.empty() ? "1" : "7");
    data.set_groupid(clanId);
    data.set_sessiontype(clanId.empty() ? ChatConst::SingleChatType : ChatConst::ClanChatType);
    data.set_contenttype(type);
    data.set_content(content);
    data.set_sendtime(time * 1000);
    Push("im.msg.receive", ToJson(data));
  }
  engine::Ref<engine::SceneObject> screen;
};

TEST_F(ChatScreensTest, PullingLoadsOlderMessages) {
  for (int i = 0; i < 25; ++i) Receive(std::to_string(i), "1", Constant::Text, "hi", i + 1);
  Enter(ChatConst::SingleChatType);
  EXPECT_THAT(AwaitRequest("conv.field.update"), testing::HasSubstr("\"fieldType\":8"));
  auto& chat = *Find("chatContent").GetComponent<ChatList>();
  // A page has ten messages and begins again with the oldest one already shown, so a pull adds
  // nine: 10, then 19, then the remaining 6 up to 25. The last pull finds nothing older.
  for (const int count : {10, 19, 25, 25}) {
    EXPECT_EQ(GetList().GetCount(), count);
    GetList().JumpTo(0);
    chat.OnPullReleased(1);
  }
}

TEST_F(ChatScreensTest, ScrollingDoesNotOpenMenuOfMessage) {
  Receive("1", "1", Constant::Text, "hi", 1);
  Enter(ChatConst::SingleChatType);
  const auto touch = [this](engine::TouchPhase phase, engine::Vector2 place) {
    engine::Input::FeedTouch(0, phase, place);
    RunFrames(2);
  };
  const engine::Vector2 message = *app::FindTouchPoint("messageBg");
  for (const int way : {40, 0}) {
    touch(engine::TouchPhase::Began, message);
    // Moves by one unit per step, so that a slow drag is told from a tap by its whole length of 40
    // and not by a single jump. With a way of 0 the loop is skipped and the touch is a tap.
    for (int moved = 0; moved < way; ++moved) {
      touch(engine::TouchPhase::Moved, message + engine::Vector2(0, moved));
    }
    touch(engine::TouchPhase::Ended, message + engine::Vector2(0, way));
    EXPECT_EQ(engine::Popup::CloseTop(nullptr), way == 0);
  }
}

TEST_F(ChatScreensTest, NewMessageDoesNotMoveListUnderOpenMenu) {
  for (int i = 0; i < 25; ++i) Receive(std::to_string(i), "1", Constant::Text, "hi", i + 1);
  Enter(ChatConst::SingleChatType);
  Run(1);
  const engine::Vector2 message = *app::FindTouchPoint("messageBg");
  for (const auto phase : {engine::TouchPhase::Began, engine::TouchPhase::Ended}) {
    engine::Input::FeedTouch(0, phase, message);
    RunFrames(2);
  }
  // The tap above opened the menu. While it is open, the list must stay at this row; once CloseTop
  // has closed it, the list must go on to the new message.
  const int last = GetList().GetLastVisible();
  Receive("new", "1", Constant::Text, "hi", 30);
  Run(1);
  EXPECT_EQ(GetList().GetLastVisible(), last);
  EXPECT_TRUE(engine::Popup::CloseTop(nullptr));
  Run(1);
  EXPECT_GT(GetList().GetLastVisible(), last);
}

TEST_F(ChatScreensTest, MessageAppearsWhenSentOrFailed) {
  Enter(ChatConst::SingleChatType);
  GetInput().SetText("  ");
  Click(*screen, "sendBtn");
  EXPECT_TRUE(core::FindOpenNamed("TipsDialog"));
  GetInput().SetText("hello ");
  Click(*screen, "sendBtn");
  const std::string request = AwaitRequest("chat.send");
  EXPECT_EQ(GetInput().GetText(), "");
  // A message on its way has no row yet. It gets one when the server refuses it, or when the
  // server's own copy arrives.
  EXPECT_EQ(GetList().GetCount(), 0);
  const std::string_view key = "\"clientMsgID\":\"";
  const std::string id = request.substr(request.find(key) + key.size(), 32);

  Push("chat.send", fmt::format(R"({{"clientMsgID": "{}", "errCode": 601}})", id));
  Run(1);
  ASSERT_EQ(GetList().GetRows().size(), 1u);
  engine::SceneObject& row = *GetList().FindRow(0);
  EXPECT_TRUE(row.Find("resendBtn")->IsActiveInHierarchy());
  Click(row, "resendBtn");
  EXPECT_THAT(AwaitRequest("chat.send"), testing::HasSubstr(id));
  // The server's copy has the id of the failed message, so it must take over that row instead of
  // adding a second.
  Receive(id, "7", Constant::Text, "hello", 5);
  Run(1);
  EXPECT_EQ(GetList().GetCount(), 1);
  EXPECT_FALSE(row.Find("resendBtn")->IsActiveInHierarchy());

  // A revoked message disappears. If the server refuses to revoke it, it returns to its place.
  Receive("later", "1", Constant::Text, "hey", 6);
  Find("bubble").GetComponent<ChatMsgBubble>()->onOperationEvent({[&] {
                                                                    MsgStruct message;
                                                                    message.ClientMsgID = id;
                                                                    return message;
                                                                  }(),
                                                                  {}},
                                                                 OperationType::Revoke);
  EXPECT_EQ(GetList().GetCount(), 1);
  // A revocation is a message with an id of its own, and the refusal must name that id, not the id
  // of the message to revoke.
  const std::string revoke = AwaitRequest("chat.send");
  Push("chat.send", fmt::format(R"({{"clientMsgID": "{}", "errCode": 1}})",
                                revoke.substr(revoke.find(key) + key.size(), 32)));
  EXPECT_EQ(GetList().GetCount(), 2);
}

TEST_F(ChatScreensTest, NameOfUnknownSenderIsLoadedAndKept) {
  Enter(ChatConst::ClanChatType);
  Receive("a", "801", Constant::Text, "hello", 5, "c1");
  Run(1);
  const auto getName = [&] {
    return GetList().FindRow(0)->Find("userName")->GetComponent<engine::Text>()->GetText();
  };
  // A sender who is not a friend gets a made-up name from the id until the user data arrives; a
  // later message must not bring the made-up name back.
  EXPECT_EQ(getName(), "Player_801");
  Push("user.info", R"({"userList": [{"user": {"userID": "801", "nickname": "Zoë"}}]})");
  EXPECT_EQ(getName(), "Zoë");
  Receive("b", "801", Constant::Text, "again", 6, "c1");
  Run(1);
  EXPECT_EQ(getName(), "Zoë");
}

TEST_F(ChatScreensTest, TitleShowsNameOnceItIsLoaded) {
  screen =
      &core::Open<ChatDialog>(ChatDialogCtx{{}, "single_802", "802", "", ChatConst::SingleChatType})
           ->GetObject();
  Run(1);
  // The text object is taken once, so the name must change in the title that is already on screen.
  const engine::Text& title = *Find("header").Find("userName")->GetComponent<engine::Text>();
  EXPECT_EQ(title.GetText(), "Player_802");
  Push("user.info", R"({"userList": [{"user": {"userID": "802", "nickname": "Zoë"}}]})");
  EXPECT_EQ(title.GetText(), "Zoë");
}

TEST_F(ChatScreensTest, ShowsOnlyMessagesOfOpenChat) {
  Enter(ChatConst::ClanChatType);
  Receive("a", "1", Constant::Text, "hello", 5, "c1");
  Receive("b", "7", Constant::Text, "hi", 6, "c1");
  Receive("c", "1", Constant::Text, "elsewhere", 7, "c2");
  Receive("d", "1", Constant::Text, "between us", 8);
  // Counts a and b; c belongs to another clan and d to the private chat with user 1.
  EXPECT_EQ(GetList().GetCount(), 2);
}

TEST_F(ChatScreensTest, ChatListShowsLatestMessageOnOneLine) {
  Receive("a", "1", Constant::Text, "hello\nthere", 5);
  screen = &engine::Instantiate(*engine::FindTemplate("chat/conversation_row"));
  const auto chat = ConversationDBUtil::GetLocalConversation("single_1").value();
  screen->Require<ConversationItem>().Setup(ConversationDBUtil::Transfer(chat));
  EXPECT_EQ(Find("lastMessage").GetComponent<engine::Text>()->GetText(), "hello there");
}

// In a group, deleting the last letter of a complete mention deletes all of it.
TEST_F(ChatScreensTest, MentionsAreInsertedAndDeletedAsAWhole) {
  for (const char* userId : {"1", "7"}) {
    LocalGroupMember member;
    member.Id = GroupDB::MakeId("c1", std::string(userId));
    member.GroupID = "c1";
    member.UserID = userId;
    GroupDB::InsertOrReplace(member);
  }
  Enter(ChatConst::ClanChatType);
  // Typing @ opens the list of members. Row 0 stands for everyone and row 1 for user 1, because
  // the player is not offered. A failed ASSERT leaves just this lambda, not the test.
  const auto mention = [&] {
    GetInput().SetText(GetInput().GetText() + "@");
    Run(1);
    const auto& options = *Find("container").GetComponent<engine::ListView>();
    ASSERT_EQ(options.GetCount(), 2) << "must offer everyone and the other member";
    options.FindRow(1)->GetComponent<ui::AnimatedButton>()->onClick.Raise();
    Run(1);
  };
  GetInput().SetText("hi ");
  mention();
  EXPECT_EQ(GetInput().GetText(), "hi @Bob ");
  // The inserted mention includes the space behind it, so losing that space removes the mention
  // and leaves "hi ".
  GetInput().SetText("hi @Bob");
  EXPECT_EQ(GetInput().GetText(), "hi ");
  mention();
  // Removing "hi " moves the mention from position 3 to 0, away from where it was inserted, so
  // shortening it now must behave like ordinary typing.
  GetInput().SetText("@Bob ");
  GetInput().SetText("@Bo");
  EXPECT_EQ(GetInput().GetText(), "@Bo")
      << "must delete a mention as a whole only where it was inserted";
  Click(*screen, "sendBtn");
  const std::string request = AwaitRequest("chat.send");
  EXPECT_THAT(request, testing::HasSubstr("\"contentType\":106"));
  EXPECT_THAT(request, testing::HasSubstr("\"atUserIDList\":[\"1\"]"));
  mention();
  // Emptying the input must forget the mentions, or the next message would still carry user 1.
  GetInput().SetText("");
  GetInput().SetText("Hello!");
  Click(*screen, "sendBtn");
  EXPECT_THAT(AwaitRequest("chat.send"), testing::Not(testing::HasSubstr("\"atUserIDList\"")));
}

}  // namespace
}  // namespace racer::social
