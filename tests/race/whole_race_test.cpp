/*
 * Drives races from the home scene to the result dialogs and back by calling the handlers that
 * buttons would call. Nearly all progress goes through WaitFor, which interleaves steps of the
 * server's races with single engine frames until a condition holds; Run and RunFrames advance only
 * the game. One base fixture starts the server, the login and the first scene, and disposes of
 * them again. The derived fixtures choose what kind of player the server creates and add the route
 * into an arena race, a first launch with guides, or a relay. Game state lives in shared
 * instances, so a test reads its results from the same managers that the dialogs use.
 */
#include <boost/json.hpp>

#include "app/sample_player.h"
#include "core/dialog/common_msg_dialog.h"
#include "core/events/event_bus.h"
#include "core/platform/reg.h"
#include "core/services/context.h"
#include "core/settings/player_prefs.h"
#include "engine/host/device.h"
#include "engine/input/input.h"
#include "engine/render/camera.h"
#include "engine/scene/scene.h"
#include "launch/account/network_settings.h"
#include "launch/flow/app_flow_manager.h"
#include "modes/arena/arena_complete_dialog.h"
#include "modes/arena/arena_match_selection_dialog.h"
#include "modes/arena/arena_rank_dialog.h"
#include "modes/arena/arena_result_dialog.h"
#include "modes/arena/arena_select_dialogs.h"
#include "modes/pvp/pvp_complete_dialog.h"
#include "modes/pvp/pvp_manager.h"
#include "modes/pvp/pvp_result_dialog.h"
#include "modes/pvp/pvp_select_dialog.h"
#include "modes/pvp/pvp_statistical_dialog.h"
#include "modes/relay_race/relay_race_dialogs.h"
#include "modes/relay_race/relay_race_manager.h"
#include "modes/relay_race/relay_race_screens.h"
#include "modes/selection/athlete_select_panel.h"
#include "modes/selection/select_hard_dialog.h"
#include "net/account/login_helper.h"
#include "progression/guide/common_guide_dialog.h"
#include "progression/guide/guide_manager.h"
#include "progression/guide/privacy_policy_dialog.h"
#include "progression/player/player_screens.h"
#include "race/flow/game_flow_manager.h"
#include "race/room/battle_events.h"
#include "race/room/battle_room_manager.h"
#include "race/units/animals_run_manager.h"
#include "race/units/game_core_manager.h"
#include "roster/athletes/athlete.h"
#include "server/player_data.h"
#include "server/progression/guides.h"
#include "support/engine_test.h"
#include "support/tested_server.h"
#include "ui/loading/scene_mag.h"

namespace racer::race {
namespace {

using core::Dialog;

// The whole game, without graphics, against the local server.
class WholeRaceTest : public test::EngineTest {
 protected:
  // The welcome function prepares the player on the server. By default it finishes the guides, so
  // that tests can open dialogs directly; derived fixtures pass their own function, or null to
  // leave a new player unprepared.
  explicit WholeRaceTest(std::function<void(server::Player&)> welcome = &server::FinishGuides)
      : server(server::ServerOptions{.dataFolder = engine::Device::GetDataFolder() / "server",
                                     .welcome = std::move(welcome),
                                     .keepsJournal = true}) {
    // The user, the terms and the server address must be settled before the scene First is loaded,
    // because from there the game finds its own way to Camp and the tests merely wait for it.
    net::LoginHelper::ForgetUser();
    app::AcceptTerms();
    launch::NetworkSettings::SetDomain(launch::DomainData::Of(server.GetHttpUrl()));
    engine::Scene::Instance().Load("First");
  }
  // This body runs before the member server is destroyed, so the flow is disposed and the logout
  // is handled while the server still exists. Forgetting the user keeps the next test from
  // continuing with this login.
  ~WholeRaceTest() override {
    GameFlowManager::Instance().Dispose();
    core::Bus().Publish(launch::EventLogout{});
    net::LoginHelper::ForgetUser();
  }

