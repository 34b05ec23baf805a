/*
 * Plays whole races against a test server and disturbs them: connections drop, the app pauses, and
 * answers or results come late, twice or from another race. Tables of modes, stages and drops feed
 * the parameterised tests, so that one test body covers five kinds of race. A typical test starts
 * a mode, waits until the server has the request, plays up to a stage, causes the disturbance and
 * then taps its way home. There it checks how many results were reported, what the server charged
 * and which errors were logged. The selected athlete, the current race and the open dialogs are
 * global to the game, so a test that runs several races has to return to a bare home between them.
 */
#include <fmt/ranges.h>

#include <atomic>
#include <future>
#include <ranges>

#include "app/logged_errors.h"
#include "app/monkey.h"
#include "app/played_game.h"
#include "app/running_race.h"
#include "core/dialog/common_msg_dialog.h"
#include "core/dialog/tips_dialog.h"
#include "core/events/event_bus.h"
#include "core/events/race_events.h"
#include "core/kits/string_kit.h"
#include "core/services/context.h"
#include "economy/collect/resource_ui_updater.h"
#include "engine/data/localisation.h"
#include "engine/text/text.h"
#include "modes/arena/arena_manager.h"
#include "modes/novice/novice_race.h"
#include "modes/pvp/pvp_manager.h"
#include "modes/relay_race/relay_race_manager.h"
#include "modes/timing_race/timing_race_manager.h"
#include "net/push/receive_push.h"
#include "progression/career_road/career_road_screens.h"
#include "proto/message_json.h"
#include "race/flow/game_flow_manager.h"
#include "race/results/finish_leader_board.h"
#include "race/room/battle_room_manager.h"
#include "race/room/unit_states.h"
#include "race/units/animals_run_manager.h"
#include "race/units/game_core_manager.h"
#include "roster/athletes/athlete.h"
#include "server/battle/battles.h"
#include "server/game_session.h"
#include "server/items.h"
#include "server/route.h"
#include "server/world.h"
#include "ui/loading/loading_system.h"

namespace racer::app {
namespace {

using core::Context;
using race::GameFlowManager;

// TryAgain is the positive button of the common message box, whatever the box asks. Finding it
// proves that a box is open, not which one, so tests that depend on the question read the box's
// text instead.
constexpr const char *TryAgain = "CommonMsgDialog/positiveBtn", *Next = "completePanel/next";

// The name serves as the suffix of the test names and as the key in PushResult. The request is the
// event name that AwaitRequest waits for on the server.
struct Mode {
  const char *name, *request;
  void (*start)();
  int tickets = 0;  // cost of a race
};

// Starts the first activity in the manager's dictionary, which must not be empty because begin()
// is dereferenced unchecked.
template <class Manager>
void StartActivity() {
  const auto& manager = Context::Services<Manager>();
  const int activity = manager.DataDict.begin()->first;
  manager.StartGameReq(activity, *manager.GetRaceData(activity), {});
}
// Uses an athlete that has not run in this relay yet.
void StartRelay() {
  // The used athletes are read from relay 1001, while StartActivity starts the first key of
  // DataDict. The choice below is right as long as both are the same relay.
  const auto relay = Context::Services<modes::RelayRaceManager>().GetRaceData(1001);
  const auto& used = static_cast<const modes::RelayRaceData&>(*relay).UsedAthlete;
  // The loop does not stop at the first match, so the last unused athlete in the dictionary is
  // selected. If all have run, the previous selection stays.
  for (const auto& [athlete, info] : Context::Services<roster::Athlete>().AthleteInfoDict) {
    if (!used.contains(athlete)) roster::AthleteSelected::MainSelectAthletes = {athlete};
  }
  StartActivity<modes::RelayRaceManager>();
}
void StartTrophyRace() {
  auto& races = Context::Services<modes::PvPManager>();
  races.StartGameReq(*races.GetTicket(), {});
}
void StartArenaRace() {
  auto& arena = Context::Services<modes::ArenaManager>();
  // Challenges the first opponent on the list, so the list must not be empty. The lookup with at()
  // throws if the player has no attack layout.
  arena.GameStartReq(arena.ArenaMatchData.OpponentList.front().UserInfo.UserID,
                     arena.ArenaData.LayoutData.LayoutData.at(modes::ArenaLayoutType::Attack), {});
}
// The first race starts before the home is loaded.
void StartFirstRace() {
  ui::SceneMag::Instance().Clear();
  modes::NoviceRace::Start();
}

// Tests pick modes by position: 0, 1 and 4 must remain the trophy race, the trial and the first
// race. A new mode also needs an entry in PushResult, and a name of letters, digits or
// underscores, because GoogleTest puts it into the test name.
constexpr Mode allModes[] = {
    {"TrophyRace", "pvp.match", &StartTrophyRace},
    {"Trial", "timing.race.match", &StartActivity<modes::TimingRaceManager>},
    {"Relay", "relay.race.match", &StartRelay},
    {"Arena", "arena.battle.start", &StartArenaRace, 1},
    {"FirstRace", "novice.match", &StartFirstRace}};

// A stage of a race. The last two stages also count as reached when the race has closed, because
// relay rounds return home without showing rewards.
struct Stage {
  const char* name;
  // A plain function pointer, so the lambdas below capture nothing and can read only the global
  // state of the game.
  bool (*isReached)();
};
// The order is the order in which a race passes the stages, since tests reach them one after
// another. The conditions hold for a while rather than at one instant: a race that gets past frame
// 200 during a drop still counts as running afterwards.
constexpr Stage stages[] = {
    {"matchmaking", [] { return GetRace() != nullptr; }},
    {"race found", [] { return GetRace() && !GetRace()->IsMatching(); }},
    {"loading", [] { return GetRace() && GetRace()->RoomInitialized; }},
    {"presentation", [] { return GetFrame() > 20; }},
    {"running", [] { return GetFrame() > 200; }},
    {"player finished", &HasArrived},
    {"result received", [] { return !GetRace() || GetRace()->GameData->FinishResult; }},
    {"rewards shown", [] { return !GetRace() || FindTouchPoint(Next); }},
};
// Positions in the table above. They must move with it if a stage is added, as must the literal
// index 2 for loading in ReturnsHomeIfRaceNeverLoads.
constexpr int Running = 4, ResultReceived = 6, RewardsShown = 7;
constexpr int RaceFrames = 1500;  // enough for any race to end

struct Drop {
  const char* name;
  bool dropsGame, dropsRace, restartsServer = false;
};
// The third entry is used by position as the drop of both connections. A restart also sets both
// drop flags, so it goes through the same steps after the new server has started.
constexpr Drop drops[] = {{"game connection dropped", true, false},
                          {"race connection dropped", false, true},
                          {"both connections dropped", true, true},
                          {"server restarted", true, true, true}};

// Returns the resource counters on the screen, by item.
std::map<std::int32_t, std::string> ReadCounters() {
  std::map<std::int32_t, std::string> counters;
  for (const engine::SceneObject* root : engine::Scene::Instance().GetRoots()) {
    for (const auto* counter : root->GetComponentsInChildren<economy::CurrencyUpdater>()) {
      const auto* const text = counter->GetObject().Find("currencyText");
      // The number of the resource type is also the key in the server's balance list, which lets
      // ExpectBalancesShown match the two. If two counters show the same resource, the one visited
      // last wins.
      counters[static_cast<std::int32_t>(counter->GetResourceType())] =
          text->GetComponent<engine::Text>()->GetText();
    }
  }
  return counters;
}

// Describes what is on the screen, for failure messages.
std::string DescribeGame() {
  const auto race = GetRace();
  const core::Dialog<>* const top = core::Dialog<>::GetTop();
  const auto buttons = FindButtons() | std::views::transform(&Button::name);
  return fmt::format("{}, {}, {}, dialog {}, buttons {}", engine::Scene::Instance().GetName(),
                     !race                ? "no race"
                     : race->IsMatching() ? "matchmaking"
                                          : fmt::format("race at frame {}", GetFrame()),
                     net::WsClient::Instance().IsConnected() ? "connected" : "disconnected",
                     top ? top->GetName() : "none", fmt::join(buttons, ", "));
}

// Breaks each connection at each stage of a race. The race must go on, and the game must receive
// its result once. RACER_MONKEY_SEED=7 varies the server (see TestedServer::VaryProtocol).
class BrokenRacesTest : public PlayedGameTest, public testing::WithParamInterface<Mode> {
 protected:
  // Derived fixtures pass another function to prepare the player, for example one that hands out
  // arena tickets.
  explicit BrokenRacesTest(PreparePlayer welcome = &MakeSamplePlayer)
      : PlayedGameTest(std::move(welcome)) {
    variationSeed = static_cast<std::uint64_t>(ReadSetting("RACER_MONKEY_SEED", 0));
    server->VaryProtocol(variationSeed);
    core::Bus().Subscribe(engine::Bind<&BrokenRacesTest::OnResult>(this));
    // The selection is static and outlives a test. Without this reset, a relay or a test that
    // picks athletes would decide who runs in the next test.
    roster::AthleteSelected::MainSelectAthletes = {
        Context::Services<roster::Athlete>().MainAthleteId};
  }
  // Counts how often the game announces a result. Tests expect exactly 1: 0 means that the result
  // was lost, and 2 that a repeated one was taken for new.
  void OnResult(const core::EventReceiveFinishResult&) { ++results; }

