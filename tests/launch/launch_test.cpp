/*
 * Runs the game client against a test server and drives it through launches, lost connections,
 * asset updates, pauses and restarts. A typical test loads the scene "First", waits until the game
 * is at home or shows a box, changes what the server does, and then checks how the client gets
 * home again. Time comes from a manual clock, so timeouts are crossed by advancing it, while
 * WaitFor and Run let the game proceed. The server's request log shows which requests the client
 * really sent. A server hook must be set before the connection it is meant for is opened.
 */
#include <fmt/ranges.h>

#include <boost/json.hpp>

#include "core/analytics/firebase_analytics_util.h"
#include "core/dialog/common_msg_dialog.h"
#include "core/dialog/reconnect_dialog.h"
#include "core/services/context.h"
#include "engine/base/log.h"
#include "engine/data/asset_files.h"
#include "engine/data/asset_package.h"
#include "engine/data/assets.h"
#include "engine/data/encoding.h"
#include "engine/data/localisation.h"
#include "engine/model/athlete_species.h"
#include "launch/flow/launcher.h"
#include "net/config/config_type.h"
#include "net/config/configurator.h"
#include "net/ws/ws_client.h"
#include "progression/battle_pass/battle_pass_manager.h"
#include "server/game_session.h"
#include "server/player.h"
#include "server/route.h"
#include "server/world.h"
#include "support/game_test.h"
#include "support/scripted_server.h"
#include "ui/redirect/redirect_manager.h"

namespace racer::launch {
namespace {

// If set, the server calls this for each new connection before it sends anything.
std::atomic<void (*)(server::GameSession&)> greet = nullptr;
// Nothing refers to this object by name; constructing it is what puts the step in place, before
// any test body runs. The unary plus turns the lambda into a plain function pointer.
const server::LoginStep greeting(
    -1'000'000, +[](server::Player& player) {
      // The pointer is loaded once and then used, so a test that clears greet between the check
      // and the call cannot cause a call through null.
      if (const auto act = greet.load()) act(*player.session);
    });

class LaunchTest : public test::GameTest {
 public:
  // greet is global and outlives the fixture. A hook left set would also act on the connections of
  // the next test.
  ~LaunchTest() override { greet = nullptr; }
  // This must be public. Test bodies are members of derived classes, and these may not form
  // &LaunchTest::OnPush if the member is protected.
  void OnPush(const pb::GeneralMsgData& push) { pushes.push_back(push.event()); }

 protected:
  // Both kinds of box that PressButton handles are found under this one name, so a true result
  // does not tell which of them is open.
  static bool IsBoxShown() { return core::Dialog<>::CheckDialogShowing("Dialog"); }
  static void PressRetry() { PressButton(); }
  // Presses the main button of whichever box is open. If there is none, both casts of the null
  // pointer give null and the press does nothing.
  static void PressButton() {
    core::Dialog<>* box = core::Dialog<>::GetShowingDialog("Dialog");
    if (auto* message = dynamic_cast<core::CommonMsgDialog*>(box)) message->OnPositiveBtnClick();
    if (auto* reconnect = dynamic_cast<core::ReconnectDialog*>(box)) reconnect->RefreshClick();
  }
  // Moves the new log entries into journal and counts there, so the result covers the whole test
  // so far and not just the time since the last call. A count that stays at 1 across a relaunch
  // therefore proves that no second request was sent.
  int Count(const std::string& entry) {
    for (std::string& line : server->TakeRequestLog()) journal.push_back(std::move(line));
    return static_cast<int>(std::ranges::count(journal, entry));
  }

  // Describes the screen and the last requests, for failure messages.
  std::string Describe() {
    const core::Dialog<>* const top = core::Dialog<>::GetTop();
    // Called only for its side effect: it moves the latest requests into journal. It must come
    // before the iterator below is taken, because growing the vector would invalidate it.
    Count("");
    // Limits the step back to the journal's size: with 7 entries it starts at the first one, with
    // 50 at the 31st.
    const auto last = journal.end() - std::min<std::ptrdiff_t>(std::ssize(journal), 20);
    return fmt::format(
        "{}, dialog {}, {}connected; last requests: {}",
        IsHome() ? "home" : engine::Scene::Instance().GetName(), top ? top->GetName() : "none",
        net::WsClient::Instance().IsConnected() ? "" : "not ", fmt::join(last, journal.end(), " "));
  }