  // Two levels must agree: the engine's scene is Main, and within it SceneMag tracks the current
  // one, such as Camp or RunCamp. SceneMag is asked only once Main is loaded.
  static bool IsIn(const std::string& scene) {
    if (engine::Scene::Instance().GetName() != "Main") return false;
    const engine::SceneObject* current = ui::SceneMag::Instance().GetCurrent();
    return current && current->GetName() == scene;
  }
  // Returns the frame of the race that is shown; 0 if there is none.
  static int GetFrame() {
    // Since 0 stands for no race, a condition such as GetFrame() > 150 also stays false at home
    // and while loading, and needs no scene check of its own.
    const auto race = AnimalsRunManager::Instance();
    return IsIn("RunCamp") && race ? race->GetFrameId() : 0;
  }
  // Races on the server continue in the meantime.
  template <class Condition>
  bool WaitFor(Condition&& condition) {
    // At most 12000 frames pass, and the server steps at frames 0, 6, 12 and so on, which makes
    // 2000 steps. The condition is evaluated again after the loop, even when it has just ended the
    // loop. It must therefore stay true once it is true, so conditions that consume something,
    // like the request log, accumulate their findings.
    constexpr int FramesOfServer = 6;
    for (int i = 0; i < 12000 && !condition(); ++i) {
      if (i % FramesOfServer == 0) server.StepRaces();
      test::WaitForOtherThreads(std::chrono::microseconds(300));
      RunFrames(1);
    }
    return condition();
  }
  // A dialog of another type than T gives null, so callers check the pointer before they use it.
  template <class T>
  T* WaitForDialog(const char* name) {
    WaitFor([&] { return Dialog<>::CheckDialogShowing(name); });
    return dynamic_cast<T*>(Dialog<>::GetShowingDialog(name));
  }

  // A failed ASSERT leaves only this helper, not the test that called it. The same holds for the
  // other helpers that assert.
  void ChooseAthlete() {
    core::Context::Services<modes::PvPManager>().UseTicket();
    Run(1);
    auto* const dialog = core::FindOpen<modes::PvpSelectDialog>();
    ASSERT_TRUE(dialog);
    auto& panel = *dialog->GetComponentInChildren<modes::AthleteSelectPanel>();
    // The first time, the player is warned of strong rivals.
    panel.ContinueButtonClick();
    // Missing game data after the first click shows that no race was requested yet and the warning
    // came instead. In later rounds the first click is enough, and a second one would be wrong.
    if (!GameFlowManager::Instance().GetGameData()) panel.ContinueButtonClick();
  }
  // Athletes are created while the home scene is still shown, and must not be visible there.
  static bool ShowsAthletesTooEarly() {
    const engine::Camera* top = nullptr;  // the last one that clears the screen
    for (const engine::Camera* camera : engine::Camera::GetAll()) {
      // Cameras with a target draw into a texture rather than onto the screen, so they cannot
      // reveal an athlete to the player.
      if (camera->clearsColor && !camera->target) top = camera;
    }
    // Once the race has its manager, the athletes are meant to be seen, so nothing counts as too
    // early any more.
    if (!top || AnimalsRunManager::Instance()) return false;
    const auto& athletes = GameCoreManager::Instance().AthleteData.Units;
    return std::ranges::any_of(athletes, [&](const auto& athlete) {
      // Viewport coordinates run from 0 to 1 across the screen, and z is the distance in front of
      // the camera. A base position at (0.5, 0.5, 10) is visible, one at (1.2, 0.5, 10) lies
      // beyond the right edge, and a negative z lies behind the camera.
      const engine::Vector3 seen =
          top->WorldToViewport(athlete.second.Mono->GetBaseTransform().GetPosition());
      return seen.z > 0 && seen.x > 0 && seen.x < 1 && seen.y > 0 && seen.y < 1;
    });
  }
  // Drops the connection to the room. The game must reconnect and continue the same race.
  void LoseConnection() {
    // The manager is held from before the loss and tested at the end, because the frame number
    // alone would also grow in a race that had been built anew.
    const engine::Ref<AnimalsRunManager> race = AnimalsRunManager::Instance();
    const int lost = GetFrame();
    server.DisconnectRaces(1011);
    // A loss at frame 160 requires a frame above 210, so frames that had already arrived before
    // the loss hardly suffice.
    EXPECT_TRUE(WaitFor([&] { return GetFrame() > lost + 50; }));
    EXPECT_TRUE(race);
  }
  // Relaunches the game, which must lead back into the race.
  void Relaunch() {
    const int left = GetFrame();
    core::Bus().Publish(core::EventReLaunch{});
    // No frame runs between the event and this check, so the race must be left while the event is
    // being published. Otherwise the wait below could succeed in the old race.
    EXPECT_EQ(GetFrame(), 0);
    EXPECT_TRUE(WaitFor([&] { return GetFrame() > left; }));
  }