  // Drops connections as `drop` says. The server then refuses new connections for the next
  // `framesAway` frames of its races.
  void DropConnections(const Drop& drop, int framesAway = 40) {
    // The new server starts first, so that the refusal and the drops below act on the server that
    // is now running.
    if (drop.restartsServer) StartServer();
    // Refusing comes before disconnecting. In the other order, the game could reconnect at once
    // and the drop would last no time at all. 503 is the HTTP status for an unavailable service.
    server->Refuse(503);
    if (drop.dropsGame) server->Disconnect(0);
    if (drop.dropsRace) server->DisconnectRaces(0);
    // The condition is never true, so the call uses up its whole number of frames and its result
    // means nothing. The tests use this form throughout to let the server's races go on for a
    // given time.
    AwaitRace([] { return false; }, framesAway);
    server->Refuse(0);
    // Gives a message box the chance to open before the loop looks for one. The loop also covers a
    // drop that brings up no box, and boxes that need more than one tap.
    RunFor(0.1);
    while (FindTouchPoint(TryAgain)) Tap(TryAgain);
    EXPECT_TRUE(Await(&IsConnected));
  }
  // Plays until the race reaches the stage. Taps the buttons that close boards or retry after a
  // failure.
  testing::AssertionResult Reach(const Stage& stage) {
    const bool isReached = AwaitRace([&] {
      // The stage is checked before any button is tapped, so that reaching it leaves the screen as
      // it is for the caller.
      if (stage.isReached()) return true;
      // Next is left out of this list on purpose of the last stage: its button has to stay on the
      // screen until the test itself taps it.
      for (const char* next : {TryAgain, "continueCanvas", "finish_view"}) {
        if (FindTouchPoint(next)) Tap(next);
      }
      return false;
    });
    if (isReached) return testing::AssertionSuccess();
    return testing::AssertionFailure() << "instead the screen shows " << DescribeGame();
  }
  void AwaitHome() {
    // The home scene alone is not enough: its UI must exist and the race must be gone, or the next
    // start would meet a game that is still changing scenes.
    EXPECT_TRUE(Await([] { return IsHome() && ui::HomeUI::InsHome() && !GetRace(); }))
        << DescribeGame();
    // A race that could still be restored would pull the player back out of the home later.
    EXPECT_FALSE(GameFlowManager::Instance().Restore.CanRestore());
    // Dialogs may open shortly after the arrival. They get a second to appear before they are
    // closed, and half a second to go away, so that they do not cover the next race's buttons.
    RunFor(1);
    core::Dialog<>::CloseAllDialogs();
    RunFor(0.5);
  }

  // Asks the server instead of reading the screen, so the count shows what was really charged. A
  // player without an entry for arena tickets has 0.
  int CountTickets() {
    const pb::ItemBalanceResp balances = SyncWithServer();
    for (const auto& balance : balances.currencybalance()) {
      if (balance.key() == static_cast<int>(core::ResType::ArenaTicket)) return balance.value();
    }
    return 0;
  }

  // Checks that the lobby shows the server's balances once all rewards have flown to their
  // counters.
  void ExpectBalancesShown() {
    RunFor(4);
    const pb::ItemBalanceResp balances = SyncWithServer();
    auto shown = ReadCounters();
    // Without this check, a lobby with no counters would pass, because the loop below skips each
    // balance that is not shown.
    EXPECT_FALSE(shown.empty());
    for (const auto& balance : balances.currencybalance()) {
      if (!shown.contains(balance.key())) continue;
      // The counter holds text, so the balance is formatted in the same way before the two are
      // compared.
      EXPECT_EQ(shown[balance.key()], core::StringKit::NumberFormat(balance.value()))
          << balance.key();
    }
  }

