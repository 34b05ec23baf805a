#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <fstream>

#include "app/monkey.h"
#include "core/services/context.h"
#include "engine/host/device.h"
#include "home/hub/hub_manager.h"
#include "social/base/constant.h"
#include "social/base/social_controller.h"
#include "social/chat/chat_const.h"
#include "social/clan/clan_handler.h"
#include "social/friends/friend.h"
#include "support/other_process.h"
#include "support/tested_server.h"

namespace racer::app {
namespace {

using core::Context;
using social::ChatConst;
namespace fs = std::filesystem;

constexpr const char *FolderVariable = "RACER_CROWD_FOLDER", *NumberVariable = "RACER_CROWD_PLACE",
                     *TemporaryVariable = "TEST_TMPDIR";

// The folder that all processes of a crowd share. To signal something, a process creates an empty
// file in it.
struct Crowd {
  // Returns nothing if the process is not part of a crowd.
  static std::optional<Crowd> Find() {
    const char* const folder = std::getenv(FolderVariable);
    return folder ? std::optional(Crowd{folder}) : std::nullopt;
  }
  void Begin() const {
    fs::create_directories(folder / Players);
    // These ports are below the ephemeral ports, so that no other program takes the server's port
    // while the server is down.
    constexpr int First = 20'000, Ports = 10'000;
    std::ofstream(folder / Port) << First + getpid() % Ports;
  }
  std::uint16_t GetPort() const {
    std::uint16_t port = 0;
    std::ifstream(folder / Port) >> port;
    return port;
  }
  // Derives the game's time from the real clock, so that all processes have the same time, even
  // after the server was down.
  void SetClock() const {
    constexpr double Speed = 20;
    const std::chrono::duration<double> passed =
        fs::file_time_type::clock::now() - fs::last_write_time(folder / Port);
    const double since = static_cast<double>(engine::Time::UtcMilliseconds() - StartTime) / 1000;
    engine::Time::AdvanceManualClock(std::max(0.0, passed.count() * Speed - since));
  }
  void Signal(const std::string& sign) const { std::ofstream(folder / sign); }
  bool Has(const std::string& sign) const { return fs::exists(folder / sign); }
  std::vector<std::string> List(const char* kind) const {
    std::vector<std::string> names;
    for (const auto& file : fs::directory_iterator(folder / kind))
      names.push_back(file.path().filename());
    return names;
  }

  static constexpr const char *Port = "port", *Players = "players", *Failed = "failed",
                              *GoHomeNow = "go_home", *Restarted = "restarted",
                              *Compare = "compare";
  static constexpr std::int64_t StartTime = 1'767'225'600'000;  // 2026-01-01
  fs::path folder;
};

// Runs the server until it is killed. Drops connections now and then.
TEST(CrowdWorldTest, DISABLED_RunsServer) {
  const std::optional<Crowd> crowd = Crowd::Find();
  if (!crowd) GTEST_SKIP() << "only runs as part of the test below";
  engine::Time::UseManualClock(Crowd::StartTime);
  crowd->SetClock();
  test::TestedServer server({.dataFolder = crowd->folder / "world",
                             .port = crowd->GetPort(),
                             .welcome = &MakeSamplePlayer});
  server.VaryProtocol(static_cast<std::uint64_t>(ReadSetting("RACER_MONKEY_SEED", 1)));
  LoggedErrors errors;
  engine::Random random;
  while (true) {
    constexpr int OneIn = 1000;
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
    crowd->SetClock();
    server.StepRaces();
    if (random.Range(0, OneIn) == 0 && !crowd->Has(Crowd::GoHomeNow)) server.Disconnect(0);
    if (random.Range(0, OneIn) == 0) server.DisconnectRaces(0);
    for (const std::string& error : errors.Take()) {
      std::cout << "Server error: " << error << std::endl;
      crowd->Signal(Crowd::Failed);
    }
  }
}

// Gives a game of the crowd a fixed data folder, so that the game finds its data again after it was
// killed.
struct OwnFolder {
  OwnFolder() {
    if (crowd) engine::Device::SetDataFolder(crowd->folder / ("game" + place));
  }
  const std::optional<Crowd> crowd = Crowd::Find();
  const std::string place = crowd ? std::getenv(NumberVariable) : "";
};

class CrowdedMonkeyTest : protected OwnFolder, public MonkeyTest {
 protected:
  CrowdedMonkeyTest() : MonkeyTest(GetSeed()) {
    if (!crowd) return;
    // Accepts refused requests and unreadable screens. A killed server has lost its last seconds:
    // it may refuse requests that depend on them, and screens may wait for an answer that never
    // comes.
    refusals = {""};
    checksTexts = false;
    crowd->SetClock();
    launch::NetworkSettings::SetDomain(
        launch::DomainData::Of(fmt::format("http://127.0.0.1:{}", crowd->GetPort())));
  }