  test::TestedServer server;
};

// All three rounds share one game and one server, so whatever a race leaves behind meets the next
// one. The undisturbed round comes last, to show that neither a lost connection nor a relaunch has
// lasting effects.
TEST_F(WholeRaceTest, RunsFromRaceButtonToResultAndHome) {
  enum Problem { LostConnection, Restarted, None };
  for (const Problem problem : {LostConnection, Restarted, None}) {
    SCOPED_TRACE(static_cast<int>(problem));
    // Camp alone is not enough: while the old race manager exists, ShowsAthletesTooEarly reports
    // nothing and would miss an athlete.
    ASSERT_TRUE(WaitFor([] { return IsIn("Camp") && !AnimalsRunManager::Instance(); }));
    EXPECT_TRUE(GameCoreManager::Instance().AthleteData.Units.empty());
    ChooseAthlete();
    bool isSeenAtHome = false;
    ASSERT_TRUE(WaitFor([&] {
      // The look is repeated in each pass of the wait, since an athlete might be visible for a
      // single frame only.
      isSeenAtHome |= ShowsAthletesTooEarly();
      return GetFrame() > 150;
    }));
    EXPECT_FALSE(isSeenAtHome);
    EXPECT_EQ(GameCoreManager::Instance().AthleteData.CompetitionUnits.size(), 8);
    if (problem == LostConnection) LoseConnection();
    if (problem == Restarted) Relaunch();

    auto* numbers = WaitForDialog<modes::PvpStatisticalDialog>("PvpStatisticalDialog");
    ASSERT_TRUE(numbers);
    EXPECT_EQ(BattleRoomManager::Room().SingleFinishData.size(), 8);
    const auto& land = GameCoreManager::Instance().MapLoader.GetMapEntity()->ModelEntity;
    EXPECT_FALSE(land->GetObject().Find("FinishArch")->IsActive()) << "must not block the camera";
    Run(3);
    numbers->OnContinue();
    auto* rewards = WaitForDialog<modes::PvpCompleteDialog>("PvpCompleteDialog");
    ASSERT_TRUE(rewards);
    Run(3);
    rewards->ClickClose();
  }
  // The loop waits for Camp only at its start, so the return from the last race needs a wait of
  // its own.
  EXPECT_TRUE(WaitFor([] { return IsIn("Camp"); }));
}

// The player has a lineup.
class WholeArenaRaceTest : public WholeRaceTest {
 protected:
  WholeArenaRaceTest() : WholeRaceTest(&app::MakeSamplePlayer) {}

