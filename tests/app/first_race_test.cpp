#include "app/monkey.h"
#include "app/played_game.h"
#include "app/running_race.h"
#include "core/services/context.h"
#include "progression/guide/common_guide_dialog.h"
#include "progression/guide/guide_manager.h"
#include "race/room/battle_room_manager.h"
#include "race/units/animals_run_manager.h"
#include "race/units/game_core_manager.h"
#include "server/battle/race_rules.h"
#include "server/entries.h"
#include "server/player_data.h"
#include "server/world.h"

namespace racer::app {
namespace {

constexpr const char *Next = "completePanel/next", *TryAgain = "CommonMsgDialog/positiveBtn",
                     *Leave = "CommonMsgDialog/negativeBtn";
constexpr int RaceFrames = 1500;  // enough for any race to end
constexpr double Day = 86'400;

std::optional<engine::Vector2> FindGuideTarget() {
  const auto* const guide = core::FindOpen<progression::CommonGuideDialog>();
  return guide && GetRace() ? guide->GetPlace() : std::nullopt;
}

// A stage of a new player's first session.
struct Stage {
  const char* name;
  bool (*isReached)();
};
constexpr Stage stages[] = {
    {"launch", [] { return !net::LoginHelper::GetUserId().empty(); }},
    {"matchmaking", [] { return GetRace() != nullptr; }},
    {"loading", [] { return GetRace() && GetRace()->RoomInitialized; }},
    {"presentation", [] { return GetFrame() > 20; }},
    {"first lesson", [] { return FindGuideTarget().has_value(); }},
    {"running", [] { return GetFrame() > 300; }},
    {"player finished", &HasArrived},
    {"result received", [] { return race::GameFlowManager::Instance().ReceivedFinishResult(); }},
    {"rewards shown", [] { return FindTouchPoint(Next).has_value(); }},
};
constexpr int Launching = 0, Matchmaking = 1, Running = 5, PlayerFinished = 6, RewardsShown = 8;

// The game is killed during the first race of a new player. RACER_MONKEY_SEED=7 varies the server
// (see TestedServer::VaryProtocol).
class FirstRaceTest : public PlayedGameTest {
 protected:
  FirstRaceTest()
      : PlayedGameTest([isKnown = true](server::Player& player) mutable {
          if (std::exchange(isKnown, false)) server::FinishGuides(player);
        }) {
    server->VaryProtocol(static_cast<std::uint64_t>(ReadSetting("RACER_MONKEY_SEED", 0)));
  }

