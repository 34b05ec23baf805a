/*
 * Plays the rhythm game from its menu to the result screen, against a server that the fixture
 * provides. `Begin` opens the menu, starts a song and puts a finger down, `Steer` then moves that
 * finger toward the next beat, and `Play` lets time pass. Other tests push JSON straight into the
 * client to set scores and closed songs, and check what can be started. Several tests depend on
 * the state of the activity, which the fixture opens before each of them.
 */
#include <boost/json.hpp>

#include "core/dialog/common_msg_dialog.h"
#include "engine/input/input.h"
#include "engine/text/text.h"
#include "home/beat_run/beat_run_audio_controller.h"
#include "home/beat_run/beat_run_battle_manager.h"
#include "home/beat_run/beat_run_flow_manager.h"
#include "home/beat_run/beat_run_manager.h"
#include "home/beat_run/beat_run_screens.h"
#include "home/beat_run/beat_view.h"
#include "home/beat_run/player_controller.h"
#include "home/beat_run/song_cell_view.h"
#include "home/redirect/redirect_integrated.h"
#include "progression/activity/activity_redirect_data.h"
#include "server/player_data.h"
#include "support/served_player_test.h"

namespace racer::home {
namespace {

using core::Context;
using core::FindOpenNamed;

// How far the runner gets along z in a second. `GetLag` uses it to turn the distance into time.
constexpr float Speed = 40;

class BeatRunTest : public test::ServedPlayerTest {
 protected:
  // Opens the activity for the player.
  BeatRunTest() {
    // Changes the data on the server side and pushes it, so that client and server agree that the
    // activity is open.
    server::ChangePush(GetServerPlayer(), server::Events::BeatRunSync,
                       [](auto& songs) { songs.mutable_basicinfo()->set_lockstate(1); });
    Play(0.1);
  }
  // Goes to the client directly and leaves the data of the server as it is.
  static void Push(std::string_view json) { net::ReceivePush("game.beat.run.sync", json); }
  // Starts a song from the menu, and waits for the runner.
  void Begin(int song) {
    BeatRunFlowManager::Instance().EnterMenu();
    Play(0.3);
    const auto cells =
        FindOpenNamed("MenuDialog")->GetObject().GetComponentsInChildren<SongCellView>();
    ASSERT_EQ(cells.size(), 5u);
    Tap(GetCenter(cells.at(static_cast<std::size_t>(song) - 1)->GetObject()));
    Play(0.5);
    TapOn(*FindOpenNamed("MenuDialog"), "startBtn");
    ASSERT_TRUE(core::IsOpen<BeatRunDialog>());
    ASSERT_TRUE(PlayUntil([&] { return FindRunner() != nullptr; }));
    Press({540, 600});
  }
  static engine::SceneObject& GetScene() {
    return *engine::Scene::Instance().Find("BeatRunScene(Clone)");
  }
  static PlayerController* FindRunner() {
    return GetScene().GetComponentInChildren<PlayerController>();
  }
  static std::array<float, 3> GetAt(const engine::Component& thing) {
    const engine::Vector3 place = thing.GetTransform().GetLocalPosition();
    return {place.x, place.y, place.z};
  }
  // Steers the runner to the next beat, or past the beat if `isMissing`.
  void Steer(bool isMissing) {
    const engine::Vector3 runner = FindRunner()->GetTransform().GetLocalPosition();
    const BeatView* next = nullptr;
    for (const BeatView* beat : GetScene().GetComponentsInChildren<BeatView>()) {
      const auto [x, y, z] = GetAt(*beat);
      if (z > runner.z - 1 && y < 100 && (!next || z < next->GetTransform().GetLocalPosition().z)) {
        next = beat;
      }
    }
    // How far the runner moves sideways for each pixel of the finger. For a beat 3 to the right,
    // the finger moves 3 / 0.03 = 100 pixels.
    constexpr float Pixel = 0.03f;
    const float x = next ? next->GetTransform().GetLocalPosition().x : 0;
    // Steering is relative, so the difference is added to the last position of the finger. To miss
    // a beat, the target is 4 on the opposite side, or on the right if the beat is in the middle.
    finger += ((isMissing ? (x > 0 ? -4 : 4) : x) - runner.x) / Pixel;
    MoveTo({finger, 600});
  }
  // Returns how far the runner is ahead of the song, in seconds.
  static double GetLag() {
    const auto song = BeatRunAudioController::Instance()->GetSongTime();
    return song ? FindRunner()->GetTransform().GetLocalPosition().z / Speed - *song : 0;
  }
  static const BeatRunBattleData& GetRun() {
    return BeatRunBattleManager::Instance()->GetBattleData();
  }