  static std::uint64_t GetSeed() {
    constexpr double Places = 100;
    return static_cast<std::uint64_t>(ReadSetting("RACER_MONKEY_SEED", 1) * Places +
                                      ReadSetting(NumberVariable, 0));
  }

  // Compares only balances, because other players change the rest at the same time.
  void CheckAtHome() override {
    CompareBalances();
    if (HasFailure()) crowd->Signal(Crowd::Failed);  // this process may be killed before it reports
  }

  void InteractWithPlayers() override {
    const std::string self = net::LoginHelper::GetUserId();
    if (self.empty() || !IsHome()) return;
    crowd->Signal(fmt::format("{}/{}", Crowd::Players, self));
    const std::vector<std::string> all = crowd->List(Crowd::Players);
    const std::string& other = all[random.Range(0, static_cast<int>(all.size()))];
    auto& friends = Context::Services<social::Friend>();
    switch (random.Range(0, 5)) {
      case 0:
        return Context::Services<home::HubManager>().LoadOtherLayout(other);
      case 1:
        return friends.AddFriend(other);
      case 2:
        friends.OptAllFriendApplication(social::Constant::AcceptApplication);
        return;
      case 3:
        return Write(other, ChatConst::SingleChatType);
      default:
        return ActInClan();
    }
  }
  void ActInClan() {
    constexpr int LeavesOneIn = 6;
    social::Group& groups = Context::Services<social::SocialController>().group;
    const auto clan = social::ClanHandler::GetLocalClan();
    if (!clan) return JoinClan(groups);
    if (random.Range(0, LeavesOneIn) == 0) {
      groups.QuitGroup(clan->GroupID);
      return;
    }
    groups.ProcessGroupAllApplication(clan->GroupID, social::Constant::AcceptApplication);
    Write(clan->GroupID, ChatConst::ClanChatType);
  }
  // Joins the clan that all players share. The first player founds it.
  void JoinClan(social::Group& groups) {
    constexpr const char* Name = "Mud Larks";
    if (random.Range(0, 3) == 0) {
      pb::GroupInfo clan;
      clan.set_groupname(Name);
      clan.set_faceurl(social::ClanManager::GetConfig().ClanAvatar.front().Avatar);
      clan.set_grouptype(static_cast<int>(social::GroupType::Clan));
      clan.set_lang("en");
      groups.CreateGroup(clan);
      return;
    }
    const auto join = engine::Bind<&CrowdedMonkeyTest::OnFound>();
    groups.listener.OnGroupSearchResp -= join;
    groups.listener.OnGroupSearchResp += join;
    groups.SearchGroup(Name, social::GroupType::Clan);
  }
  static void OnFound(social::GroupType, const social::Group::Groups& found) {
    for (const social::LocalGroup& clan : found)
      Context::Services<social::SocialController>().group.JoinGroup(clan.GroupID);
  }
  static void Write(const std::string& to, std::int32_t chat) {
    social::MsgStruct message;
    message.Content = "Race you!";
    Context::Services<social::SocialController>().Integration.SendNormalMessage(message, to, chat);
  }
};

TEST_F(CrowdedMonkeyTest, DISABLED_PlaysOnSharedServer) {
  if (!crowd) GTEST_SKIP() << "only runs as part of the test below";
  while (!crowd->Has(Crowd::GoHomeNow)) Play(20);
  crowd->Signal("home" + place);
  while (!crowd->Has(Crowd::Restarted)) RunFor(1);
  GoHome();
  crowd->Signal("back" + place);
  while (!crowd->Has(Crowd::Compare)) RunFor(1);
  CompareFacts();
}

// Runs a test in another process, which can be killed at any time.
class Process {
 public:
  Process(const char* test, int place) {
    setenv(NumberVariable, std::to_string(place).c_str(), 1);
    id = test::StartOtherTest(test);
  }
  ~Process() {
    if (!id) return;
    kill(id, SIGKILL);
    Await();
  }
  int Await() {
    int status = -1;
    waitpid(std::exchange(id, 0), &status, 0);
    return status;
  }