  // Walks from the ranking through the list of rivals to the lineup, and takes the first rival
  // found. The list is still empty when its dialog opens, hence the wait for an item; a null
  // pointer counts as false there.
  void ChooseRival() {
    core::OpenOnce<modes::ArenaRankDialog>();
    core::FindOpen<modes::ArenaRankDialog>()->OnGotoSelectEnemyClick();
    auto* const rivals = core::FindOpen<modes::ArenaMatchSelectionDialog>();
    ASSERT_TRUE(rivals);
    const auto find = [&] {
      return rivals->GetComponentInChildren<modes::ArenaMatchCompetitorItem>();
    };
    ASSERT_TRUE(WaitFor(find));
    find()->OnClick();
    auto* const lineUp = core::FindOpen<modes::ArenaSelectAttackDialog>();
    ASSERT_TRUE(lineUp);
    lineUp->OnConfirm();
  }
  // Holds the whistle until the athlete is tired, which never happens by itself.
  void HoldWhistleUntilTired() {
    struct WhistleObserver : engine::Tracked {
      bool isTired = false;
      void Tire(core::AppEvent&) { isTired = true; }
    } observer;
    // The same listener value is needed again for the removal, which must come before the observer
    // goes out of scope.
    const core::EventListener listener = engine::Bind<&WhistleObserver::Tire>(&observer);
    core::Reg::EventDispatcher().AddEventListener(core::AppEventType::Manual_Speed_Finish,
                                                  listener);
    // The listener is registered before the whistle is pressed, so the event cannot be missed.
    // There is no release: being tired is what ends the wait.
    BattleEventsSender::PressHold(true);
    EXPECT_TRUE(WaitFor([&] { return observer.isTired; }));
    core::Reg::EventDispatcher().RemoveEventListener(core::AppEventType::Manual_Speed_Finish,
                                                     listener);
  }
};

TEST_F(WholeArenaRaceTest, RunsFromRivalSelectionToResultAndArena) {
  ASSERT_TRUE(WaitFor([] { return IsIn("Camp"); }));
  ChooseRival();
  ASSERT_TRUE(WaitFor([] { return GetFrame() > 150; }));
  EXPECT_EQ(GameCoreManager::Instance().AthleteData.CompetitionUnits.size(), 6);
  HoldWhistleUntilTired();
  // The relaunch comes after the athlete is tired, so the rebuilt race has to continue from a
  // state that the whistle has changed.
  Relaunch();

  auto* const board = WaitForDialog<modes::ArenaResultDialog>("ArenaResultDialog");
  ASSERT_TRUE(board);
  // The board can open before the server's final result has arrived. The result must be there
  // before the room's data is counted and the board is left.
  EXPECT_TRUE(WaitFor([] { return GameFlowManager::Instance().ReceivedFinishResult(); }));
  EXPECT_EQ(BattleRoomManager::Room().SingleFinishData.size(), 6);
  board->OnViewClick();
  auto* const result = WaitForDialog<modes::ArenaCompleteDialog>("ArenaCompleteDialog");
  ASSERT_TRUE(result);
  Run(3);
  result->ClickClose();
  EXPECT_TRUE(WaitFor([] { return IsIn("Camp"); }));
  Run(1);
  // The test did not open this dialog again; the game itself must bring the player back to where
  // the race was chosen.
  EXPECT_TRUE(core::FindOpen<modes::ArenaRankDialog>());
}

// A player on a device on which the game has never been played.
class WholeFirstRaceTest : public WholeRaceTest {
 protected:
  // The base constructor has already accepted the terms and loaded First. The key is deleted
  // before the test runs its first frames, in time for the privacy dialog to appear.
  WholeFirstRaceTest() : WholeRaceTest(nullptr) {
    core::CPlayerPrefs::DeleteKey(progression::PrivacyPolicyDialogCtx::AgreePrivacyPolicyKey);
  }