  LoggedErrors errors;
  int results = 0;
};

// The server varies what it sends, and also repeats old results. RACER_MONKEY_SEED=7 chooses other
// variations.
TEST_P(BrokenRacesTest, FinishAfterDropAtAnyStage) {
  // The fixture's constructor has already used the same setting with the default 0. Here the
  // default is 1, so this test gets a seed other than 0 even if the variable is not set.
  variationSeed = static_cast<std::uint64_t>(ReadSetting("RACER_MONKEY_SEED", 1));
  server->VaryProtocol(variationSeed);
  // All drops happen to the same player in one test, so whatever one race leaves behind is there
  // when the next one starts.
  for (const Drop& drop : drops) {
    SCOPED_TRACE(drop.name);
    GetParam().start();
    AwaitRequest(GetParam().request);
    for (const Stage& stage : stages) {
      SCOPED_TRACE(stage.name);
      // Stops the test at the first stage that is not reached, since the later stages would fail
      // for the same reason.
      ASSERT_TRUE(Reach(stage));
      DropConnections(drop);
    }
    // A relay round may already have returned home, and then there is no button to tap.
    if (GetRace()) Tap(Next);
    AwaitHome();
    // Reads the count and resets it in one step. If the first drop delivers two results, the check
    // fails under that drop's trace, and the next drop starts again from 0.
    EXPECT_EQ(std::exchange(results, 0), 1);
    ExpectBalancesShown();
    EXPECT_EQ(errors.Take(), std::vector<std::string>());
  }
}

// How far a matchmaking request gets before the connection drops.
struct LostRequest {
  const char* name;
  // ignoresRequests makes the server deaf before the request is sent. isRestarted replaces the
  // server after the request has arrived.
  bool ignoresRequests, isRestarted;
  int framesAway;
};
// The third case differs from the second only in its 60 frames away instead of 10, which lets the
// server find a race before the player returns.
constexpr LostRequest lostRequests[] = {
    {"request not received", true, false, 10},
    {"request received", false, false, 10},
    {"request received, race found", false, false, 60},
    {"request received by a server that restarts", false, true, 10}};

TEST_P(BrokenRacesTest, LostMatchRequestIsChargedOnce) {
  for (const LostRequest& lost : lostRequests) {
    SCOPED_TRACE(lost.name);
    // Taken anew for each case, so that the price of the earlier races does not count.
    const int tickets = CountTickets();
    // Must come before the start, or the request would still get through. In the other cases it
    // passes false and so takes back what the first case has set.
    server->StopResponding(lost.ignoresRequests);
    GetParam().start();
    // A server that ignores requests would never report this one, so waiting for it makes sense
    // only in the other cases.
    if (!lost.ignoresRequests) AwaitRequest(GetParam().request);
    server->Disconnect(0);
    if (lost.isRestarted) StartServer(), server->StepRaces();
    AwaitRace([] { return false; }, lost.framesAway);
    while (FindTouchPoint(TryAgain) || !IsConnected()) Tap(TryAgain);  // repeated if the box moved
    // The test does not call start() again. The game itself must find out whether its request was
    // lost, and repeat it if necessary.
    EXPECT_TRUE(AwaitRace(stages[Running].isReached));
    GameFlowManager::Instance().QuitGame();
    AwaitRace([] { return false; }, 5);
    AwaitHome();
    // For the arena, the count must fall by exactly 1 in each case: a request that was charged
    // twice would make it fall by 2. The other modes cost 0, so their count must not change.
    EXPECT_EQ(CountTickets(), tickets - GetParam().tickets);
  }
}

TEST_P(BrokenRacesTest, StartDespiteLateOrRepeatedAnswers) {
  for (const double seconds : {2, 8}) {
    SCOPED_TRACE(seconds);
    const int tickets = CountTickets();
    // Both settings come before the start, so that they also apply to the answer to the match
    // request and to the push that names the room.
    server->SetAnswersTwice(true);
    server->DelayPushes(true);
    GetParam().start();
    AwaitRequest(GetParam().request);
    // Lets the server go on for 60 frames while its pushes are held back, so the game waits for
    // news that already exists.
    AwaitRace([] { return false; }, 60);
    RunFor(seconds);
    while (FindTouchPoint(TryAgain)) Tap(TryAgain);
    // The pushes are released after the player has tapped the box, so the answer to the first
    // request can arrive when the game has already tried again.
    server->DelayPushes(false);
    EXPECT_TRUE(AwaitRace(stages[Running].isReached)) << DescribeGame();
    // Ends the repetition before the race is left, so that the way home and the ticket count run
    // with ordinary answers.
    server->SetAnswersTwice(false);
    GameFlowManager::Instance().QuitGame();
    AwaitRace([] { return false; }, 5);
    AwaitHome();
    EXPECT_EQ(CountTickets(), tickets - GetParam().tickets);
  }
}

TEST_P(BrokenRacesTest, ShowNoEmptyLeaderboardAfterMissedFinish) {
  GetParam().start();
  ASSERT_TRUE(Reach(stages[Running]));
  // Keeps both connections down for RaceFrames, so the race ends on the server while the game
  // cannot hear of it.
  DropConnections(drops[2], RaceFrames);
  RunFor(1);
  // The game knows that it is back, but a board without a result must not open. The next step then
  // waits for the real result.
  EXPECT_FALSE(FindTouchPoint("finish_view"));
  EXPECT_TRUE(Reach(stages[RewardsShown]));
  if (GetRace()) Tap(Next);
  AwaitHome();
}

// The server reuses room ids. The missed race first has the room of a race that the player left,
// then the room of a race whose result was shown.
TEST_P(BrokenRacesTest, ShowResultIfWholeRaceWasMissed) {
  // With a single room id per player, each new race gets the id of the one before it. A game that
  // recognises old results by the room id alone would throw away the new result.
  server->Do([](server::World& world) { world.battles->roomIdsPerPlayer = 1; });
  GetParam().start();
  AwaitRequest(GetParam().request);
  ASSERT_TRUE(Reach(stages[Running]));
  // Leaves the first race before its end, which makes its room the abandoned one for the first
  // pass of the loop.
  GameFlowManager::Instance().QuitGame();
  AwaitRace([] { return false; }, 5);
  AwaitHome();
  for (const char* room : {"room of an abandoned race", "room of a finished race"}) {
    SCOPED_TRACE(room);
    const int tickets = CountTickets();
    server->StopResponding(false);
    GetParam().start();
    AwaitRequest(GetParam().request);
    server->Disconnect(0);
    // Nobody taps the box during these 1500 frames, so the race starts and ends on the server
    // without the game.
    AwaitRace([] { return false; }, RaceFrames);
    Tap(TryAgain);
    EXPECT_TRUE(AwaitRace([this] {
      if (FindTouchPoint("continueCanvas")) Tap("continueCanvas");  // closes a celebration
      return FindTouchPoint(Next).has_value();
    }));
    Tap(Next);
    AwaitHome();
    EXPECT_EQ(CountTickets(), tickets - GetParam().tickets);
  }
}

// The player cancels matchmaking. On an unresponsive connection, the server does not receive the
// cancellation, and still finds a race.
TEST_P(BrokenRacesTest, CanceledMatchmakingCostsNothing) {
  // Joins all balances and the match tokens of the relay and the first trial into one string, so
  // that a change in any of them shows in a single comparison.
  const auto describe = [&] {
    const auto& trials = Context::Services<modes::TimingRaceManager>();
    const auto relay = Context::Services<modes::RelayRaceManager>().GetRaceData(1001);
    return ToJson(SyncWithServer()) + relay->GameTicket.MatchToken +
           trials.GetRaceData(trials.DataDict.begin()->first)->GameTicket.MatchToken;
  };
  // Taken once for both passes, so the second pass also proves that the first one left nothing
  // behind.
  const std::string before = describe();
  for (const bool isBroken : {false, true}) {
    SCOPED_TRACE(isBroken);
    GetParam().start();
    AwaitRequest(GetParam().request);
    // Set after the request has arrived: the server knows about the matchmaking, but will not hear
    // of the cancellation.
    if (isBroken) server->StopResponding(true);
    const auto findCancel = [] {
      constexpr const char* InBox = "CommonMsgDialog/negativeBtn";
      // The button sits either on the matchmaking screen or in a message box. The result is the
      // name to tap, and a null pointer means neither is there, which also makes the function
      // usable as a condition for the wait.
      return FindTouchPoint("cancelBtn") ? "cancelBtn" : FindTouchPoint(InBox) ? InBox : nullptr;
    };
    if (isBroken) {
      ASSERT_TRUE(AwaitRace(findCancel));
    } else {
      ASSERT_TRUE(Await(findCancel));
    }
    RunFor(0.5);
    Tap(findCancel());
    // Checked right after the tap, without waiting for an answer, because an unresponsive server
    // would not send one.
    EXPECT_FALSE(GetRace());
    if (isBroken) {
      server->Disconnect(0);
      RunFor(0.5);
      Tap(TryAgain);
      EXPECT_TRUE(Await(&IsConnected));
    }
    // Long enough for a race that the server may have found to run to its end. It must neither
    // draw the player in nor cost anything.
    AwaitRace([] { return false; }, RaceFrames);
    EXPECT_FALSE(GetRace());
    EXPECT_EQ(describe(), before);
  }
}

// The suffix makes names such as Modes/BrokenRacesTest.LostMatchRequestIsChargedOnce/Relay, so a
// single mode can be selected with a test filter.
INSTANTIATE_TEST_SUITE_P(Modes, BrokenRacesTest, testing::ValuesIn(allModes),
                         [](const auto& mode) { return std::string(mode.param.name); });

void MakeArenaPlayer(server::Player& player) {
  MakeSamplePlayer(player);
  server::Rewards tickets;
  // Each arena race costs a ticket, and a test can run many of them: RACER_PAUSES=200 alone uses
  // up to 200.
  server::AddReward(tickets, static_cast<int>(core::ResType::ArenaTicket), 1000);
  server::ChangeBalances(player, tickets);
}

// The player leaves the app at some stage of a race, while the server's races go on.
class PausedRaceTest : public BrokenRacesTest {
 protected:
  PausedRaceTest() : BrokenRacesTest(&MakeArenaPlayer) {}

