/*
 * Pushes messages that a normal server would not send into the running game, and checks that
 * frames stay short and that the game stays usable. One test sends random pushes one by one and
 * reconnects after a push that costs the connection. The other sends two lists of 20,000 entries
 * and then checks that the databases hold them completely. Both give other threads a moment before
 * a frame runs, then compare engine::Time::Worked before and after that frame.
 */
#include "app/monkey.h"
#include "app/played_game.h"
#include "engine/base/log.h"
#include "social/friends/friend_db.h"
#include "social/groups/group_db.h"
#include "support/message_fuzzer.h"

namespace racer::app {
namespace {

class HostileServerTest : public PlayedGameTest {
 protected:
  // Reconnects with the button of the box that reports a lost connection.
  void ComeBack() {
    // The wait ends in two ways: the game may be connected again by itself, and then there is no
    // button to tap.
    const auto isOver = [] { return IsConnected() || FindTouchPoint("positiveBtn"); };
    for (int i = 0; i < 5 && !IsConnected() && Await(isOver); ++i) {
      if (!IsConnected()) Tap("positiveBtn");
    }
  }
};

// Whatever a server sends, even with extreme numbers, must not stop the game.
TEST_F(HostileServerTest, GameSurvivesRandomPushes) {
  constexpr int Pushes = 1500;
  constexpr double LongestFrame = 1;
  const engine::LogListener before = engine::SetLogListener([](engine::LogLevel, auto) {});
  // The seed is 1 unless RACER_SEED is set, so a failure can be repeated with the same seed.
  test::MessageFuzzer fuzzer(static_cast<std::uint64_t>(ReadSetting("RACER_SEED", 1)),
                             {"", "1", "10000001", "200007", "{}", "[1]", "<b>x</b>",
                              std::string(3000, 'x'), "مرحبا", "🐸🐸", "http://127.0.0.1:1/x"});
  for (int i = 0; i < Pushes; ++i) {
    const auto push = fuzzer.MakePush();
    server->Push(*FindMainEvent(push.event), push.message.get());
    test::WaitForOtherThreads(std::chrono::milliseconds(1));
    const double start = engine::Time::Worked();
    RunFrames(1);
    ASSERT_LT(engine::Time::Worked() - start, LongestFrame) << push.event;
    if (!IsConnected()) ComeBack();
    ASSERT_TRUE(IsConnected()) << push.event;
  }
  engine::SetLogListener(before);
  TakeFailures();  // about messages that the game has skipped
}

TEST_F(HostileServerTest, HugeListsDoNotBlockFrames) {
  constexpr int Many = 20'000;
  constexpr double LongestFrame = 30;  // one entry at a time would take over a minute
  pb::SyncFriendResp friends;
  pb::SyncGroupResp groups;
  for (int i = 0; i < Many; ++i) {
    friends.add_friendpmanagerequestlist()->set_fromuserid(std::to_string(i));
    groups.add_grouplist()->mutable_groupinfo()->set_groupid(std::to_string(i));
  }
  server->Push(*FindMainEvent("topic.friend.sync"), &friends);
  server->Push(*FindMainEvent("topic.group.sync"), &groups);
  for (int i = 0; i < 100; ++i) {
    test::WaitForOtherThreads(std::chrono::milliseconds(5));
    const double start = engine::Time::Worked();
    RunFrames(1);
    ASSERT_LT(engine::Time::Worked() - start, LongestFrame);
  }
  // The ids run from "0" to "19999" without duplicates, so a smaller size means that entries were
  // lost.
  EXPECT_EQ(social::FriendDB::GetActiveApplicationList().size(), std::size_t{Many});
  EXPECT_EQ(social::GroupDB::GetJoinedGroupList().size(), std::size_t{Many});
}

}  // namespace
}  // namespace racer::app
