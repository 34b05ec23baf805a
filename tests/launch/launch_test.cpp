#include <thread>

#include "core/dialog/common_msg_dialog.h"
#include "core/dialog/reconnect_dialog.h"
#include "core/events/event_bus.h"
#include "core/loading/platform_splash.h"
#include "engine/data/asset_files.h"
#include "engine/data/assets.h"
#include "engine/host/device.h"
#include "engine/scene/scene.h"
#include "launch/account/network_settings.h"
#include "launch/flow/app_flow_manager.h"
#include "launch/flow/launcher.h"
#include "net/account/login_helper.h"
#include "net/ws/ws_client.h"
#include "server/local_server.h"
#include "support/engine_test.h"
#include "ui/loading/scene_mag.h"

namespace racer::launch {
namespace {

// The whole program from its first scene on, without a picture, against the local server.
class LaunchTest : public test::EngineTest {
 protected:
  LaunchTest() {
    net::LoginHelper::ForgetUser();
    StartServer();
  }
  ~LaunchTest() override { core::Bus().Publish(EventLogout{}); }

  void StartServer() {
    server.emplace(server::ServerOptions{engine::Device::GetDataFolder() / "server", port});
    port = server->GetPort();
    NetworkSettings::SetDomain(DomainData::Of(server->GetHttpUrl()));
  }
  template <class Condition>
  bool WaitFor(Condition&& condition) {
    for (int i = 0; i < 2000 && !condition(); ++i) {
      std::this_thread::sleep_for(std::chrono::milliseconds(5));
      RunFrames(1);
    }
    return condition();
  }
  static bool IsHome() {
    return engine::Scene::Instance().GetName() == "Main" &&
           AppFlowManager::Instance().IsEnterGame() && ui::SceneMag::Instance().GetCurrent();
  }
  static bool IsBoxShown() { return core::Dialog<>::CheckDialogShowing("Dialog"); }
  static void PressRetry() { PressButton(); }
  static void PressButton() {
    core::Dialog<>* box = core::Dialog<>::GetShowingDialog("Dialog");
    if (auto* message = dynamic_cast<core::CommonMsgDialog*>(box)) message->OnPositiveBtnClick();
    if (auto* reconnect = dynamic_cast<core::ReconnectDialog*>(box)) reconnect->RefreshClick();
  }
  int Count(const std::string& entry) {
    for (std::string& line : server->TakeJournal()) journal.push_back(std::move(line));
    return static_cast<int>(std::count(journal.begin(), journal.end(), entry));
  }

  std::uint16_t port = 0;
  std::optional<server::LocalServer> server;
  std::vector<std::string> journal;
};

TEST_F(LaunchTest, LeadsFromNothingToTheHomeStageAndBackAfterTrouble) {
  engine::Scene::Instance().Load("First");
  ASSERT_TRUE(WaitFor(IsHome));
  EXPECT_EQ(Count("/passport/guest/register"), 1);
  EXPECT_GT(Count("launch.event.confirm"), 10);
  const std::string user = net::LoginHelper::GetUserId();
  EXPECT_FALSE(user.empty());

  // A lost connection leads to one box, and its button back into the same game.
  server->Cut(0);
  ASSERT_TRUE(WaitFor(IsBoxShown));
  EXPECT_EQ(core::Dialog<>::CheckDialogShowingCount(), 1);
  PressRetry();
  EXPECT_TRUE(WaitFor([] { return net::WsClient::Instance().IsConnected(); }));
  EXPECT_TRUE(IsHome());

  // A long absence starts the game anew, for the same user.
  running->Pause();
  engine::Time::AdvanceManualClock(121);
  running->Resume();
  EXPECT_FALSE(AppFlowManager::Instance().IsEnterGame());
  ASSERT_TRUE(WaitFor(IsHome));
  EXPECT_EQ(net::LoginHelper::GetUserId(), user);
  EXPECT_EQ(Count("/passport/guest/register"), 1);

  // A login that has become void is made anew, for the same account.
  server->Refuse(401);
  server->Cut(0);
  ASSERT_TRUE(WaitFor(IsBoxShown));
  PressRetry();
  ASSERT_TRUE(WaitFor([] { return net::LoginHelper::GetUserId().empty() && IsBoxShown(); }));
  server->Refuse(0);
  PressRetry();
  EXPECT_TRUE(WaitFor([] { return !IsHome(); }));
  EXPECT_TRUE(WaitFor(IsHome));
  EXPECT_EQ(net::LoginHelper::GetUserId(), user);
  EXPECT_EQ(Count("/passport/guest/register"), 2);
}

TEST_F(LaunchTest, BringsAssetsUpToDateBeforeThePlayerEnters) {
  server->OfferAsset("test/notes.txt", "new notes");
  server->SetRefusesDownloads(true);
  engine::Scene::Instance().Load("First");
  // The player can only try again until the files are there.
  ASSERT_TRUE(WaitFor(IsBoxShown));
  EXPECT_EQ(engine::FindAsset<engine::TextAsset>("test/notes.txt"), nullptr);
  server->SetRefusesDownloads(false);
  PressButton();
  ASSERT_TRUE(WaitFor(IsHome));
  EXPECT_EQ(engine::FindAsset<engine::TextAsset>("test/notes.txt")->GetText(), "new notes");
  EXPECT_EQ(Count("report.download.asset"), 1);
  engine::SetAssetFile("test/notes.txt", {});
}

TEST_F(LaunchTest, AServerThatIsDownEndsAtABoxWithAButton) {
  server.reset();
  engine::Scene::Instance().Load("First");
  ASSERT_TRUE(WaitFor(IsBoxShown));
  StartServer();
  PressButton();
  EXPECT_TRUE(WaitFor(IsHome));
}

}  // namespace
}  // namespace racer::launch