  // Plays until the condition holds. Follows the race's lessons, and taps the buttons that close
  // boards or retry after a failure.
  template <class Condition>
  bool Play(Condition&& condition) {
    constexpr int Pause = 10;  // frames
    return AwaitRace([&, frame = 0]() mutable {
      hasRaced |= GetFrame() > 0;
      if (condition() || ++frame % Pause != 0) return condition();
      results += FindTouchPoint(Next).has_value();
      for (const char* next : {TryAgain, "finish_view", Next}) {
        if (FindTouchPoint(next)) Tap(next);
      }
      if (const auto lesson = FindGuideTarget()) {
        ++lessons;
        TapAt(*lesson);
      }
      return false;
    });
  }
  // Plays until the player is home, long enough for the lobby to show missed results.
  bool ComesHome() {
    constexpr int FramesForMissedResults = 50;
    return Play([frames = 0]() mutable {
      const bool isThere = IsHome() && ui::HomeUI::InsHome() && !GetRace() && !FindTouchPoint(Next);
      frames = isThere ? frames + 1 : 0;
      return frames > FramesForMissedResults;
    });
  }
  void Relaunch() {
    SignUp();
    ResetCounts();
  }
  void ResetCounts() {
    hasRaced = false;
    lessons = results = 0;
  }
  void RefuseOnceLaunched() {
    core::Bus().Subscribe(engine::Bind<&FirstRaceTest::RefuseAll>(this));
  }
  void RefuseAll(const core::EventStateReceived&) {
    server->SetRefusesAll(true);
    server->TakeRequestLog();  // waits until the server refuses
  }
  // Checks that the reward was paid once. The player has no other source of experience.
  void ExpectPaid() {
    constexpr int Experience = static_cast<int>(core::ResType::PlayerExp);
    const auto& rewards = server::RaceRules::Get().firstRace.rewards;
    const auto reward = std::ranges::find(rewards, Experience, &core::RewardData::ItemId);
    const pb::ItemBalanceResp balances = SyncWithServer();
    const auto* const balance = server::FindEntry(balances.currencybalance(), Experience);
    EXPECT_EQ(balance ? balance->value() : 0, reward->ItemCnt);
  }
  // Restarts the game, which must not start the first race again.
  void ExpectFirstRaceIsOver() {
    server->TakeRequestLog();
    Restart(0);
    EXPECT_TRUE(ComesHome());
    const auto requests = server->TakeRequestLog();
    EXPECT_EQ(std::ranges::count(requests, "novice.match"), 0)
        << "must not start the first race again";
  }
  // Kills the game at this stage, and returns after `away` seconds.
  void KillGameAt(const Stage& stage, double away) {
    SCOPED_TRACE(stage.name);
    const auto step = &stage - stages;
    Relaunch();
    ASSERT_TRUE(Play(stage.isReached));
    Kill(away);
    for (int frame = 0; away > 0 && frame < RaceFrames; ++frame) server->StepRaces();
    ResetCounts();
    ASSERT_TRUE(ComesHome());
    // If the first race has ended by now, the player does not repeat it. The next race then teaches
    // the whistle.
    const bool isRepeated = step == Launching || (step <= Running && away == 0);
    EXPECT_EQ(hasRaced, isRepeated);
    EXPECT_EQ(lessons > 0, isRepeated);
    AwaitRace([] { return false; }, away > 0 ? 0 : 300);  // until the other athletes arrive
    ExpectFirstRaceIsOver();
    EXPECT_EQ(results, step == RewardsShown ? 0 : 1);
    ExpectPaid();
  }

  bool hasRaced = false;
  int lessons = 0, results = 0;
};

TEST_F(FirstRaceTest, RestartsAfterGameIsKilled) {
  for (const Stage& stage : stages) KillGameAt(stage, 0);
}

TEST_F(FirstRaceTest, ShowsResultOnLaterReturn) {
  for (const int step : {Launching, Matchmaking, Running, PlayerFinished})
    KillGameAt(stages[step], Day);
}

// The first race must not start again, even if the server does not store the progress of guides.
TEST_F(FirstRaceTest, RunsOnceEvenIfServerForgetsIt) {
  Relaunch();
  ASSERT_TRUE(ComesHome());
  EXPECT_TRUE(hasRaced);
  server->Do([](server::World& world) {
    for (server::Player* player : world.players.GetConnected())
      server::GetPush(*player, server::Events::GuideSync).clear_guidestate();
  });
  ExpectFirstRaceIsOver();
}

TEST_F(FirstRaceTest, CanBeLeftIfItKeepsFailing) {
  const struct {
    const char* what;
    std::function<void()> happen;  // called repeatedly
  } cases[] = {{"the game crashes during the race", [&] { Kill(0); }},
               {"the room is unreachable", [&] { server->DisconnectRaces(0); }}};
  for (const auto& [what, happen] : cases) {
    SCOPED_TRACE(what);
    Relaunch();
    EXPECT_TRUE(AwaitRace([&] {
      if (stages[Matchmaking].isReached()) happen();
      if (FindTouchPoint(Leave)) Tap(Leave);
      return launch::AppFlowManager::Instance().IsEnterGame() && !GetRace() && IsHome();
    }));
    ExpectFirstRaceIsOver();
  }
}

TEST_F(FirstRaceTest, ReturnsHomeIfServerRefusesIt) {
  Relaunch();
  RefuseOnceLaunched();
  EXPECT_TRUE(ComesHome());
  EXPECT_FALSE(hasRaced);
  server->SetRefusesAll(false);
  ExpectFirstRaceIsOver();
}

}  // namespace
}  // namespace racer::app