  // The horizontal position of the held finger. It has to match the press in `Begin`.
  float finger = 540;
};

TEST_F(BeatRunTest, RunnerStaysInSyncWithSong) {
  Begin(1);
  constexpr double Exact = 0.003;  // seconds
  constexpr int Missed = 20;       // the group after this one is missed
  int longest = 0, breaks = 0;
  bool wasPaused = false;
  while (!core::IsOpen<GameOverDialog>()) {
    // The combo before this step. If it is lower afterwards, a beat was missed.
    const int group = GetRun().CurrentPlayerGroupId, combo = GetRun().Combo;
    Steer(group == Missed);
    Play(0.001);
    // The step may have ended the run, and then there is no lag left to measure.
    if (core::IsOpen<GameOverDialog>()) break;
    EXPECT_LT(std::abs(GetLag()), Exact) << group;
    longest = std::max(longest, GetRun().Combo);
    breaks += GetRun().Combo < combo;
    // Goes on only once, when group 10 is first reached. `std::exchange` returns the old value,
    // and it is evaluated in that group alone, so the flag also tells whether the pause took place
    // at all.
    if (group != Missed / 2 || std::exchange(wasPaused, true)) continue;
    // The question whether to quit pauses the runner and the song. Afterwards, they continue in
    // sync.
    Release({finger, 600});
    TapOn(*FindOpenNamed("BeatRunDialog"), "quitBtn");
    const float z = FindRunner()->GetTransform().GetLocalPosition().z;
    Play(2);
    // Compared exactly, because the runner must not move at all during the two seconds.
    EXPECT_EQ(FindRunner()->GetTransform().GetLocalPosition().z, z);
    ASSERT_TRUE(core::IsOpen<core::CommonMsgDialog>());
    TapOn(*core::FindOpen<core::CommonMsgDialog>(), "negativeBtn");
    // They are also in sync after a frame that took too long.
    engine::Time::AdvanceManualClock(0.3);
    Play(0.5);
    EXPECT_LT(std::abs(GetLag()), Exact);
    // A new touch starts from the middle again. The runner does not jump, as only the movement of
    // the finger counts.
    Press({finger = 540, 600});
  }
  EXPECT_TRUE(wasPaused);
  // Only the group that was missed on purpose may break the combo. The question and the slow frame
  // must not.
  EXPECT_EQ(breaks, 1);
  Release({finger, 600});

  const engine::SceneObject& result = FindOpenNamed("GameOverDialog")->GetObject();
  Play(1);
  const auto getText = [](const engine::SceneObject& screen, std::string_view name) {
    return screen.Find(name)->GetComponent<engine::Text>()->GetText();
  };
  const std::string score = getText(result, "scoreNum");
  EXPECT_GT(std::stoi(score), 30'000);
  // The number before the slash is the longest combo, so it has to equal the maximum tracked in
  // the loop.
  EXPECT_TRUE(getText(result, "comboNum").starts_with(std::to_string(longest) + "/"));
  EXPECT_TRUE(result.Find("tapToContinue")->IsActive());
  TapOn(*FindOpenNamed("GameOverDialog"), "tapToContinue");
  ASSERT_TRUE(core::IsOpen<MenuDialog>());
  // The score has to be the same on the result screen, in the menu and in the player's own row of
  // the ranking.
  EXPECT_EQ(getText(FindOpenNamed("MenuDialog")->GetObject(), "maxScore"), score);
  TapOn(*FindOpenNamed("MenuDialog"), "rankTab");
  Play(0.5);
  EXPECT_EQ(getText(*FindOpenNamed("MenuDialog")->GetObject().Find("selfItem"), "scoreText"),
            score);
}

TEST_F(BeatRunTest, RunWithoutSteeringUnlocksNoSongs) {
  Begin(1);
  Release({540, 600});
  // No finger steers, so the runner goes straight ahead and hits only what lies in its way, until
  // it has passed the end of the track.
  ASSERT_TRUE(PlayUntil([] { return GetAt(*FindRunner())[2] > GetRun().EndZ; }, 120));
  // The player leaves while the song fades out. The run still counts.
  TapOn(*FindOpenNamed("BeatRunDialog"), "quitBtn");
  TapOn(*core::FindOpen<core::CommonMsgDialog>(), "positiveBtn");
  // Quitting after the end leads to the result. `AbandonedRunDoesNotCount` covers leaving earlier.
  ASSERT_TRUE(core::IsOpen<GameOverDialog>());
  BeatRunManager& activity = Context::Services<BeatRunManager>();
  const std::int32_t score = activity.GetBestScore(1);
  EXPECT_GT(score, 0);
  EXPECT_LT(score, 20'000);
  EXPECT_EQ(BeatRunManager::GetGrade(score).first, "C");
}

TEST_F(BeatRunTest, RelockedSongCannotBeStarted) {
  // Takes the scores as a JSON object. The doubled braces are how fmt writes a single one.
  const auto push = [](const char* scores) {
    const int id = Context::Services<BeatRunManager>().DataDict.begin()->first;
    Push(fmt::format(R"({{"activityId": {}, "basicInfo": {{"lockState": 1}}, "levelScore": {}}})",
                     id, scores));
  };
  // Together 80,000 points, more than the 60,000 needed for the next difficulty, so the third song
  // can be selected.
  push(R"({"1": 40000, "2": 40000})");
  BeatRunFlowManager::Instance().EnterMenu();
  Play(0.5);
  const auto songs =
      FindOpenNamed("MenuDialog")->GetObject().GetComponentsInChildren<SongCellView>();
  Tap(GetCenter(songs.at(2)->GetObject()));
  // The index counts from 0, while `LevelId` below counts from 1.
  EXPECT_EQ(BeatRunFlowManager::Instance().SelectedLevelIndex, 2);
  push("{}");  // a new period, in which no song has a score yet
  Play(0.5);
  TapOn(*FindOpenNamed("MenuDialog"), "startBtn");
  EXPECT_TRUE(core::IsOpen<BeatRunDialog>());
  // The selected song is locked again, so the first song starts in its place.
  EXPECT_EQ(Context::Services<BeatRunManager>().LevelConfig.LevelId, 1);
}

TEST_F(BeatRunTest, ClosedSongsCannotBeStarted) {
  // The songs are closed one by one while the activity itself stays open.
  Push(fmt::format(R"({{"activityId": {}, "basicInfo": {{"lockState": 1}},
      "levelClose": {{"1": 1, "2": 1, "3": 1, "4": 1, "5": 1}}}})",
                   Context::Services<BeatRunManager>().DataDict.begin()->first));
  BeatRunFlowManager::Instance().EnterMenu();
  Play(0.5);
  TapOn(*FindOpenNamed("MenuDialog"), "startBtn");
  EXPECT_FALSE(core::IsOpen<BeatRunDialog>());
}

TEST_F(BeatRunTest, SecondFingerTakesOverSteering) {
  Begin(1);
  const auto touch = [&](int finger, engine::TouchPhase phase, float x) {
    engine::Input::FeedTouch(finger, phase, {x, 600});
    Play(0.2);
  };
  // The second finger lands 240 pixels to the left of the first. The runner stays in the middle
  // when it takes over, because the distance between the fingers does not count as movement.
  touch(1, engine::TouchPhase::Began, 300);
  touch(0, engine::TouchPhase::Ended, 540);
  EXPECT_NEAR(GetAt(*FindRunner())[0], 0, 0.01f);
  // A movement of 100 pixels at 0.03 each makes 3.
  touch(1, engine::TouchPhase::Moved, 400);
  EXPECT_NEAR(GetAt(*FindRunner())[0], 3, 0.01f);
  touch(1, engine::TouchPhase::Ended, 400);
}

TEST_F(BeatRunTest, AbandonedRunDoesNotCount) {
  Begin(2);
  Release({540, 600});
  Play(1);
  TapOn(*FindOpenNamed("BeatRunDialog"), "quitBtn");
  TapOn(*core::FindOpen<core::CommonMsgDialog>(), "positiveBtn");
  // The question pauses the game, and leaving has to bring time back to its normal speed.
  EXPECT_EQ(engine::Time::GetScale(), 1);
  EXPECT_TRUE(core::IsOpen<MenuDialog>());
  EXPECT_FALSE(core::IsOpen<BeatRunDialog>());
  // Waits to see that no result opens late, after the menu is back.
  Play(3);
  EXPECT_FALSE(core::IsOpen<GameOverDialog>());
  EXPECT_EQ(Context::Services<BeatRunManager>().GetTotalScore(), 0);
}

TEST_F(BeatRunTest, LinksOpenMenuWhileActivityIsOpen) {
  RedirectIntegrated::OnInit(Context::GetApplicationCtx()->GetContainer());
  const auto& links = Context::Services<ui::RedirectManager>();
  const std::int32_t id = Context::Services<BeatRunManager>().DataDict.begin()->first;
  // Follows the link and tells whether the menu is open. An opened menu stays open, so the cases
  // that must fail come first.
  const auto leads = [&](const auto& data) {
    links.DoRedirect(ui::RedirectType::BeatRun, data);
    return core::IsOpen<MenuDialog>();
  };
  progression::RdActivity target;
  target.ActivityId = id + 1;
  EXPECT_FALSE(leads(&target));
  EXPECT_FALSE(leads(std::string()));
  EXPECT_TRUE(leads(fmt::format(R"({{"ActivityId": {}}})", id)));
}

TEST_F(BeatRunTest, ResultCanBeLeftWithoutAnswer) {
  // The server does not answer, so the button has to appear by itself, after more than 5 and at
  // most 11 seconds.
  ignoresRequests = true;
  core::Open<GameOverDialog>(GameOverDialogCtx{});
  const engine::SceneObject& button =
      *FindOpenNamed("GameOverDialog")->GetObject().Find("tapToContinue");
  Play(5);
  EXPECT_FALSE(button.IsActive());
  Play(6);
  EXPECT_TRUE(button.IsActive());
}

// Harder songs are unlocked by the total score of the easier songs. Closed songs never count.
TEST_F(BeatRunTest, ScoresOfEasierSongsUnlockHarderOnes) {
  BeatRunManager& activity = Context::Services<BeatRunManager>();
  activity.LoadLevelConfigData();
  Push(R"({"levelScore": {"1": 40000, "2": 30000}, "levelClose": {"5": 1}})");
  EXPECT_EQ(activity.GetUnlockScore(0), 0);
  // 30,000 points for each of the two songs of the lowest difficulty.
  EXPECT_EQ(activity.GetUnlockScore(1), 2 * 30'000);
  // 65,000 points for each of the four songs of the two lower difficulties.
  EXPECT_EQ(activity.GetUnlockScore(2), 4 * 65'000);
  // Four songs up to this difficulty, with 40,000 + 30,000 points. The two without a score count
  // as songs too.
  EXPECT_EQ(activity.GetTotalScoreWithDifficultyLevel(1), std::pair(4, 70'000));
  // Song 1 is closed by being listed at all, even with the value 0. This leaves one song of the
  // lowest difficulty, and the 40,000 points no longer count.
  Push(R"({"levelScore": {"1": 40000, "2": 30000}, "levelClose": {"1": 0}})");
  EXPECT_EQ(activity.GetTotalScoreWithDifficultyLevel(0), std::pair(1, 30'000));
  EXPECT_EQ(activity.GetTotalScore(), 30'000);
}

}  // namespace
}  // namespace racer::home
