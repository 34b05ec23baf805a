/*
 * Changes things in the game while the server does not answer, interrupts the game, and checks
 * what remains afterwards. The tests run once with a lost connection and once with a killed game;
 * ComeBack hides the difference. Changes made only in the game must persist, but changes from
 * another device in the meantime must win. To imitate that device, a test stores a function in
 * `meanwhile`, and the login step runs it on the server before the game has its state again. The
 * game's services and databases are read again after each return.
 */
#include "app/played_game.h"
#include "athletes/dress_up/athlete_dress_up.h"
#include "core/dialog/common_msg_dialog.h"
#include "core/services/context.h"
#include "home/hub/hub_manager.h"
#include "modes/arena/arena_manager.h"
#include "roster/athletes/athlete.h"
#include "server/entries.h"
#include "server/items.h"
#include "server/player_data.h"
#include "server/route.h"
#include "server/social/chat.h"
#include "server/world.h"
#include "social/base/constant.h"
#include "social/base/social_controller.h"
#include "social/chat/chat_const.h"
#include "social/chat/chat_db_util.h"
#include "social/chat/conversation_handler.h"

namespace racer::app {
namespace {

using core::Context;
using server::Events;
using social::ChatConst;

// The hat is given to the player below but not worn, so wearing it is a visible change.
constexpr int Hat = 3320, Lamp = 734;
constexpr const char *Friend = "200007", *Chat = "single_200007";
constexpr const char *Stranger = "200003", *DeletedChat = "single_200003";

void MakePlayerWithChats(server::Player& player) {
  MakeSamplePlayer(player);
  server::Rewards gifts;
  server::AddReward(gifts, Hat, 1);
  server::ChangeBalances(player, gifts);
  // Both writers send one message, which creates the two chats that the tests pin and delete.
  for (const char* writer : {Stranger, Friend}) {
    server::Deliver(server::MakeMessage(*player.GetWorld().players.Find(writer), player.GetUserId(),
                                        ChatConst::SingleChatType, social::Constant::Text, "Hi!"),
                    {&player});
  }
}

// If set, the server calls this at the next login, as if the player had changed something on
// another device.
std::atomic<void (*)(server::Player&)> meanwhile = nullptr;
// Swaps the pointer for null before the call, so a stored change runs at one login only and not at
// later ones.
const server::LoginStep otherDevice(
    -1, +[](server::Player& player) {
      if (const auto change = meanwhile.exchange(nullptr)) change(player);
    });
// Passes the request to the server's own route as if the player had sent it, without the need for
// a second client.
template <class Event, class Request>
void Ask(server::Player& player, const Event& event, const Request& request) {
  (*server::Route::Find(std::string(event.name)))(player, request.SerializeAsString());
}

// The first keeps the game's memory and the second loses it, so a change has to survive both in
// memory and in what the game has stored.
enum class Interruption { LostConnection, KilledGame };

// Changes made on an unresponsive connection must persist when the game reconnects or restarts.
class KeptChangesTest : public PlayedGameTest, public testing::WithParamInterface<Interruption> {
 protected:
  // Waits for the chat first, because the tests need the messages that were delivered before the
  // launch. Then picks an athlete who wears something, so that a test can tell when the clothes
  // are cleared.
  KeptChangesTest() : PlayedGameTest(&MakePlayerWithChats) {
    EXPECT_TRUE(Await([] { return GetChat().has_value(); }, 5));
    for (const auto& [id, one] : Context::Services<roster::Athlete>().AthleteInfoDict) {
      if (!one->FashionSet.empty()) athlete = id;
    }
  }
  // Clears a change that no login has used, so that it cannot reach the next test's player.
  ~KeptChangesTest() override { meanwhile = nullptr; }

  static home::HubData& GetHome() { return *Context::Services<home::HubManager>().HubData; }
  static std::optional<social::LocalConversation> GetChat(const std::string& chat = Chat) {
    return social::ConversationDBUtil::GetLocalConversation(chat);
  }
  static const std::vector<int>& GetDefence() {
    return Context::Services<modes::ArenaManager>()
        .ArenaData.LayoutData.LayoutData[modes::ArenaLayoutType::Defense];
  }
  static void Pin() {
    Context::Services<social::SocialController>().ConvHandler.MarkConversationPinned(Chat);
  }
  const engine::OrderedSet<std::int32_t>& GetClothes() const {
    return Context::Services<roster::Athlete>().Find(athlete)->FashionSet;
  }

  void ComeBack() {
    if (GetParam() == Interruption::KilledGame) {
      RunFor(1);
      // The game runs for a second before it is killed, and returns after an hour.
      Kill(3600);
      ASSERT_TRUE(Await([] { return IsHome() && ui::HomeUI::InsHome(); }));
    } else {
      server->Disconnect(0);
      ASSERT_TRUE(Await([] { return core::IsOpen<core::CommonMsgDialog>(); }));
      RunFor(1);
      Tap("CommonMsgDialog/positiveBtn");
      ASSERT_TRUE(Await(&IsConnected));
    }
    RunFor(2);
  }