  // Simulates the time away in steps of 0.1 s. PauseApp(130) takes about 1300 steps, in which the
  // server's races and the clock advance while the game stays paused.
  void PauseApp(double seconds) {
    constexpr double Frame = 0.1;
    running->Pause();
    for (; seconds > 0; seconds -= Frame) {
      server->StepRaces();
      engine::Time::AdvanceManualClock(Frame);
      // Gives the other threads a moment in each step, so that their work keeps up with the clock
      // that the test moves by hand.
      test::WaitForOtherThreads(std::chrono::microseconds(100));
    }
    running->Resume();
  }
  // Pushes the result of a race in the tested mode, as if the race had taken place in `room`.
  static void PushResult(const std::string& room) {
    // In these format strings, doubled braces stand for literal ones. For the first race and the
    // room "elsewhere", the text becomes {"RoomSeat": "elsewhere"}. The modes need separate
    // entries because their events and the nesting of their results differ.
    static const std::map<std::string_view, std::pair<const char*, const char*>> ends = {
        {"TrophyRace", {"game.pvp.finish", R"({{"pvpFinish": {{"RoomSeat": "{}"}}}})"}},
        {"Trial",
         {"game.timing.race.finish", R"({{"commonPveFinishResp": {{"RoomSeat": "{}"}}}})"}},
        {"Relay", {"game.relay.race.finish", R"({{"commonPveFinishResp": {{"RoomSeat": "{}"}}}})"}},
        {"Arena", {"game.arena.finish", R"({{"pvpFinish": {{"RoomSeat": "{}"}}}})"}},
        {"FirstRace", {"game.novice.finish", R"({{"RoomSeat": "{}"}})"}}};
    const auto& [event, result] = ends.at(GetParam().name);
    // The push goes straight into the game, without the server or a connection, so it also arrives
    // while the server refuses everyone. fmt::runtime is needed because the format string is
    // chosen at run time.
    net::ReceivePush(event, fmt::format(fmt::runtime(result), room));
  }
  // Taps the buttons that lead home. Returns how often the game reported the end of a race, with a
  // message or a result.
  int GoHome() {
    constexpr int FramesForMissedResults = 100;  // enough for the lobby to show missed results
    int reports = 0, framesAtHome = 0;
    EXPECT_TRUE(AwaitRace([&] {
      // The message is read before the tap, because the tap closes the box. It counts as a report
      // if it starts with the text for an ended game, so a box about the connection adds 0.
      if (FindTouchPoint(TryAgain)) {
        const auto* const message =
            core::FindOpenNamed("CommonMsgDialog")->GetObject().Find("message");
        reports += message->GetComponent<engine::Text>()->GetText().starts_with(
            engine::Localise("label_game_ended"));
        RunFor(0.5);
        while (FindTouchPoint(TryAgain)) Tap(TryAgain);
      }
      for (const char* next : {"continueCanvas", "finish_view", Next}) {
        if (!FindTouchPoint(next)) continue;
        // The comparison adds 1 for the reward panel and 0 for the other two. That is why a relay
        // round that ends with its board alone is not counted.
        reports += next == Next;
        framesAtHome = 0;
        Tap(next);
      }
      const bool isHome =
          IsHome() && ui::HomeUI::InsHome() && !GetRace() && !FindTouchPoint(TryAgain);
      // Counts successive checks at home, and any other screen sets the count back to 0. The loop
      // ends after 101 in a row, so a result that the lobby shows late is still tapped and
      // counted.
      framesAtHome = isHome ? framesAtHome + 1 : 0;
      return framesAtHome > FramesForMissedResults;
    })) << "instead the screen shows "
        << DescribeGame();
    AwaitHome();
    return reports;
  }
};

// RACER_PAUSES=200 tries more pauses.
TEST_P(PausedRaceTest, ReturnsHomeAfterAnyPause) {
  // Pauses up to LongestInGame must end with exactly one report. After longer ones, the test also
  // accepts that the game reports nothing.
  constexpr double Pauses[] = {60, 1, 119, 45, 130, 75, 20, 100, 200}, LongestInGame = 119;
  const int tries = static_cast<int>(ReadSetting("RACER_PAUSES", std::size(stages)));
  const std::string_view mode = GetParam().name;
  for (int i = 0; i < tries; ++i) {
    const Stage& stage = stages[i % std::size(stages)];
    // The length of the mode's name shifts the start, so that modes do not all try the same pairs.
    // TrophyRace has 10 letters, so its first pause is Pauses[10 % 9], which is 1 s. With 8 stages
    // and 9 pauses, 72 tries cover every pair.
    const double pause = Pauses[(i + mode.size()) % std::size(Pauses)];
    SCOPED_TRACE(fmt::format("{}, away for {} s", stage.name, pause));
    GetParam().start();
    AwaitRequest(GetParam().request);
    ASSERT_TRUE(Reach(stage));
    PauseApp(pause);
    const int reports = GoHome();
    // One race may end with a message or with a result. Both together would make 2.
    EXPECT_LE(reports, 1);
    // Most relay rounds end with their board, which GoHome does not count.
    if (pause <= LongestInGame && mode != "Relay") EXPECT_EQ(reports, 1);
    EXPECT_EQ(errors.Take(), std::vector<std::string>());
  }
}

TEST_P(PausedRaceTest, ShowsResultLongAfterRaceEnded) {
  for (const Stage& stage : {stages[0], stages[Running]}) {
    SCOPED_TRACE(stage.name);
    GetParam().start();
    AwaitRequest(GetParam().request);
    ASSERT_TRUE(Reach(stage));
    // Longer than LongestInGame in the test above, yet here a report is required, both if the
    // pause began in matchmaking and if it began in the race.
    PauseApp(130);
    EXPECT_EQ(GoHome(), 1);
  }
}

// The player has also started a race on another device, and the server sends that race's result
// twice.
TEST_P(PausedRaceTest, IgnoresResultOfAnotherRace) {
  GetParam().start();
  AwaitRequest(GetParam().request);
  ASSERT_TRUE(Reach(stages[Running]));
  for (int i = 0; i < 2; ++i) {
    PushResult("elsewhere");
    const int frame = GetFrame();
    // The frame must advance by more than 60 within 100, which shows that the foreign result did
    // not stop the race.
    EXPECT_TRUE(AwaitRace([&] { return GetFrame() > frame + 60; }, 100)) << DescribeGame();
    EXPECT_FALSE(GameFlowManager::Instance().ReceivedFinishResult());
  }
  const bool isRound = GetParam().name == std::string_view("Relay");  // a round ends with its board
  // GoHome is called twice, because some races return to the screen of their mode first.
  EXPECT_EQ(GoHome() + GoHome(), isRound ? 1 : 2);
}

TEST_P(PausedRaceTest, KeepsFirstResult) {
  GetParam().start();
  AwaitRequest(GetParam().request);
  ASSERT_TRUE(Reach(stages[ResultReceived]));
  const auto own = GetRace()->GameData->FinishResult;
  PushResult("elsewhere");
  // Compared with the value kept before the push, so that a foreign result that replaces the
  // player's own is noticed.
  EXPECT_EQ(GetRace()->GameData->FinishResult, own);
  // This time the result names the right room, but the race already has one. It must not be
  // announced again, so the count below stays at 1.
  PushResult(GetRace()->GameData->RoomDetail->RoomId);
  RunFor(1);
  EXPECT_EQ(results, 1);
  const bool isRound = GetParam().name == std::string_view("Relay");
  EXPECT_EQ(GoHome() + GoHome(), isRound ? 1 : 2);
}

// A result arrives while the room is unreachable. The game accepts it although it names another
// room, except in trophy races, whose results always name the right room.
TEST_P(PausedRaceTest, AcceptsAnyResultIfRoomIsUnreachable) {
  // 1000 is the WebSocket code for a normal closure, while 0 makes the connection just drop. The
  // result must be accepted in the same way after both.
  for (const int code : {1000, 0}) {
    SCOPED_TRACE(code);
    GetParam().start();
    AwaitRequest(GetParam().request);
    ASSERT_TRUE(Reach(stages[Running]));
    server->Refuse(503);
    server->DisconnectRaces(code);
    RunFor(0.5);
    // The code is part of the room's name, so the second pass does not repeat the result of the
    // first.
    PushResult(fmt::format("elsewhere {}", code));
    const bool isStrict = GetParam().name == std::string_view("TrophyRace");
    EXPECT_EQ(GameFlowManager::Instance().ReceivedFinishResult(), !isStrict);
    server->Refuse(0);
    AwaitRace([] { return false; }, RaceFrames);  // the race goes on
    GoHome();
    GoHome();
  }
}

TEST_P(PausedRaceTest, ShowsResultInLobbyIfLeftAfterFinish) {
  GetParam().start();
  AwaitRequest(GetParam().request);
  const race::AthleteCoreData& athletes = race::GameCoreManager::Instance().AthleteData;
  // Waits for all units of the player, not just for the first arrival, because a player may have
  // more than one athlete in the race.
  ASSERT_TRUE(AwaitRace([&] {
    return HasArrived() && std::ranges::all_of(athletes.PlayerUnits,
                                               [&](int unit) { return athletes.IsFinish(unit); });
  }));
  GameFlowManager::Instance().QuitGame();
  EXPECT_EQ(GoHome() + GoHome(), 1);  // some races return to the screen of their mode first
}

// The game loads no models until the player has given up.
TEST_F(PausedRaceTest, ReturnsHomeIfRaceNeverLoads) {
  constexpr int UsualCount = 10;
  ui::LoadingSystem::System().SetSyncPeakLoadCount(0);
  StartTrophyRace();
  ASSERT_TRUE(AwaitRace(stages[2].isReached));
  ASSERT_TRUE(AwaitRace([] { return FindTouchPoint(TryAgain).has_value(); })) << DescribeGame();
  // Frame 0 shows that the box came up before the race had begun to move.
  EXPECT_EQ(GetFrame(), 0);
  // In this box, the positive button gives up the race instead of trying again.
  Tap(TryAgain);
  // The loading system is shared by the whole game, so the limit must be lifted before the way
  // home, or the home could not load its models either.
  ui::LoadingSystem::System().SetSyncPeakLoadCount(UsualCount);
  AwaitRace([] { return false; }, RaceFrames);
  EXPECT_EQ(GoHome(), 1);
}

INSTANTIATE_TEST_SUITE_P(Modes, PausedRaceTest, testing::ValuesIn(allModes),
                         [](const auto& mode) { return std::string(mode.param.name); });

// Gives the relay tests a suite of their own with the helpers of PausedRaceTest. They have no mode
// parameter.
class RelayTest : public PausedRaceTest {};

TEST_F(RelayTest, RoundMissedDuringPauseShowsItsBoardOnce) {
  StartRelay();
  ASSERT_TRUE(Reach(stages[Running]));
  PauseApp(90);
  ASSERT_TRUE(AwaitRace([] { return FindTouchPoint("finish_view").has_value(); }))
      << DescribeGame();
  RunFor(1);
  const auto* const board = core::FindOpenNamed("RelayRaceResultDialog");
  ASSERT_TRUE(board);
  // The board must list all 8 runners, although the game was paused when the round ended.
  EXPECT_EQ(board->GetObject().GetComponentsInChildren<race::LeaderBoardItem>().size(), 8u);
  // GoHome does not count a relay board, so any other number means that the round was reported a
  // second time.
  EXPECT_EQ(GoHome(), 0);
}

class RefusedLoginTest : public PlayedGameTest {};

TEST_F(RefusedLoginTest, IsRetriedDuringRace) {
  StartTrophyRace();
  ASSERT_TRUE(AwaitRace(stages[Running].isReached));
  // 401 refuses the login itself, unlike the 503 of an unavailable server. Only the game
  // connection is dropped, so the race goes on meanwhile.
  server->Refuse(401);
  server->Disconnect(0);
  AwaitRace([] { return false; }, 50);
  server->Refuse(0);
  // No button is tapped before this: the game must log in again by itself while the race is
  // running.
  EXPECT_TRUE(AwaitRace(&IsConnected));
  EXPECT_TRUE(net::LoginHelper::IsLogin(net::AuthType::None));
}

class LateResultTest : public PlayedGameTest {};

TEST_F(LateResultTest, ShowsNoConnectionError) {
  StartTrophyRace();
  ASSERT_TRUE(AwaitRace(stages[Running].isReached));
  // Set while the race is running, so its end is reached but the result is held back.
  server->DelayPushes(true);
  ASSERT_TRUE(AwaitRace([] { return !GetRace()->InProgress(); }));
  RunFor(20);
  EXPECT_FALSE(FindTouchPoint(TryAgain));
  // The first press of the back key must open the question and the second must close it. As the
  // question uses the same message box, its positive button shows whether it is open.
  for (const bool isAsked : {true, false}) {
    engine::Input::FeedKey({engine::Key::Back});
    RunFor(0.6);
    EXPECT_EQ(FindTouchPoint(TryAgain).has_value(), isAsked)
        << "the back key must open and close the question whether to leave";
  }
  server->DelayPushes(false);
  EXPECT_TRUE(AwaitRace([this] {
    if (FindTouchPoint("continueCanvas")) Tap("continueCanvas");
    return FindTouchPoint(Next).has_value();
  })) << DescribeGame();
}

// After a reconnect, the server does not send its state again.
class SilentServerTest : public BrokenRacesTest {
 protected:
  SilentServerTest() {
    server->Do([](server::World& world) {
      // Takes over the sending: a push reaches the game only through session.Write. Before the
      // first return everything is passed on. The pushes made for a return are dropped, and from
      // then on LaunchDataDone is dropped as well. The flag lives in the mutable lambda and so
      // persists between calls.
      world.varyPushes = [isBack = false](server::GameSession& session,
                                          const server::PushReason& reason,
                                          const auto& reports) mutable {
        const bool isReturn = reason.kind == server::PushReason::Return;
        isBack |= isReturn;
        for (const auto& push : reports) {
          const bool isEnd = push.event() == server::Events::LaunchDataDone;
          if (!isReturn && !(isBack && isEnd)) session.Write(push);
        }
      };
    });
  }