  std::vector<std::string> journal, pushes;
};

// Counts by walking the folder up to the default-constructed end iterator; a folder that cannot be
// opened throws. For /proc/self/fd the result includes the descriptor of the walk itself, which is
// there on each call and so cancels out in comparisons.
int CountEntries(const char* folder) {
  return static_cast<int>(std::distance(std::filesystem::directory_iterator(folder), {}));
}

TEST_F(LaunchTest, ReachesHomeAndRecoversFromFailures) {
  engine::Scene::Instance().Load("First");
  ASSERT_TRUE(WaitFor(IsHome));
  EXPECT_EQ(Count("/passport/guest/register"), 1);
  EXPECT_GT(Count("launch.event.confirm"), 10);
  const std::string user = net::LoginHelper::GetUserId();
  EXPECT_FALSE(user.empty());
  EXPECT_TRUE(core::Context::GetApplicationCtx()->GetService<ui::RedirectManager>());
  EXPECT_EQ(std::ranges::count(core::FirebaseAnalyticsUtil::GetBasicInfo(), '@'), 4);

  // A lost connection shows one box, whose button leads back into the same game.
  server->Disconnect(0);
  ASSERT_TRUE(WaitFor(IsBoxShown));
  EXPECT_EQ(core::Dialog<>::CheckDialogShowingCount(), 1);
  PressRetry();
  EXPECT_TRUE(WaitFor([] { return net::WsClient::Instance().IsConnected(); }));
  EXPECT_TRUE(IsHome());

  // After a long absence, the game launches again, for the same user. It receives no push twice.
  auto& received = net::WsClient::Instance().EventReceiveBytesMsg;
  // The handler points to this fixture while the client is reached through a global instance, so
  // it is removed again before the test ends.
  received += engine::Bind<&LaunchTest::OnPush>(this);
  server->PushNumbered(pb::Topic_User, SocketEvent<No, Empty>{"test.once"});
  const auto countOnce = [&] { return std::ranges::count(pushes, "test.once"); };
  ASSERT_TRUE(WaitFor([&] { return countOnce() == 1; }));
  // The clock moves between Pause and Resume, so the game sees an absence of 121 seconds. Resume
  // must act on it at once: the next check runs before any further frame.
  running->Pause();
  engine::Time::AdvanceManualClock(121);
  running->Resume();
  EXPECT_FALSE(AppFlowManager::Instance().IsEnterGame());
  ASSERT_TRUE(WaitFor(IsHome));
  // The same user with still only one registration shows that the relaunch used the login it
  // already had.
  EXPECT_EQ(net::LoginHelper::GetUserId(), user);
  EXPECT_EQ(Count("/passport/guest/register"), 1);
  EXPECT_EQ(countOnce(), 1);
  received -= engine::Bind<&LaunchTest::OnPush>(this);

  // When a machine sleeps, the game is notified only after it has woken up.
  engine::Time::AdvanceManualClock(3600);
  running->Pause();
  running->Resume();
  EXPECT_FALSE(AppFlowManager::Instance().IsEnterGame());
  ASSERT_TRUE(WaitFor(IsHome));

  // An expired login is renewed for the same account.
  server->Refuse(401);
  server->Disconnect(0);
  ASSERT_TRUE(WaitFor(IsBoxShown));
  PressRetry();
  // The first press makes the client drop its login and show a box again. Waiting for both
  // conditions keeps the test from mistaking the old box for the new one.
  ASSERT_TRUE(WaitFor([] { return net::LoginHelper::GetUserId().empty() && IsBoxShown(); }));
  server->Refuse(0);
  PressRetry();
  // The game has to be seen leaving home first. Otherwise the next wait could succeed at once on
  // the old screen.
  EXPECT_TRUE(WaitFor([] { return !IsHome(); }));
  EXPECT_TRUE(WaitFor(IsHome));
  EXPECT_EQ(net::LoginHelper::GetUserId(), user);
  // The count has gone from 1 to 2 while the user id is unchanged: registering again returned the
  // existing account.
  EXPECT_EQ(Count("/passport/guest/register"), 2);
}

// The table on the device has only the previous season. The new one is still being downloaded when
// the server's first pushes need it.
TEST_F(LaunchTest, NewSeasonPassIsAvailableAtFirstLogin) {
  const std::string name(net::ConfigType::BattlePassCfg);
  boost::json::value table = boost::json::parse(*engine::ReadAssetFile("tables/" + name + ".json"));
  boost::json::array& seasons = table.at("BattlePassCfg").as_array();
  // Cuts the table to a single season and gives it sid 0, so that the new season is missing from
  // the local copy.
  seasons.resize(1);
  seasons[0].as_object()["sid"] = 0;
  net::LocalConfigMeta old;
  old.ModelName = name;
  old.Content = engine::EncodeBase64(boost::json::serialize(table));
  // The old table must be stored before the scene is loaded, or the launch would not find it.
  net::Configurator::WriteNewestConfig(old);
  engine::Scene::Instance().Load("First");
  ASSERT_TRUE(WaitFor(IsHome));
  // Checked as soon as the game is home, without a further wait, so a table that arrives later
  // would fail the test.
  EXPECT_TRUE(core::Context::Services<progression::BattlePassManager>().GetConfig());
}

TEST_F(LaunchTest, UpdatesRequiredAssetsBeforePlayerEnters) {
  server->AnnounceAsset("test/notes.txt", "new notes");
  // Without an argument, downloads keep failing until FailDownloads(0) is called.
  server->FailDownloads();
  engine::Scene::Instance().Load("First");
  // Until the files are there, the player can only retry.
  ASSERT_TRUE(WaitFor(IsBoxShown));
  EXPECT_EQ(engine::FindAsset<engine::TextAsset>("test/notes.txt"), nullptr);
  server->FailDownloads(0);
  PressButton();
  ASSERT_TRUE(WaitFor(IsHome));
  EXPECT_EQ(engine::FindAsset<engine::TextAsset>("test/notes.txt")->GetText(), "new notes");
  // The socket closes right after this request, so a busy server may miss it.
  EXPECT_LE(Count("report.download.asset"), 1);
  engine::SetAssetFile("test/notes.txt", {});
}

TEST_F(LaunchTest, DownloadsOptionalAssetsInBackground) {
  // Compares an optional with a string. A file that does not exist gives no value, which equals no
  // string, so the wait simply goes on.
  const auto isThere = [this](const std::string& notes) {
    return WaitFor([&] { return engine::ReadAssetFile("test/notes.txt") == notes; });
  };
  engine::Scene::Instance().Load("First");
  ASSERT_TRUE(WaitFor(IsHome));
  server->FailDownloads();
  server->AnnounceAsset("test/notes.txt", "first", false);
  // Gives the client time to try the download and fail while it is at home.
  Run(5);
  server->FailDownloads(0);
  core::Bus().Publish(EventLogout{});
  // The old engine is destroyed before the new one is built. A plain assignment would construct
  // the second while the first still exists.
  running.reset();
  running = std::make_unique<engine::Engine>(engine::MakeNullHost());
  engine::Scene::Instance().Load("First");
  EXPECT_TRUE(isThere("first")) << "must be downloaded after the next start";
  // Ends with "first" again, so going back to content that the device had before must work like
  // any other update.
  for (const char* notes : {"second", "first"}) {
    server->AnnounceAsset("test/notes.txt", notes, false);
    EXPECT_TRUE(isThere(notes));
  }
  engine::ResetAssetFiles();
}

// The asset must not be downloaded again, although the server announces all its assets on each new
// connection.
TEST_F(LaunchTest, MismatchedOptionalAssetIsDownloadedOnce) {
  engine::Scene::Instance().Load("First");
  ASSERT_TRUE(WaitFor(IsHome));
  const std::string file = "asset." + engine::GetMd5("notes");
  server->Do([file](server::World& world) {
    world.refusedDownloads = 1;  // the asset list, which is downloaded after the next reconnect
  });
  server->AnnounceAsset("test/notes.txt", "notes", false);
  // Replaces the content stored under the MD5 of "notes", so the download succeeds but does not
  // match its name. This must follow AnnounceAsset, which names the file.
  server->Do([file](server::World& world) {
    world.assetFiles[file] = std::make_shared<std::string>("other");
  });
  for (int connections = 0; connections < 5; ++connections) {
    server->Disconnect(0);
    ASSERT_TRUE(WaitFor(IsBoxShown));
    PressRetry();
    ASSERT_TRUE(WaitFor([] { return net::WsClient::Instance().IsConnected(); }));
    // On the first reconnect the asset list is refused, so no download can be expected yet. From
    // the second one on, the file must have been requested.
    const bool hasList = connections > 0;
    EXPECT_TRUE(!hasList || WaitFor([&] { return Count("/assets/" + file) > 0; }));
    // Frames, a wait for other threads, and frames again: a repeated download would have time to
    // start, finish and be handled before the requests are counted.
    Run(2);
    test::WaitForOtherThreads(std::chrono::milliseconds(50));
    Run(1);
  }
  EXPECT_EQ(Count("/assets/" + file), 1);
}

// Whatever the player does after an update has failed, the game starts with the update in the end.
TEST_F(LaunchTest, FailedUpdateNeverBlocksGame) {
  const auto lookAway = [&](double seconds) {
    running->Pause();
    engine::Time::AdvanceManualClock(seconds);
    running->Resume();
  };
  // Runs on for a moment after the disconnect so that the client can notice the loss before the
  // case goes on.
  const auto loseConnection = [&] {
    server->Disconnect(0);
    Run(1);
  };
  // What the player does while the box of the failed update is open. Each action is tried once
  // during a launch and once at home.
  const struct {
    const char* what;
    std::function<void()> act;
  } cases[] = {
      {"retries", [&] { PressButton(); }},
      {"pauses", [&] { lookAway(5); }},
      {"pauses for long", [&] { lookAway(300); }},
      {"loses the connection", [&] { loseConnection(), PressButton(); }},
      {"loses the connection and pauses", [&] { loseConnection(), lookAway(5); }},
      {"restarts the game", [&] { Restart(5); }},
  };
  engine::Scene::Instance().Load("First");
  ASSERT_TRUE(WaitFor(IsHome));
  for (const bool isLaunching : {true, false}) {
    for (const auto& [what, act] : cases) {
      SCOPED_TRACE(fmt::format("{} {}", what, isLaunching ? "during the launch" : "at home"));
      // Each round gets a file of its own, such as "test/retriestrue.txt", so an update left over
      // from an earlier round cannot satisfy the final check.
      const std::string notes = fmt::format("test/{}{}.txt", what, isLaunching);
      server->FailDownloads();
      server->AnnounceAsset(notes, "new notes");
      // Restarting makes the pending update part of a launch. Without it, the announcement reaches
      // a game that is already at home.
      if (isLaunching) Restart(0);
      ASSERT_TRUE(WaitFor(IsBoxShown)) << Describe();
      server->FailDownloads(0);
      act();
      EXPECT_TRUE(WaitFor([&, frame = 0]() mutable {
        // An action may lead to further boxes, so the wait presses the button on every hundredth
        // poll that finds a box open. The pauses leave time for an attempt to finish before the
        // next press.
        if (IsBoxShown() && ++frame % 100 == 0) PressButton();
        return !IsBoxShown() && IsHome() && engine::FindAsset<engine::TextAsset>(notes) &&
               net::WsClient::Instance().IsConnected();
      })) << Describe();
      // Nothing interrupts the game afterwards, except a connection that drops on a busy machine.
      Run(1);
      EXPECT_TRUE(IsHome()) << Describe();
      EXPECT_TRUE(!IsBoxShown() || !net::WsClient::Instance().IsConnected()) << Describe();
    }
  }
}

// The server restarts, and no longer announces the update that has failed.
TEST_F(LaunchTest, WithdrawnUpdateDoesNotBlockGame) {
  engine::Scene::Instance().Load("First");
  ASSERT_TRUE(WaitFor(IsHome));
  for (const bool isLaunching : {true, false}) {
    SCOPED_TRACE(isLaunching);
    server->FailDownloads();
    server->AnnounceAsset("test/notes.txt", "new notes");
    if (isLaunching) Restart(0);
    ASSERT_TRUE(WaitFor(IsBoxShown));
    // The new server knows neither the announcement nor the failing downloads, so the client is
    // left waiting for an update that nobody offers any more.
    StartServer();
    // One press for the connection, and one for the update.
    for (int presses = 0; presses < 2 && IsBoxShown(); ++presses) {
      // The run before the press lets the client react to the lost connection, and the run after
      // it lets the box close or the next one open before the loop looks again.
      Run(1);
      PressButton();
      Run(1);
    }
    EXPECT_TRUE(WaitFor(IsHome));
    EXPECT_FALSE(IsBoxShown());
    EXPECT_FALSE(engine::FindAsset<engine::TextAsset>("test/notes.txt"));
  }
}

TEST_F(LaunchTest, NewTextsAndSkinsApplyImmediately) {
  std::string skins = engine::ReadAssetFile("skins.json").value();
  // Inserts the entry right after the first brace. Its trailing comma separates it from the entry
  // that follows, so the text stays valid JSON.
  skins.insert(skins.find('{') + 1, R"("Test": {"Class": "Lando", "palette": {}},)");
  const std::string texts =
      engine::ReadAssetFile("lang/en.csv").value() + "\ntest_term,New words\n";
  engine::Scene::Instance().Load("First");
  ASSERT_TRUE(WaitFor(IsHome));
  EXPECT_FALSE(engine::FindAsset<engine::AthleteSkin>("Test"));
  for (const auto& [name, content] : {std::pair("skins.json", skins), {"lang/en.csv", texts}}) {
    server->AnnounceAsset(name, content);
    EXPECT_TRUE(WaitFor([&] { return engine::ReadAssetFile(name) == content; }));
    EXPECT_TRUE(WaitFor([] { return !IsHome(); })) << "the update must relaunch the game";
    EXPECT_TRUE(WaitFor(IsHome));
  }
  const auto expectNewTexts = [] {
    EXPECT_TRUE(engine::FindAsset<engine::AthleteSkin>("Test"));
    EXPECT_EQ(engine::Localise("test_term"), "New words");
  };
  expectNewTexts();
  core::Bus().Publish(EventLogout{});
  running.reset();
  engine::ResetAssetFiles();  // as another run of the program finds them
  running = std::make_unique<engine::Engine>(engine::MakeNullHost());
  // Checked before a scene is loaded, so the new texts and the skin must come from files kept on
  // the device and not from another download.
  expectNewTexts();
  engine::Scene::Instance().Load("First");
  EXPECT_TRUE(WaitFor(IsHome));
}

TEST_F(LaunchTest, BrokenUpdateDoesNotBlockNextOne) {
  engine::Scene::Instance().Load("First");
  ASSERT_TRUE(WaitFor(IsHome));
  for (const char* broken :
       {"templates/First.xml", "templates/Loading/PlatformSplash.xml", "templates/Main.xml"}) {
    SCOPED_TRACE(broken);
    // Keeps the working content, which is announced later as the repair. It has to be read before
    // the broken version replaces it.
    const std::string asset = engine::ReadAssetFile(broken).value();
    server->AnnounceAsset(broken, "<Object/>");
    Run(1);
    ASSERT_TRUE(WaitFor([] { return IsHome() && net::WsClient::Instance().IsConnected(); }));
    Restart(0);
    server->AnnounceAsset(broken, asset);
    EXPECT_TRUE(WaitFor(IsHome));
  }
}

// The files match the server's announcement, but their content is unusable.
TEST_F(LaunchTest, UnusableUpdatesAreIgnored) {
  const std::string tokens = engine::ReadAssetFile("look/tokens.json").value();
  const std::pair<const char*, std::string> cases[] = {
      {"look/tokens.json", "{}"},
      {"look/tokens.json", tokens.substr(0, tokens.size() / 2)},
      {"look/tokens.json", R"({"face": {}, "icon": {}, "species": {}})"},
      {"icons.json", R"({"error": "not found"})"},
      {"templates/Scenes/Camp.xml", "<html>Not found</html>"},
      {"templates/Scenes/Camp.xml", "<Object/>"},
      {"art/athletes/species/Vivi.json", "{}"},
      {"art/props/home/Room.json", "{}"},
      {"lang/en.csv", "<html>Not found</html>"},
      {"fonts/Quicksand-Bold.ttf", "no font"},
  };
  engine::Scene::Instance().Load("First");
  ASSERT_TRUE(WaitFor(IsHome));
  std::string line;
  int reported = 0;
  // The listener refers to local variables, so the earlier one must be put back before the test
  // returns. While line is empty every message matches, which is why reported is set to 0 again
  // once line is known.
  const auto earlier = engine::SetLogListener(
      [&](engine::LogLevel, std::string_view text) { reported += text.starts_with(line); });
  for (const auto& [name, content] : cases) {
    SCOPED_TRACE(fmt::format("{}: {:.30}", name, content));
    const auto own = engine::FindAssetFile(name);
    line = fmt::format("Cannot use the update of {}", name);
    reported = 0;
    server->AnnounceAsset(name, content);
    EXPECT_TRUE(WaitFor([&] { return reported > 0; }));
    EXPECT_TRUE(WaitFor(IsHome));
    Run(1);
    // Counted after the game is home again, so using the rejected file a second time would show up
    // here as 2.
    EXPECT_EQ(reported, 1);
    core::Bus().Publish(EventLogout{});
    running.reset();
    engine::ResetAssetFiles();  // as another run of the program finds them
    running = std::make_unique<engine::Engine>(engine::MakeNullHost());
    engine::Scene::Instance().Load("First");
    EXPECT_TRUE(WaitFor(IsHome));
    // After a restart the lookup must give the same result as before the announcement, so the
    // rejected update is not picked up again.
    EXPECT_EQ(engine::FindAssetFile(name), own);
  }
  engine::SetLogListener(earlier);
}

TEST_F(LaunchTest, AcceptsUpdateAfterFutureTimestamp) {
  server->AnnounceAsset("test/notes.txt", "notes");
  engine::Scene::Instance().Load("First");
  ASSERT_TRUE(WaitFor(IsHome));
  const auto kept = *engine::AssetPackage::GetPath("versions.json");
  engine::AssetVersions versions = engine::ReadVersions(kept).value();
  // No later announcement can have a greater timestamp than this. A client that accepted only
  // newer ones would refuse updates forever.
  versions.timestamp = std::numeric_limits<std::int64_t>::max();
  ASSERT_TRUE(engine::WriteVersions(kept, versions));
  Restart(5);
  ASSERT_TRUE(WaitFor(IsHome));
  server->AnnounceAsset("test/notes.txt", "new notes");
  EXPECT_TRUE(WaitFor([] { return engine::ReadAssetFile("test/notes.txt") == "new notes"; }));
  EXPECT_TRUE(WaitFor(IsHome));
}

// Neither the game's connection nor its login is valid any longer.
TEST_F(LaunchTest, RegistersAgainIfServerLostThePlayer) {
  engine::Scene::Instance().Load("First");
  ASSERT_TRUE(WaitFor(IsHome));
  const std::string user = net::LoginHelper::GetUserId();
  // Set before the disconnect, so the next connection is the first to be kicked out.
  greet = +[](server::GameSession& session) { session.KickOut(); };
  server->Disconnect(0);
  EXPECT_TRUE(WaitFor([&, frame = 0]() mutable {
    if (IsBoxShown() && ++frame % 100 == 0) PressRetry();
    return Count("/passport/guest/register") == 2;
  }));
  // Cleared once the second registration is seen; otherwise the new connection would be kicked out
  // too and the game could not get home.
  greet = nullptr;
  EXPECT_TRUE(WaitFor([&, frame = 0]() mutable {
    if (IsBoxShown() && ++frame % 100 == 0) PressRetry();
    return IsHome() && net::WsClient::Instance().IsConnected();
  }));
  EXPECT_EQ(net::LoginHelper::GetUserId(), user);
}

TEST_F(LaunchTest, UnreachableServerShowsRetryButton) {
  server.reset();
  engine::Scene::Instance().Load("First");
  ASSERT_TRUE(WaitFor(IsBoxShown));
  StartServer();
  PressButton();
  EXPECT_TRUE(WaitFor(IsHome));
}

TEST_F(LaunchTest, SilentServerShowsRetryButton) {
  // Accepts the connection and sends nothing. Read has to end because the client leaves, so the
  // step also fails if a message arrives first.
  test::ScriptedServer silent({[](test::ServerSession& session) {
    EXPECT_THROW(session.Read(), test::ClientDisconnected);
  }});
  DomainData domain = DomainData::Of(server->GetHttpUrl());
  // Only the socket address changes. HTTP requests still reach the normal server, so the launch
  // gets as far as the connection and stalls there.
  domain.UrlWs = silent.url;
  NetworkSettings::SetDomain(domain);
  engine::Scene::Instance().Load("First");
  ASSERT_TRUE(WaitFor([] { return net::WsClient::Instance().IsConnected(); }));
  EXPECT_FALSE(IsBoxShown());
  engine::Time::AdvanceManualClock(AppPipelineDataSync::StallTimeout + 1);
  ASSERT_TRUE(WaitFor(IsBoxShown));
  // The normal address must be back before the press, since the retry connects again.
  NetworkSettings::SetDomain(DomainData::Of(server->GetHttpUrl()));
  PressButton();
  EXPECT_TRUE(WaitFor(IsHome));
}

// The server answers late. The box with the retry button then closes by itself.
TEST_F(LaunchTest, SlowServerNeedsNoRetry) {
  engine::Scene::Instance().Load("First");
  ASSERT_TRUE(WaitFor(IsHome));
  greet = +[](server::GameSession& session) { session.Hold(true); };
  Restart(0);
  ASSERT_TRUE(WaitFor([] { return net::WsClient::Instance().IsConnected(); }));
  engine::Time::AdvanceManualClock(AppPipelineDataSync::StallTimeout + 1);
  ASSERT_TRUE(WaitFor(IsBoxShown));
  // No button is pressed here: the end of the delay alone must bring the game home and close the
  // box.
  server->DelayPushes(false);
  EXPECT_TRUE(WaitFor(IsHome));
  EXPECT_FALSE(IsBoxShown());
}

// Messages from other players keep arriving. They must not extend the wait.
TEST_F(LaunchTest, RetryButtonAppearsWithinAboutAMinute) {
  greet = +[](server::GameSession& session) { session.Hold(true); };
  engine::Scene::Instance().Load("First");
  pb::GeneralMsgData chat;
  chat.set_event("test.chat");
  // The most seconds each round may take until the box appears: 35 for the first wait and 65 for
  // each one after a retry.
  for (const int longest : {35, 65, 65, 65}) {
    ASSERT_TRUE(WaitFor([] { return net::WsClient::Instance().IsConnected(); }));
    int seconds = 0;
    // Each pass is one second on the clock. If no box ever appears, the loop ends at 500, which is
    // over the limit and fails the check.
    for (; seconds < 500 && !IsBoxShown(); ++seconds) {
      engine::Time::AdvanceManualClock(1);
      RunFrames(1);
      net::WsClient::Instance().EventReceiveBytesMsg.Raise(chat);
    }
    EXPECT_LE(seconds, longest);
    PressRetry();
    // Lets the box close. If it were still open, the next round would end at 0 seconds and prove
    // nothing.
    Run(0.5);
  }
}

TEST_F(LaunchTest, RelaunchesLeakNothing) {
  engine::Scene::Instance().Load("First");
  ASSERT_TRUE(WaitFor(IsHome));
  const auto launch = [&](int frames) {
    core::Bus().Publish(core::EventReLaunch{});
    for (int i = 0; i < frames; ++i) {
      RunFrames(1);
      test::WaitForOtherThreads(std::chrono::microseconds(300));
    }
  };
  // One full relaunch comes before the baseline, so that whatever a relaunch creates once and
  // keeps is not taken for a leak.
  launch(1);
  ASSERT_TRUE(WaitFor(IsHome));
  const int files = CountEntries("/proc/self/fd"), threads = CountEntries("/proc/self/task");
  // The relaunches are 0 to 9 frames apart, so each one interrupts the one before at a different
  // stage, or before its first frame.
  for (int i = 0; i < 30; ++i) launch(i % 10);
  ASSERT_TRUE(WaitFor(IsHome));
  // Descriptors may be closed a little later, so the count is awaited and not checked just once.
  EXPECT_TRUE(WaitFor([&] { return CountEntries("/proc/self/fd") <= files; }))
      << CountEntries("/proc/self/fd") - files << " files are still open";
  EXPECT_LE(CountEntries("/proc/self/task"), threads);
}

}  // namespace
}  // namespace racer::launch