  std::int32_t athlete = 0;  // wears something
};

// Makes six kinds of change while the server ignores requests: a like, a resident moved out, a
// hat, a lineup, a pinned chat and a deleted chat.
TEST_P(KeptChangesTest, UnacknowledgedChangesPersist) {
  Context::Services<home::HubManager>().LoadOtherLayout(Friend);
  ASSERT_TRUE(Await([] { return FindTouchPoint("likeBtn").has_value(); }));
  // With true, requests do not count as received; with false, the server receives them but its
  // answers are missing.
  server->StopResponding(true);
  Tap("likeBtn");
  core::Dialog<>::ProcessEscapeRequest();
  const std::size_t living = GetHome().AthleteLayout.size();
  Tap("hubLayoutBtn");
  Tap("list/layoutCell");  // an athlete who lives there
  Tap("LayoutAthListDialog/confirmBtn");
  Context::Services<athletes::AthleteDressUp>().UploadFashion(athlete, roster::FashionPartType::Hat,
                                                              Hat);
  std::vector<int> lineup = GetDefence();
  ASSERT_EQ(lineup.size(), 3u);
  // Rotation keeps the same athletes but changes their places: {a, b, c} becomes {b, c, a}.
  std::ranges::rotate(lineup, lineup.begin() + 1);
  Context::Services<modes::ArenaManager>().ArenaSaveLayoutReq(modes::ArenaLayoutType::Defense,
                                                              lineup);
  Pin();
  ASSERT_TRUE(GetChat(DeletedChat));
  Context::Services<social::SocialController>().ConvHandler.DeleteConversation(
      DeletedChat, Stranger, ChatConst::SingleChatType);
  // Empties the log, so the count at the end covers both returns. Exactly one like must be sent
  // again; a second would mean that the game did not notice the first one's success.
  server->TakeRequestLog();
  for (const char* when : {"after the first reconnect", "after the server has resent the state"}) {
    ComeBack();
    EXPECT_EQ(GetHome().AthleteLayout.size(), living - 1) << when;
    EXPECT_TRUE(GetClothes().contains(Hat)) << when;
    EXPECT_EQ(GetDefence(), lineup) << when;
    EXPECT_TRUE(GetChat()->IsPinned) << when;
    EXPECT_FALSE(GetChat(DeletedChat)) << when;
  }
  EXPECT_EQ(std::ranges::count(server->TakeRequestLog(), "home.praise"), 1);
}

TEST_P(KeptChangesTest, NewerChangesOfOtherDeviceWin) {
  server->StopResponding(true);
  const int before = GetHome().InteractStateDict[Lamp];
  // Flips the state, so 0 becomes 1 and 1 becomes 0. The old value must then return, because the
  // other device's layout wins.
  Context::Services<home::HubManager>().SaveInteractState(
      Lamp, GetHome().InteractStateDict[Lamp] = 1 - before);
  Context::Services<athletes::AthleteDressUp>().UploadFashion(athlete, roster::FashionPartType::Hat,
                                                              Hat);
  meanwhile = [](server::Player& player) {
    auto& home = server::GetPush(player, Events::HubLayoutSync);
    // Touches another object than the lamp. The server's home is newer because of this, and so the
    // lamp's unsent state must be dropped too.
    server::GetEntry(*home.mutable_interactunitmap(), 1134)
        .mutable_value()
        ->mutable_pos()
        ->set_x(9);
    for (auto& one : *server::GetPush(player, Events::AthSync).mutable_athleteinfo()) {
      one.clear_clothes();
    }
  };
  ComeBack();
  EXPECT_EQ(GetHome().InteractStateDict[Lamp], before);
  EXPECT_TRUE(GetClothes().empty());
}

// The server has received the pin, but its answer was lost.
TEST_P(KeptChangesTest, ChatUnpinnedOnOtherDeviceStaysUnpinned) {
  // The server stores the pin, and then the other device unpins the chat. If the game sent its pin
  // again, it would undo the newer decision.
  server->StopResponding(false);
  Pin();
  RunFor(0.5);
  meanwhile = [](server::Player& player) {
    pb::ModifyConversationFieldReq request;
    request.mutable_conversation()->set_conversationid(Chat);
    request.set_fieldtype(ChatConst::FieldIsPinned);
    Ask(player, Events::ConversationFieldUpdate, request);
  };
  ComeBack();
  EXPECT_FALSE(GetChat()->IsPinned);
}

TEST_P(KeptChangesTest, DeletedMessagesAndChatsStayDeleted) {
  auto& social = Context::Services<social::SocialController>();
  const auto getMessages = [](const char* writer) {
    return social::ChatDbUtil::GetMessageList(writer, ChatConst::SingleChatType, 9, 0);
  };
  ASSERT_EQ(getMessages(Friend).size(), 1u);
  // Deletes one message by its id and the other chat as a whole, because the server may resend
  // both after the return.
  social.Integration.DeleteMsg(getMessages(Friend)[0].ClientMsgID);
  social.ConvHandler.DeleteConversation(DeletedChat, Stranger, ChatConst::SingleChatType);
  ComeBack();
  EXPECT_TRUE(getMessages(Friend).empty());
  EXPECT_TRUE(getMessages(Stranger).empty());
  EXPECT_FALSE(GetChat(DeletedChat));
}

INSTANTIATE_TEST_SUITE_P(Interruptions, KeptChangesTest,
                         testing::Values(Interruption::LostConnection, Interruption::KilledGame));

}  // namespace
}  // namespace racer::app