  // Sends a match request, cuts the connection before the answer counts, and reconnects through
  // the box. It returns void because ASSERT_TRUE can be used only in functions without a result.
  void LoseRequest(const Mode& mode, bool isReceived) {
    server->StopResponding(!isReceived);
    mode.start();
    // A request that the server ignores cannot be awaited, so a short time has to do.
    isReceived ? AwaitRequest(mode.request) : RunFor(0.2);
    server->Disconnect(0);
    ASSERT_TRUE(Await([] { return FindTouchPoint(TryAgain).has_value(); }));
    while (FindTouchPoint(TryAgain) || !IsConnected()) Tap(TryAgain);
  }
};

TEST_P(SilentServerTest, LostRequestIsResolvedAndPaidOnce) {
  const bool isPaid = GetParam().tickets > 0;
  const int tickets = CountTickets();
  for (const bool isReceived : {false, true}) {
    SCOPED_TRACE(isReceived);
    LoseRequest(GetParam(), isReceived);
    // A free request may simply be repeated, so the race must start. For a paid one, the game must
    // drop the matchmaking and show a tip, because it cannot tell whether the first request was
    // charged.
    EXPECT_TRUE(AwaitRace([&] { return isPaid ? !GetRace() : stages[Running].isReached(); }, 600))
        << DescribeGame();
    EXPECT_EQ(core::IsOpen<core::TipsDialog>(), isPaid);
    GameFlowManager::Instance().QuitGame();
    AwaitRace([] { return false; }, 50);
    AwaitHome();
    // No ticket may be gone in either case: the free modes cost nothing, and the arena race does
    // not take place.
    EXPECT_EQ(CountTickets(), tickets);
  }
}

TEST_F(SilentServerTest, RetryRequestsFirstRaceAgain) {
  LoseRequest(allModes[4], false);
  // LoseRequest has already tapped the first box away. This second one appears because no room
  // arrives after the reconnect.
  ASSERT_TRUE(Await([] { return FindTouchPoint(TryAgain).has_value(); }, 8));
  Tap(TryAgain);
  EXPECT_TRUE(AwaitRace(stages[Running].isReached, 300)) << DescribeGame();
}

INSTANTIATE_TEST_SUITE_P(Modes, SilentServerTest, testing::ValuesIn(allModes),
                         [](const auto& mode) { return std::string(mode.param.name); });

class QuietRoomTest : public PlayedGameTest {
 protected:
  QuietRoomTest() {
    StartTrophyRace();
    // EXPECT_TRUE is used because ASSERT_TRUE does not compile in a constructor.
    EXPECT_TRUE(AwaitRace(stages[Running].isReached));
  }
  // Returns an empty text if no message box is open, so a comparison with "" checks that there is
  // none.
  static std::string ReadBox() {
    const auto* const box = core::FindOpenNamed("CommonMsgDialog");
    return box ? box->GetObject().Find("message")->GetComponent<engine::Text>()->GetText() : "";
  }
};

TEST_F(QuietRoomTest, OffersReconnectAfterCleanClose) {
  server->DisconnectRaces(1000);
  // The box must stay away for the first 80 frames and then appear within the next 40.
  AwaitRace([] { return false; }, 80);
  EXPECT_EQ(ReadBox(), "");
  EXPECT_TRUE(AwaitRace([] { return ReadBox() == engine::Localise("info_connect_error"); }, 40));
  RunFor(0.5);
  const int frame = GetFrame();
  Tap(TryAgain);
  EXPECT_TRUE(AwaitRace([&] { return GetFrame() > frame + 100; }, 200)) << DescribeGame();
}

TEST_F(QuietRoomTest, ShowsConnectingWhileReconnecting) {
  server->Refuse(503);
  server->DisconnectRaces(0);
  ASSERT_TRUE(AwaitRace([] { return FindTouchPoint(TryAgain).has_value(); }));
  server->Refuse(0);
  std::promise<void> network;
  // Blocks the server until the test sets the promise, so the reconnect stays unanswered for as
  // long as the test needs. The promise must be set before it goes out of scope, since the blocked
  // function waits on it.
  server->Do([&](server::World&) { network.get_future().wait(); });
  Tap(TryAgain);
  EXPECT_TRUE(Await([] { return ReadBox() == engine::Localise("tip_connecting"); }, 3));
  // The message must still be there after three more seconds, and not give way to an error.
  RunFor(3);
  EXPECT_EQ(ReadBox(), engine::Localise("tip_connecting"));
  network.set_value();
  const int frame = GetFrame();
  EXPECT_TRUE(AwaitRace([&] { return GetFrame() > frame + 100; }, 200)) << DescribeGame();
  EXPECT_EQ(ReadBox(), "");
}

TEST_F(QuietRoomTest, WhistleContinuesAfterShortDrop) {
  // Reads the state of the player's own unit, where a negative arrow type marks the blown whistle.
  // It returns false if the unit has no state.
  const auto isBlown = [] {
    const auto& units = race::AnimalsRunManager::Instance()->GetUnitStateMap();
    const auto* own =
        race::FindUnitState(units, race::GameCoreManager::Instance().GetTrackedUnit());
    return own && own->hpprogressstate().arrowtype() < 0;
  };
  const std::optional<engine::Vector2> whistle = FindTouchPoint("operateView/whistle");
  ASSERT_TRUE(whistle);
  // The touch begins here and ends only after the drop, so the finger stays on the whistle while
  // the connection is replaced.
  engine::Input::FeedTouch(0, engine::TouchPhase::Began, *whistle);
  ASSERT_TRUE(AwaitRace(isBlown, 20));
  server->DisconnectRaces(0);
  // A short drop must be repaired without a dialog, which would cover the controls.
  EXPECT_FALSE(AwaitRace([] { return core::IsOpen<core::CommonMsgDialog>(); }, 20));
  EXPECT_TRUE(isBlown());
  engine::Input::FeedTouch(0, engine::TouchPhase::Ended, *whistle);
  EXPECT_TRUE(AwaitRace([&] { return !isBlown(); }, 20));
}

// Another device takes over the game. The connection to the race is closed for the same reason, or
// just drops.
TEST_F(QuietRoomTest, StaysOnOtherDeviceUntilPlayerReconnects) {
  for (const int code : {4001, 0}) {
    SCOPED_TRACE(code);
    server->Kick();
    server->DisconnectRaces(code);
    const int frame = GetFrame();
    // The race must stand still for this device: fewer than 31 frames may pass in 100, or it has
    // reconnected unasked.
    EXPECT_FALSE(AwaitRace([&] { return GetFrame() > frame + 30; }, 100));
    Tap(TryAgain);
    EXPECT_TRUE(AwaitRace([&] { return GetFrame() > frame + 150; }, 200)) << DescribeGame();
  }
}

TEST_F(QuietRoomTest, LeavingNeedsConfirmation) {
  server->HoldFrames(true);
  ASSERT_TRUE(AwaitRace([] { return ReadBox() == engine::Localise("tip_no_answer_yet"); }, 400));
  RunFor(0.5);
  // The first request to go back only asks whether to leave, so the race must still exist. The
  // second closes the question instead of confirming it.
  core::Dialog<>::ProcessEscapeRequest();
  RunFor(0.5);
  EXPECT_TRUE(GetRace());
  core::Dialog<>::ProcessEscapeRequest();
  RunFor(0.5);
  EXPECT_EQ(ReadBox(), "");
  server->HoldFrames(false);
  const int frame = GetFrame();
  EXPECT_TRUE(AwaitRace([&] { return GetFrame() > frame + 100; }, 200)) << DescribeGame();
}

// The player has finished the race, and the board waits for the result.
TEST_F(PausedRaceTest, CanBeLeftWhileWaitingForResult) {
  StartArenaRace();
  ASSERT_TRUE(AwaitRace(&HasArrived));
  constexpr const char* Leave = "CommonMsgDialog/negativeBtn";
  ASSERT_TRUE(Await([] { return FindTouchPoint(Leave).has_value(); })) << DescribeGame();
  RunFor(0.5);
  // The first tap asks for confirmation and leaves the race in place. Only the positive button of
  // the following box ends it.
  Tap(Leave);
  EXPECT_TRUE(GetRace());
  Tap("CommonMsgDialog/positiveBtn");
  EXPECT_FALSE(GetRace());
}

// The connection drops in the first two rounds, and the player leaves them.
TEST_F(RelayTest, LostRoundsCountAndLastOneShowsResult) {
  // Fetches the race data again on each call, so that it shows the round after the latest race.
  const auto getRound = [] {
    const auto relay = Context::Services<modes::RelayRaceManager>().GetRaceData(1001);
    return static_cast<const modes::RelayRaceData&>(*relay).RaceRound;
  };
  const auto leave = [&] {
    StartRelay();
    ASSERT_TRUE(AwaitRace(stages[Running].isReached));
    server->Refuse(503);
    server->DisconnectRaces(0);
    ASSERT_TRUE(AwaitRace([] { return FindTouchPoint(TryAgain).has_value(); }));
    // The server is reachable again before the player leaves, so the home can be loaded and the
    // round can be updated.
    server->Refuse(0);
    Tap("CommonMsgDialog/negativeBtn");
    EXPECT_TRUE(Await([] { return IsHome() && ui::HomeUI::InsHome() && !GetRace(); }))
        << DescribeGame();
    RunFor(1);
    core::Dialog<>::CloseAllDialogs();
  };
  leave();
  EXPECT_EQ(getRound(), 1);
  leave();
  EXPECT_EQ(getRound(), 2);
  StartRelay();
  ASSERT_TRUE(AwaitRace([&] {
    if (FindTouchPoint("finish_view")) Tap("finish_view");
    return stages[RewardsShown].isReached();
  }));
  // The stage also counts as reached when the race has closed, so the button itself has to be
  // checked here.
  EXPECT_TRUE(FindTouchPoint(Next)) << "the last round must show a result";
}

// While true, the server asks the game at each login to resume a trophy race that ended long ago.
std::atomic<bool> pushesOldRace = false;
// Registered by a static object, so the step takes part in the logins of other tests too. The flag
// keeps it without effect there.
const server::LoginStep pushOldRace(
    1000, +[](server::Player& player) {
      if (!pushesOldRace) return;
      pb::MatchResultResp race;
      // substr(4) cuts off "http" and keeps the rest, so http becomes ws and https becomes wss.
      race.set_battleurl("ws" + player.GetWorld().baseUrl.substr(4) + "/battle");
      race.set_roomid("long over");
      race.set_battletype(static_cast<int>(net::CompetitionType::SinglePvp));
      player.Push(server::Events::PvpRestore, race);
    });

class MissedRacesTest : public PlayedGameTest {};

TEST_F(MissedRacesTest, ResumesRaceThatStillRuns) {
  StartArenaRace();
  ASSERT_TRUE(AwaitRace(stages[Running].isReached));
  // Must be set before the restart, because the new login is what triggers the push.
  pushesOldRace = true;
  Restart(5);
  // Running begins after frame 200, so passing 250 shows that the game resumed the live race and
  // not the old room.
  EXPECT_TRUE(AwaitRace([] { return GetFrame() > 250; }, 300)) << DescribeGame();
  // The flag is global and would otherwise affect the logins of later tests.
  pushesOldRace = false;
}

TEST_F(MissedRacesTest, ShowEachResultOnceInTurn) {
  // Pushes a ranking with its entries in the order of `places`, because servers may send the
  // entries of a map in any order.
  const auto push = [&](const char* room, std::vector<int> places = {1, 2}) {
    pb::TimingRaceFinishResp finish;
    // Calling the mutable accessor marks the submessage as present, even though it stays empty.
    finish.mutable_activitychangeresp();
    auto& result = *finish.mutable_commonpvefinishresp();
    result.set_roomseat(room);
    for (const int place : places) {
      auto& rank = *result.add_allathleterank();
      rank.set_key(place);
      rank.set_value(place);
    }
    server->Push(server::Events::TimingRaceFinish, &finish);
  };
  // Three pushes for two races: "second" comes twice, but must be shown once.
  for (const char* room : {"first", "second", "second"}) push(room);
  const auto isShown = [&] { return Await([] { return FindTouchPoint(Next).has_value(); }, 10); };
  EXPECT_TRUE(isShown());
  Tap(Next);
  EXPECT_TRUE(isShown());
  // The second result is on the screen but has not been tapped away. It counts as shown all the
  // same, and the game must remember that across the restart.
  Restart(0);
  ASSERT_TRUE(Await([] { return IsHome() && ui::HomeUI::InsHome(); }));
  // The same result with its entries in reverse order. A game that compares the raw messages would
  // take it for a new one.
  push("second", {2, 1});
  EXPECT_FALSE(isShown());
}

// The missed result must be shown although the podium of the other race is being removed at that
// moment.
TEST_F(MissedRacesTest, ShowResultsAfterLeavingAnotherRace) {
  StartTrophyRace();
  ASSERT_TRUE(AwaitRace(stages[Running].isReached));
  // The result belongs to a time trial, while the running race is a trophy race, so it has to wait
  // until that race is left.
  net::ReceivePush("game.timing.race.finish", R"({"commonPveFinishResp": {"RoomSeat": "missed"},
                                                  "activityChangeResp": {}})");
  GameFlowManager::Instance().QuitGame();
  EXPECT_TRUE(Await([] { return FindTouchPoint(Next).has_value(); }, 10));
}

// Gives the player more trophies than a race does.
constexpr SocketEvent<Empty, No> AddTrophies{"test.add_trophies"};
const server::Route addTrophies(
    AddTrophies, +[](server::Player& player) {
      server::Rewards trophies;
      server::AddReward(trophies, server::ResType::Trophy, 2000);
      server::ChangeBalances(player, trophies);
    });

class RestartAfterRaceTest : public PlayedGameTest {};

TEST_F(RestartAfterRaceTest, NewStageIsCelebratedAfterRestart) {
  StartTrophyRace();
  ASSERT_TRUE(AwaitRace(stages[Running].isReached));
  // Sent during the race, so the new stage is reached before the player sees the home again.
  net::WsClient::Instance().SendEvent(AddTrophies);
  ASSERT_TRUE(AwaitRace([&] {
    if (FindTouchPoint("continueCanvas")) Tap("continueCanvas");
    return FindTouchPoint(Next).has_value();
  }));  // the player has seen the result, so the home need not show it
  // The first restart must open the dialog, and the second must not, because the stage has then
  // been celebrated.
  for (const bool isCelebrated : {true, false}) {
    Restart(60);
    ASSERT_TRUE(Await([] { return IsHome() && ui::HomeUI::InsHome(); }));
    EXPECT_EQ(Await([] { return core::IsOpen<progression::CareerRoadDialog>(); }, 5), isCelebrated);
  }
}

class CanceledMatchTest : public PlayedGameTest {
 protected:
  // Leaves a time trial before its end. Returns its room.
  std::string LeaveTrial() {
    StartActivity<modes::TimingRaceManager>();
    EXPECT_TRUE(AwaitRace(stages[Running].isReached));
    // The room is read before leaving, since the race and its data are gone afterwards.
    const std::string room = GetRace()->GameData->RoomDetail->RoomId;
    GameFlowManager::Instance().QuitGame();
    EXPECT_TRUE(Await([] { return IsHome() && ui::HomeUI::InsHome(); }));
    return room;
  }
  // Receives a result from the room. The time is 0 if the athlete has not finished.
  static void ReceiveTrialResult(const std::string& room, int milliseconds) {
    // The room "a" and the time 0 give {"commonPveFinishResp": {"RoomSeat": "a", "battleTime":
    // 0}}.
    net::ReceivePush(
        "game.timing.race.finish",
        fmt::format(R"({{"commonPveFinishResp": {{"RoomSeat": "{}", "battleTime": {}}}}})", room,
                    milliseconds));
  }
};

TEST_F(CanceledMatchTest, RefusedMatchReturnsToSelection) {
  auto& races = Context::Services<modes::PvPManager>();
  // StartTrophyRace passes an empty list here. The extra coin is the difference that makes the
  // server refuse the match.
  races.StartGameReq(*races.GetTicket(), {{static_cast<int>(core::ResType::Coin), 1}});
  EXPECT_TRUE(Await([] { return !GetRace(); }, 2));
  EXPECT_TRUE(core::IsOpen<core::TipsDialog>());
}

// The server does not know that the player left the last race, and sends the result of that race.
TEST_F(CanceledMatchTest, ResultOfLastRaceDoesNotEndMatchmaking) {
  StartActivity<modes::TimingRaceManager>();
  ASSERT_TRUE(AwaitRace(stages[Running].isReached));
  // The race connection is gone before the player quits, so the server does not learn that the
  // player has left.
  server->DisconnectRaces(0);
  RunFor(0.1);
  GameFlowManager::Instance().QuitGame();
  ASSERT_TRUE(Await([] { return IsHome() && ui::HomeUI::InsHome(); }));
  // The game connection stays open but silent while the old race ends. Its result is then
  // delivered after the reconnect, when the game is already looking for the next race.
  server->StopResponding(true);
  AwaitRace([] { return false; }, RaceFrames);
  StartActivity<modes::TimingRaceManager>();
  RunFor(0.5);
  server->Disconnect(0);
  RunFor(0.5);
  Tap(TryAgain);
  EXPECT_TRUE(AwaitRace(stages[Running].isReached));
}

// The connection drops during matchmaking. Then the server sends the result of the race that the
// player had left before.
TEST_F(CanceledMatchTest, ResultOfAbandonedRaceDoesNotEndMatchmaking) {
  const std::string room = LeaveTrial();
  server->StopResponding(true);
  StartActivity<modes::TimingRaceManager>();
  server->Disconnect(0);
  ASSERT_TRUE(Await([] { return GetRace()->Matchmaking.IsInterrupted(); }, 5));
  // One result of an athlete who finished and one of an athlete who did not. Neither may end the
  // new matchmaking.
  for (const int time : {58000, 0}) {
    ReceiveTrialResult(room, time);
    EXPECT_TRUE(GetRace()) << time;
  }
}

TEST_F(CanceledMatchTest, ResultOfLeftRaceIsNotShownAfterCancel) {
  const std::string room = LeaveTrial();
  // Holds back the room of the new race, so that the cancel button is still there when the test
  // taps it.
  server->DelayPushes(true);
  StartActivity<modes::TimingRaceManager>();
  ASSERT_TRUE(AwaitRace([] { return FindTouchPoint("cancelBtn").has_value(); }));
  RunFor(0.5);
  Tap("cancelBtn");
  server->DelayPushes(false);
  ReceiveTrialResult(room, 0);
  core::Dialog<>::CloseAllDialogs();
  EXPECT_FALSE(Await([] { return FindTouchPoint(Next).has_value(); }, 5));
}

// Servers may send the result of a race to players who have left it.
TEST_F(CanceledMatchTest, ResultOfLeftRaceIsIgnoredInNextRace) {
  // Longer than the athlete needs, so the time also tells whose result the game has kept: anything
  // below it is from the new race.
  constexpr int Late = 99'000;  // milliseconds
  const std::string room = LeaveTrial();
  StartActivity<modes::TimingRaceManager>();
  ASSERT_TRUE(GetRace()->IsMatching());
  ReceiveTrialResult(room, Late);
  ReceiveTrialResult(room, 0);
  ASSERT_TRUE(AwaitRace(&HasArrived));
  // One millisecond more than before, so that the game cannot dismiss this result merely as a copy
  // of the earlier one.
  ReceiveTrialResult(room, Late + 1);
  ASSERT_TRUE(AwaitRace([] { return GetRace()->GameData->FinishResult != nullptr; }));
  EXPECT_LT(GetRace()->GameData->FinishResult->BattleTime, Late);
  for (const bool isInLobby : {false, true}) {
    const bool isShown = AwaitRace(
        [this] {
          if (FindTouchPoint("finish_view")) Tap("finish_view");
          return FindTouchPoint(Next).has_value();
        },
        150);
    // In the first pass the player's own result must appear, and in the second, after it was
    // closed, nothing more may follow. The two flags must therefore differ: true and false, then
    // false and true.
    EXPECT_NE(isShown, isInLobby);
    if (isShown) Tap(Next);
    core::Dialog<>::CloseAllDialogs();
  }
}

// If another device has taken over the game, this device reconnects only when the player taps the
// button, even after a pause.
TEST_P(PausedRaceTest, KickedDeviceReconnectsOnlyOnRequest) {
  for (const Stage& stage : {stages[0], stages[Running]}) {
    SCOPED_TRACE(stage.name);
    GetParam().start();
    AwaitRequest(GetParam().request);
    ASSERT_TRUE(Reach(stage));
    server->Kick();
    AwaitRace([] { return false; }, RaceFrames);
    // One pause is shorter and one longer than the 119 s that ReturnsHomeAfterAnyPause calls
    // LongestInGame. Coming back after either must not reconnect the device.
    PauseApp(20);
    PauseApp(130);
    RunFor(1);
    EXPECT_FALSE(IsConnected());
    EXPECT_TRUE(FindTouchPoint(TryAgain));
    // GoHome taps the button of the box, which is the request that the game has been waiting for.
    GoHome();
    EXPECT_TRUE(IsConnected());
  }
}

// The player cancels matchmaking, and starts it again with another athlete. The server receives the
// cancellation late, or never.
TEST_F(CanceledMatchTest, LastSelectedAthleteRunsAfterCancel) {
  const auto& athletes = Context::Services<roster::Athlete>().AthleteInfoDict;
  // Takes the first two athletes of the dictionary, so the player must own at least two.
  const int first = athletes.begin()->first, last = std::next(athletes.begin())->first;
  for (const auto& [mode, isDead] :
       {std::pair(allModes[0], true), {allModes[1], true}, {allModes[0], false}}) {
    SCOPED_TRACE(
        fmt::format("{}, {}", mode.name, isDead ? "unresponsive connection" : "slow answers"));
    // With slow answers, the delay comes before the start, so that no race is found before the
    // player cancels.
    if (!isDead) server->DelayPushes(true);
    roster::AthleteSelected::MainSelectAthletes = {first};
    mode.start();
    AwaitRequest(mode.request);
    // The server has received the request for the first athlete, but hears neither the
    // cancellation nor the second request on this connection.
    if (isDead) server->StopResponding(true);
    ASSERT_TRUE(AwaitRace([] { return FindTouchPoint("cancelBtn").has_value(); }));
    RunFor(0.5);
    Tap("cancelBtn");
    roster::AthleteSelected::MainSelectAthletes = {last};
    mode.start();
    if (isDead) {
      server->Disconnect(0);
      RunFor(0.5);
      Tap(TryAgain);
    }
    server->DelayPushes(false);
    ASSERT_TRUE(AwaitRace(stages[Running].isReached)) << DescribeGame();
    const auto& runners = race::BattleRoomManager::Room().Animals;
    // Looks for a runner that is both the player's own and the athlete chosen last, because an
    // opponent may run with the same athlete.
    EXPECT_TRUE(std::ranges::any_of(runners, [&](const auto& runner) {
      return net::LoginHelper::IsSelf(runner.second.userid()) && runner.second.athleteid() == last;
    }));
    GameFlowManager::Instance().QuitGame();
    ASSERT_TRUE(Await([] { return IsHome() && ui::HomeUI::InsHome(); }));
  }
}

// The player cancels matchmaking and starts it again. The connection drops after the server has
// received the new request.
TEST_F(CanceledMatchTest, RaceFoundWhileDisconnectedIsNotRequestedAgain) {
  for (const Mode& mode : {allModes[0], allModes[1]}) {
    SCOPED_TRACE(mode.name);
    mode.start();
    ASSERT_TRUE(Await([] { return FindTouchPoint("cancelBtn").has_value(); }));
    Tap("cancelBtn");
    RunFor(0.5);
    // Discards the requests logged so far, so that those of the canceled attempt do not count in
    // the check below.
    server->TakeRequestLog();
    mode.start();
    AwaitRequest(mode.request);
    server->Disconnect(0);
    // Gives the server 40 frames to find the race while the game is disconnected.
    AwaitRace([] { return false; }, 40);
    Tap(TryAgain);
    ASSERT_TRUE(AwaitRace(stages[Running].isReached)) << DescribeGame();
    EXPECT_EQ(std::ranges::count(server->TakeRequestLog(), mode.request), 0);
    GameFlowManager::Instance().QuitGame();
    ASSERT_TRUE(Await([] { return IsHome() && ui::HomeUI::InsHome(); }));
  }
}

TEST_F(CanceledMatchTest, SkipsClosedRooms) {
  // Holds back the server's real room, so the two invented rooms reach the game first.
  server->DelayPushes(true);
  StartTrophyRace();
  for (const char* room : {"first", "second"}) {
    net::ReceivePush("game.pvp.match.result",
                     fmt::format(R"({{"BattleUrl": "{}/battle", "RoomId": "{}", "BattleType": 6}})",
                                 server->GetSocketUrl(), room));
    AwaitRace([] { return false; }, 10);
  }
  server->DelayPushes(false);
  // The game must give up both closed rooms and still join the real one, hence the larger number
  // of frames.
  EXPECT_TRUE(AwaitRace(stages[Running].isReached, 400)) << DescribeGame();
}

TEST_F(CanceledMatchTest, FirstRaceStartsIfPlayerKeepsWaiting) {
  StartFirstRace();
  ASSERT_TRUE(Await([] { return FindTouchPoint(TryAgain).has_value(); }));
  while (FindTouchPoint(TryAgain)) Tap(TryAgain);
  EXPECT_TRUE(AwaitRace(stages[Running].isReached)) << DescribeGame();
}

// The server finds a room for the first request, and drops that room when it receives the second
// request.
TEST_F(CanceledMatchTest, RetryWaitsForItsOwnRoom) {
  StartFirstRace();
  AwaitRequest("novice.match");
  // The room for the first request is found but not delivered, so the game runs out of patience
  // and asks the player.
  server->DelayPushes(true);
  AwaitRace([] { return false; }, 20);
  ASSERT_TRUE(Await([] { return FindTouchPoint(TryAgain).has_value(); }, 8));
  while (FindTouchPoint(TryAgain)) Tap(TryAgain);
  AwaitRequest("novice.match");
  server->DelayPushes(false);
  // The delayed pushes now arrive, among them the room that no longer exists. Trying to join it
  // would bring the box back within these seconds.
  RunFor(3);
  EXPECT_FALSE(FindTouchPoint(TryAgain)) << DescribeGame();
  EXPECT_TRUE(AwaitRace(stages[Running].isReached, 300)) << DescribeGame();
}

TEST_F(CanceledMatchTest, RelaunchCancelsMatchmaking) {
  StartTrophyRace();
  AwaitRequest("pvp.match");
  // The first relaunch has a matchmaking to cancel, and the second has none. Both must end at home
  // without a race.
  for (int i = 0; i < 2; ++i) {
    core::Bus().Publish(core::EventReLaunch{});
    EXPECT_TRUE(Await([] { return IsHome() && ui::HomeUI::InsHome(); }));
    AwaitRace([] { return false; }, 40);  // enough for a race to be found
    EXPECT_FALSE(GetRace());
  }
}

}  // namespace
}  // namespace racer::app
