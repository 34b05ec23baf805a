#include <spawn.h>
#include <sys/wait.h>

#include <thread>

#include "core/dialog/dialog.h"
#include "core/events/event_bus.h"
#include "core/services/context.h"
#include "engine/base/log.h"
#include "engine/host/device.h"
#include "launch/account/network_settings.h"
#include "launch/flow/app_flow_manager.h"
#include "net/account/login_helper.h"
#include "server/local_server.h"
#include "social/base/constant.h"
#include "social/chat/chat_const.h"
#include "social/chat/chat_db_util.h"
#include "social/chat/chat_handler.h"
#include "social/chat/chat_screens.h"
#include "social/chat/conversation_handler.h"
#include "social/friends/friend.h"
#include "support/engine_test.h"
#include "ui/loading/scene_mag.h"

namespace racer::app {
namespace {

using social::ChatConst;

constexpr const char *ServerName = "RACER_TEST_SERVER", *FriendName = "RACER_TEST_FRIEND";

// Two games, each a process of its own, on one server. The second one runs the disabled test.
class TwoGamesTest : public test::EngineTest {
 protected:
  ~TwoGamesTest() override { core::Bus().Publish(launch::EventLogout{}); }

  bool Enter(const std::string& url) {
    net::LoginHelper::ForgetUser();
    launch::NetworkSettings::SetDomain(launch::DomainData::Of(url));
    engine::Scene::Instance().Load("First");
    return WaitFor([] {
      return launch::AppFlowManager::Instance().IsEnterGame() &&
             ui::SceneMag::Instance().GetCurrent();
    });
  }
  template <class Condition>
  bool WaitFor(Condition condition) {
    for (int i = 0; i < 4000 && !condition(); ++i) {
      std::this_thread::sleep_for(std::chrono::milliseconds(5));
      RunFrames(1);
    }
    return condition();
  }

  static pid_t Start(const char* test, const std::string& url) {
    setenv(ServerName, url.c_str(), 1);
    setenv(FriendName, net::LoginHelper::GetUserId().c_str(), 1);
    std::string filter = std::string("--gtest_filter=") + test;
    std::string disabled = "--gtest_also_run_disabled_tests", brief = "--gtest_brief=1";
    char* arguments[] = {program_invocation_name, filter.data(), disabled.data(), brief.data(),
                         nullptr};
    // The other game runs this one test.
    unsetenv("GTEST_TOTAL_SHARDS");
    unsetenv("GTEST_SHARD_INDEX");
    pid_t process = 0;
    EXPECT_EQ(posix_spawn(&process, "/proc/self/exe", nullptr, nullptr, arguments, environ), 0);
    return process;
  }

  static void Write(const std::string& to, const std::string& text) {
    social::MsgStruct message;
    message.Content = text;
    social::SocialController::Get<social::ChatIntegration>().SendNormalMessage(
        message, to, ChatConst::SingleChatType);
  }
  static bool HasRead(const std::string& from, const std::string& text) {
    const auto messages = social::ChatDbUtil::GetMessageList(from, ChatConst::SingleChatType, 1, 0);
    return !messages.empty() && messages[0].SendID == from && messages[0].Content == text;
  }
};

TEST_F(TwoGamesTest, PlayersBecomeFriendsAndChat) {
  const server::LocalServer server({engine::Device::GetDataFolder() / "server"});
  ASSERT_TRUE(Enter(server.GetHttpUrl()));
  const pid_t other = Start("TwoGamesTest.DISABLED_TheOtherOneWritesFirst", server.GetHttpUrl());
  std::vector<social::LocalFriendRequest> requests;
  EXPECT_TRUE(WaitFor([&] {
    requests = social::FriendDB::GetActiveApplicationList();
    return !requests.empty();
  }));
  if (!requests.empty()) {
    const std::string friendId = requests[0].FromUserID;
    core::Context::Services<social::Friend>().OptFriendApplication(
        friendId, social::Constant::AcceptApplication);
    EXPECT_TRUE(WaitFor([&] { return HasRead(friendId, "Hi! 你好 👋"); }));
    const auto unread = [&] {
      return social::ConversationDBUtil::GetLocalConversation("single_" + friendId)->UnreadCount;
    };
    EXPECT_EQ(unread(), 1);
    core::Open<social::ChatDialog>(
        social::ChatDialogCtx{{}, "", friendId, "", ChatConst::SingleChatType});
    EXPECT_EQ(unread(), 0);
    Write(friendId, "Let's race!");
  }
  int status = -1;  // until it has ended
  WaitFor([&] { return status >= 0 || waitpid(other, &status, WNOHANG) == other; });
  EXPECT_EQ(status, 0);
}

TEST_F(TwoGamesTest, DISABLED_TheOtherOneWritesFirst) {
  const char *url = std::getenv(ServerName), *friendId = std::getenv(FriendName);
  if (!url || !friendId) GTEST_SKIP() << "runs beside the test above";
  ASSERT_TRUE(Enter(url));
  core::Context::Services<social::Friend>().AddFriend(friendId);
  ASSERT_TRUE(WaitFor([&] { return social::FriendDB::IsFriend(friendId); }));
  Write(friendId, "Hi! 你好 👋");
  EXPECT_TRUE(WaitFor([&] { return HasRead(friendId, "Let's race!"); }));
}

}  // namespace
}  // namespace racer::app
