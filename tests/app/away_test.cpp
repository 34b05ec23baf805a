/*
 * Tests what happens when the app is paused, in the lobby, a dialog or a race, and comes back
 * after seconds or minutes. The pause is simulated: the game is paused, the manual clock jumps
 * ahead, and the game resumes. Meanwhile a test may drop the connection, let the server step its
 * races, or enter the account from a raw client. Afterwards the tests check that the player gets
 * home, stays connected or sees the right dialog.
 */
#include "app/played_game.h"
#include "athletes/capture/capture_screens.h"
#include "core/dialog/common_msg_dialog.h"
#include "core/dialog/tips_dialog.h"
#include "core/services/context.h"
#include "economy/shop/goods_manager.h"
#include "economy/shop/shop_handler.h"
#include "engine/data/assets.h"
#include "engine/data/localisation.h"
#include "engine/text/text.h"
#include "engine/ui/pointer_events.h"
#include "home/games/relaunch_delay.h"
#include "home/hub/hub_manager.h"
#include "modes/pvp/pvp_manager.h"
#include "net/account/login_helper.h"
#include "proto/match.pb.h"
#include "race/flow/game_flow_manager.h"
#include "race/units/animals_run_manager.h"
#include "roster/athletes/athlete.h"
#include "support/raw_client.h"

namespace racer::app {
namespace {

using core::Context;

constexpr const char* TryAgain = "CommonMsgDialog/positiveBtn";

// The player leaves the app while the game is doing something. The game must continue when they
// return.
class AwayTest : public PlayedGameTest {
 protected:
  // Pauses the app for `seconds`. If `losesConnection`, the connection drops during the pause.
  void PauseApp(double seconds, bool losesConnection) {
    running->Pause();
    if (losesConnection) server->Disconnect(0);
    // This waits in real time, while the next line moves the game's manual clock. Other threads
    // get a chance to handle the disconnect before the game resumes.
    test::WaitForOtherThreads(std::chrono::milliseconds(20));
    engine::Time::AdvanceManualClock(seconds);
    running->Resume();
  }
  static std::string DescribeScreen() {
    const auto& flow = race::GameFlowManager::Instance();
    std::string text = fmt::format("{}, {}connected, {} race;", engine::Scene::Instance().GetName(),
                                   IsConnected() ? "" : "not ", flow.GamePipeline ? "a" : "no");
    for (const Button& button : FindButtons()) text += " " + button.name;
    return text;
  }
  void AnnounceUpdate() {
    // Each update gets a new name, test/1.txt, then test/2.txt, so HasUpdate cannot be satisfied
    // by an earlier one.
    notes = fmt::format("test/{}.txt", ++updates);
    server->AnnounceAsset(notes, "new notes");
  }
  bool HasUpdate() const { return engine::FindAsset<engine::TextAsset>(notes) != nullptr; }