 private:
  pid_t id = 0;
};

// Several games play on one server. The games and the server are killed again and again. In the
// end, all must agree, even after the server has restarted from its files.
class CrowdTest : public testing::Test {
 protected:
  CrowdTest() {
    crowd.Begin();
    setenv(FolderVariable, crowd.folder.c_str(), 1);
    setenv(TemporaryVariable, crowd.folder.c_str(),
           1);  // killed processes cannot delete their files
    StartServer();
    for (int place = 0; place < ReadSetting("RACER_CROWD", 2); ++place) games.emplace_back();
    for (std::size_t place = 0; place < games.size(); ++place) StartGame(place);
  }
  ~CrowdTest() override {
    games.clear();
    world.reset();
    unsetenv(FolderVariable);
    unsetenv(TemporaryVariable);
    fs::remove_all(crowd.folder);
  }

  void StartServer() {
    world.reset();
    world.emplace("CrowdWorldTest.DISABLED_RunsServer", 0);
  }
  void StartGame(std::size_t place) {
    games[place].reset();
    games[place].emplace("CrowdedMonkeyTest.DISABLED_PlaysOnSharedServer", static_cast<int>(place));
  }
  void AwaitAllGames(const char* sign) const {
    constexpr double Timeout = 300;  // in seconds, for a busy machine
    for (std::size_t place = 0; place < games.size(); ++place) {
      const std::string own = fmt::format("{}{}", sign, place);
      for (double waited = 0; waited < Timeout && !crowd.Has(own); waited += 0.1) Sleep(0.1);
      EXPECT_TRUE(crowd.Has(own)) << own;
    }
  }
  static void Sleep(double seconds) {
    std::this_thread::sleep_for(std::chrono::duration<double>(seconds));
  }

  const Crowd crowd{fs::temp_directory_path() / fmt::format("racer_crowd_{}", getpid())};
  std::optional<Process> world;
  std::vector<std::optional<Process>> games;
};

TEST_F(CrowdTest, GamesMatchServerAfterKillsAndDrops) {
  constexpr double SecondsUntilSaved = 2.5;
  engine::Random random(static_cast<std::uint64_t>(ReadSetting("RACER_MONKEY_SEED", 1)));
  for (double left = ReadSetting("RACER_CROWD_SECONDS", 4); left > 0;) {
    const double pause = random.Range(0.5f, 4.0f);
    Sleep(pause);
    left -= pause;
    const auto killed = static_cast<std::size_t>(random.Range(0, 2 * std::ssize(games)));
    killed < games.size() ? StartGame(killed) : StartServer();
  }
  crowd.Signal(Crowd::GoHomeNow);
  AwaitAllGames("home");
  Sleep(SecondsUntilSaved);
  StartServer();
  crowd.Signal(Crowd::Restarted);
  AwaitAllGames("back");  // from now on, no game changes what others know
  crowd.Signal(Crowd::Compare);
  for (std::optional<Process>& game : games) EXPECT_EQ(game->Await(), 0);
  EXPECT_FALSE(crowd.Has(Crowd::Failed));
}

}  // namespace
}  // namespace racer::app