  // Follows the guides. Otherwise only dismisses results and the warning of strong rivals.
  template <class Condition>
  bool Follow(Condition condition) {
    constexpr int Pause = 20;  // frames
    // The counter lives in the lambda and survives from pass to pass. Passes 20, 40, 60 and so on
    // act on the dialogs, while the others only test the condition, which leaves the game time to
    // react to each tap.
    return WaitFor([&, frame = 0]() mutable {
      if (++frame % Pause != 0) return condition();
      if (auto* const board = core::FindOpen<modes::PvpResultDialog>()) board->OnViewClick();
      if (auto* const board = core::FindOpen<modes::PvpStatisticalDialog>()) board->OnContinue();
      if (auto* const warning = core::FindOpen<modes::SelectHardDialog>()) warning->OnClick();
      const auto* const guide = core::FindOpen<progression::CommonGuideDialog>();
      // Without a guide, or with a guide that has no place to tap, nothing is touched.
      if (const auto place = guide ? guide->GetPlace() : std::nullopt) {
        // A tap needs both phases, with a frame after each so that the game sees them one after
        // the other.
        for (const auto phase : {engine::TouchPhase::Began, engine::TouchPhase::Ended}) {
          engine::Input::FeedTouch(0, phase, *place);
          RunFrames(1);
        }
      }
      return condition();
    });
  }
};

TEST_F(WholeFirstRaceTest, RunsFromConsentThroughTwoRacesToReward) {
  // A player who leaves without an answer is asked again.
  ASSERT_TRUE(WaitForDialog<progression::PrivacyPolicyDialog>("PrivacyPolicyDialog"));
  // Waits until the server has recorded a guide step while the question is still open, so the
  // relaunch also shows that saved progress does not skip the question. The result is accumulated
  // because taking the log empties it.
  bool isTold = false;
  EXPECT_TRUE(WaitFor(
      [&] { return isTold |= std::ranges::count(server.TakeRequestLog(), "guide.save") > 0; }));
  core::Bus().Publish(core::EventReLaunch{});
  auto* const question = WaitForDialog<progression::PrivacyPolicyDialog>("PrivacyPolicyDialog");
  ASSERT_TRUE(question);
  question->Agree();
  // Follow returns as soon as its scene is reached, so the four waits in a row prove two separate
  // races, each with a return home.
  EXPECT_TRUE(Follow([] { return IsIn("RunCamp"); }));
  EXPECT_TRUE(Follow([] { return IsIn("Camp"); }));
  EXPECT_TRUE(Follow([] { return IsIn("RunCamp"); }));
  EXPECT_TRUE(Follow([] { return IsIn("Camp"); }));
  const auto isRewarded = [] {
    constexpr auto Guide = net::GuidePipelineType::TaskClaim;
    const auto& guides = core::Context::Services<progression::GuideManager>();
    // Finished alone is too early: the step must also be back at 0 and the guide's dialog closed,
    // or the relaunch below would interrupt it.
    return guides.IsFinished(Guide) && guides.GetPipelineStep(Guide) == 0 &&
           !core::IsOpen<progression::CommonGuideDialog>();
  };
  EXPECT_TRUE(Follow(isRewarded));
  std::ptrdiff_t saved = 0;
  EXPECT_TRUE(WaitFor([&] {
    const std::vector<std::string> journal = server.TakeRequestLog();
    saved += std::ranges::count(journal, "guide.save");
    // Waiting for at least 12 and then comparing exactly also catches surplus saves: 11 followed
    // by a batch of 2 ends the wait with 13 and fails below. Entries taken by the earlier wait for
    // the first save are not included.
    return saved >= 12;
  }));
  EXPECT_EQ(saved, 12);

  core::Bus().Publish(core::EventReLaunch{});
  EXPECT_TRUE(WaitFor([] { return IsIn("Camp"); }));
  Run(1);
  // A level-up from the reward may still be shown, but no guide may start again.
  core::Close<progression::PlayerLevelUpgradeDialog>();
  const core::Dialog<>* const left = core::Dialog<>::GetTop();
  // The name is read only if the check fails, so a null pointer is never followed here.
  EXPECT_FALSE(left) << left->GetName();
}

TEST_F(WholeFirstRaceTest, ContinuesIfFirstRaceDoesNotStart) {
  auto* const question = WaitForDialog<progression::PrivacyPolicyDialog>("PrivacyPolicyDialog");
  ASSERT_TRUE(question);
  question->Agree();
  // No frame may run between the consent and this line. Agreeing has already created the match
  // request, and its answer could otherwise arrive before the handler is removed.
  GameFlowManager::Instance().GamePipeline->MatchReq->OnMatchSuccess = nullptr;  // lose the answer
  auto* const box = WaitForDialog<core::CommonMsgDialog>("CommonMsgDialog");
  ASSERT_TRUE(box);
  box->OnNegativeBtnClick();
  EXPECT_TRUE(Follow([] { return IsIn("RunCamp"); }));  // from the home scene
}

// The player has two rounds of a relay left.
class WholeRelayRaceTest : public WholeRaceTest {
 protected:
  WholeRelayRaceTest() : WholeRaceTest(&MakePlayer) {}