  std::string notes;
  int updates = 0;
};

// Runs every action with five delays. ComesHome has to succeed after each pause, and the next turn
// starts from the state it leaves.
TEST_F(AwayTest, GameContinuesAfterPauseDuringAnyAction) {
  const struct {
    const char* what;
    std::function<void()> begin;
  } actions[] = {
      {"a launch", [&] { Restart(0); }},
      {"an update", [&] { AnnounceUpdate(); }},
      {"a purchase",
       [] {
         economy::ShopHandler::OnPurchaseClick(
             Context::Services<economy::GoodsManager>().GetGoodsViewModel(2101));
       }},
      {"a gacha draw",
       [&] {
         core::Open<athletes::CaptureGachaDialog>(athletes::CaptureGachaCtx{});
         RunFor(2);
         Tap("CaptureGachaDialog/many");
       }},
      {"a visit",
       [&] {
         server->StopResponding(true);
         Context::Services<home::HubManager>().LoadOtherLayout("200007");
       }},
  };
  for (const auto& [what, begin] : actions) {
    int turn = 0;
    for (const double before : {0.0, 0.05, 0.3, 1.0, 3.0}) {
      // Cycles with the turn: pauses of 5, 50, 119, 130 and again 5 s. The next line increments
      // turn first, so the connection drops in the second and fourth turn, with 50 and 130 s.
      const double away = std::array{5, 50, 119, 130}[turn % 4];
      const bool losesConnection = ++turn % 2 == 0;
      SCOPED_TRACE(fmt::format("{} s after the start of {}, away for {} s{}", before, what, away,
                               losesConnection ? ", connection dropped" : ""));
      begin();
      RunFor(before);
      PauseApp(away, losesConnection);
      ASSERT_TRUE(ComesHome()) << DescribeScreen();
    }
  }
  // Checks the last announced file, since each AnnounceUpdate overwrites notes.
  EXPECT_TRUE(notes.empty() || HasUpdate());
}

TEST_F(AwayTest, ReportsPurchaseLostWithConnection) {
  // Without an answer the purchase is still pending after 0.1 s, with the interface input off. The
  // lost connection must end it, with a tip and with the input on again.
  server->StopResponding(false);
  economy::ShopHandler::OnPurchaseClick(
      Context::Services<economy::GoodsManager>().GetGoodsViewModel(2101));
  RunFor(0.1);
  EXPECT_FALSE(engine::IsInterfaceInputOn());
  PauseApp(100, true);
  RunFor(0.3);
  EXPECT_TRUE(core::IsOpen<core::TipsDialog>());
  EXPECT_TRUE(engine::IsInterfaceInputOn());
}

// During the pause, the player starts to play on another device.
TEST_F(AwayTest, StaysDisconnectedWhileOtherDeviceIsInUse) {
  for (const double away : {20, 130}) {
    SCOPED_TRACE(away);
    running->Pause();
    // Enters with the player's own token while the app is paused, so the account is in use
    // elsewhere when the app resumes.
    test::RawClient device(server->GetHttpUrl(), net::LoginHelper::GetUserToken());
    device.Enter();
    engine::Time::AdvanceManualClock(away);
    running->Resume();
    RunFor(3);
    EXPECT_FALSE(IsConnected());
    Tap(TryAgain);
    ASSERT_TRUE(ComesHome()) << DescribeScreen();
  }
}

// Starts its tests in a running race, past frame 200. The constructor uses EXPECT_TRUE because the
// ASSERT macros return from the function, which a constructor does not allow.
class AwayFromRaceTest : public AwayTest {
 protected:
  AwayFromRaceTest() {
    auto& races = Context::Services<modes::PvPManager>();
    roster::AthleteSelected::MainSelectAthletes = {
        Context::Services<roster::Athlete>().MainAthleteId};
    races.StartGameReq(*races.GetTicket(), {});
    EXPECT_TRUE(AwaitRace([] {
      const auto race = race::AnimalsRunManager::Instance();
      return race && race->GetFrameId() > 200;
    }));
  }
  // Taps the buttons of message boxes until the player is home. Returns the text of the last box.
  std::string ConfirmUntilHome() {
    std::string message;
    EXPECT_TRUE(AwaitRace([&] {
      // The condition itself does the tapping. The text is read before the tap that may close the
      // box, and is overwritten by later boxes.
      if (FindTouchPoint(TryAgain)) {
        const auto* const box = core::FindOpenNamed("CommonMsgDialog");
        message = box->GetObject().Find("message")->GetComponent<engine::Text>()->GetText();
        Tap(TryAgain);
      }
      // Home counts only with a connection, without a message box and without a race pipeline.
      return IsHome() && ui::HomeUI::InsHome() && IsConnected() &&
             !core::IsOpen<core::CommonMsgDialog>() &&
             !race::GameFlowManager::Instance().GamePipeline;
    })) << DescribeScreen();
    return message;
  }
};

TEST_F(AwayFromRaceTest, RaceEndsIfOtherDeviceStartsAnother) {
  running->Pause();
  test::RawClient device(server->GetHttpUrl(), net::LoginHelper::GetUserToken());
  device.Enter();
  pb::PvpSingleMatchReq search;
  search.add_athleteids(Context::Services<roster::Athlete>().MainAthleteId);
  // The search uses the main athlete and the game's own ticket, but is sent by the other device.
  search.set_matchtoken(Context::Services<modes::PvPManager>().GetTicket()->MatchToken);
  device.Send("pvp.match", search);
  AwaitRequest("pvp.match");
  running->Resume();
  const std::string message = ConfirmUntilHome();
  EXPECT_TRUE(message.starts_with(engine::Localise("label_game_ended"))) << message;
}

TEST_F(AwayFromRaceTest, ShowsResultOnceAfterLongPause) {
  running->Pause();
  // The server's race goes on for 1500 steps while the game stands still, so the result has to
  // come from what the game learns after it resumes.
  for (int frame = 0; frame < 1500; ++frame) server->StepRaces();
  test::WaitForOtherThreads(std::chrono::milliseconds(50));
  engine::Time::AdvanceManualClock(300);
  running->Resume();
  constexpr const char* Next = "completePanel/next";
  const auto isResultShown = [&] {
    return Await([] { return FindTouchPoint(Next).has_value(); }, 10);
  };
  EXPECT_TRUE(isResultShown());
  Tap(Next);
  RunFor(1);
  // Once the result has been left with a tap, it must not return after Kill. The whole limit of 10
  // has to pass to show this.
  Kill(0);
  EXPECT_FALSE(isResultShown());
}

TEST_F(AwayTest, MiniGamesAndGachaSurviveLongPause) {
  for (const char* game : {"GameBoxingDialog", "CaptureGachaDialog"}) {
    OpenSample(game);
    RunFor(2);
    if (FindTouchPoint("CaptureGachaDialog/many")) Tap("CaptureGachaDialog/many");
    running->Pause();
    engine::Time::AdvanceManualClock(300);
    running->Resume();
    RunFor(3);
    EXPECT_TRUE(core::FindOpenNamed(game)) << game;
    EXPECT_TRUE(IsConnected());
    core::Dialog<>::CloseAllDialogs();
  }
}

TEST_F(AwayTest, UpdateWaitsForEndOfMiniGame) {
  for (const char* game : {"GameBoxingDialog", "BeatRunDialog"}) {
    OpenSample(game);
    RunFor(2);
    // Without a delay to begin with, the checks below would prove nothing.
    ASSERT_TRUE(home::MustDelayRelaunch());
    AnnounceUpdate();
    RunFor(2);
    EXPECT_TRUE(home::MustDelayRelaunch()) << game;
    EXPECT_FALSE(HasUpdate());
    // Closing the dialogs ends the delay, and the file has to arrive without another announcement.
    core::Dialog<>::CloseAllDialogs();
    EXPECT_TRUE(Await([&] { return HasUpdate() && IsHome(); }));
    ASSERT_TRUE(ComesHome());
  }
}

// An update does not wait for these pages to close, because the player may leave them open for
// hours.
TEST_F(AwayTest, IdlePagesDoNotDelayUpdate) {
  for (const char* page : {"CaptureGachaDialog", "BoutiqueDialog", "AthleteUpgradeDialog"}) {
    SCOPED_TRACE(page);
    OpenSample(page);
    RunFor(7);
    ASSERT_TRUE(core::FindOpenNamed(page));
    AnnounceUpdate();
    EXPECT_TRUE(Await([&] { return HasUpdate() && IsHome(); }, 60));
    ASSERT_TRUE(ComesHome());
  }
}

}  // namespace
}  // namespace racer::app