  // This is static because it is handed to the base constructor before the fixture itself exists.
  // The sample player must be made first, as it provides the relay entry that is changed here. A
  // count of 1 means one finished round out of three.
  static void MakePlayer(server::Player& player) {
    app::MakeSamplePlayer(player);
    server::ChangePush(player, server::Events::RelayRaceSync, [](auto& relays) {
      relays.mutable_relayracemap(0)->mutable_value()->set_relayracecnt(1);
    });
  }
  // The cast is unchecked, so 1001 must be a relay whose data the manager already holds.
  static const modes::RelayRaceData& GetRelay() {
    const auto data = core::Context::Services<modes::RelayRaceManager>().GetRaceData(1001);
    return static_cast<const modes::RelayRaceData&>(*data);
  }
  // Races with an athlete that has not run yet.
  void RunRound() {
    // An athlete may run only once per relay, so the first one not yet used becomes the main
    // athlete, which the selection panel then offers. The relay's main dialog must be open when
    // this is called.
    auto& roster = core::Context::Services<roster::Athlete>();
    for (const auto& [id, athlete] : roster.AthleteInfoDict) {
      if (GetRelay().UsedAthlete.contains(id)) continue;
      roster.ChangeMainAthlete(id);
      break;
    }
    core::FindOpen<modes::RelayRaceMainDialog>()->OnConfirm();
    auto* const choice = core::FindOpen<modes::RelayRaceSelectDialog>();
    ASSERT_TRUE(choice);
    auto& panel = *choice->GetComponentInChildren<modes::AthleteSelectPanel>();
    panel.ContinueButtonClick();
    // Unlike in ChooseAthlete, a single click must start the race here.
    ASSERT_TRUE(GameFlowManager::Instance().GetGameData());
    auto* const board = WaitForDialog<modes::RelayRaceResultDialog>("RelayRaceResultDialog");
    ASSERT_TRUE(board);
    EXPECT_TRUE(WaitFor([] { return GameFlowManager::Instance().ReceivedFinishResult(); }));
    board->OnViewClick();
  }
};

TEST_F(WholeRelayRaceTest, RunsThroughAllRoundsToTheMedals) {
  ASSERT_TRUE(WaitFor([] { return IsIn("Camp"); }));
  core::OpenOnce<modes::RelayRaceMainDialog>(modes::RelayRaceMainCtx{{}, 1001});
  RunRound();
  EXPECT_TRUE(WaitFor([] { return IsIn("Camp"); }));
  Run(1);
  auto* const screen = core::FindOpen<modes::RelayRaceMainDialog>();
  ASSERT_TRUE(screen);
  EXPECT_TRUE(screen->PartMode());
  EXPECT_EQ(GetRelay().RaceRound, 2);
  // MakePlayer raised only the count of rounds, so the list holds just the athlete of the round
  // run here.
  EXPECT_EQ(GetRelay().UsedAthlete.size(), 1u);

  RunRound();
  auto* const result = WaitForDialog<modes::RelayRaceCompleteDialog>("RelayRaceCompleteDialog");
  ASSERT_TRUE(result);
  // The relay is closed after its last round, and only its best score remains to be shown.
  EXPECT_FALSE(GetRelay().IsUnderWay());
  EXPECT_GT(GetRelay().BestScore, 0);
  Run(3);
  result->ClickClose();
  EXPECT_TRUE(WaitFor([] { return IsIn("Camp"); }));
  EXPECT_TRUE(core::IsOpen<modes::RelayRaceMainDialog>());
}

}  // namespace
}  // namespace racer::race
