/*
 * Plays time trials, relays and the novice race without a battle server. Tests feed the pushes
 * that a server would send, mark the room as joined and report athletes at the finish, then follow
 * the dialogs up to the result. The managers keep the state of the events from one push to the
 * next, while the flow manager holds the race in progress. The order is fixed: event data, start,
 * match result, joined room, finish, and then the server's result.
 */
#include "core/dialog/tips_dialog.h"
#include "core/events/race_events.h"
#include "core/screen/sub_scene.h"
#include "core/screen/ui_camera.h"
#include "economy/resources/resources_screens.h"
#include "engine/text/text.h"
#include "engine/widgets/list_view.h"
#include "home/redirect/redirect_integrated.h"
#include "launch/flow/app_instance.h"
#include "modes/novice/novice_complete_dialog.h"
#include "modes/novice/novice_race.h"
#include "modes/pvp/pvp_result_dialog.h"
#include "modes/relay_race/relay_race_dialogs.h"
#include "modes/relay_race/relay_race_manager.h"
#include "modes/relay_race/relay_race_pipeline.h"
#include "modes/relay_race/relay_race_screens.h"
#include "modes/selection/athlete_select_panel.h"
#include "modes/timing_race/timing_race_dialogs.h"
#include "modes/timing_race/timing_race_manager.h"
#include "modes/timing_race/timing_race_screens.h"
#include "progression/activity/activity_redirect_data.h"
#include "race/results/complete_star.h"
#include "race/results/pve_result_dialog.h"
#include "race/units/game_core_manager.h"
#include "roster/athletes/athlete.h"
#include "server/items.h"
#include "server/player_data.h"
#include "support/served_player_test.h"

// Time trials, relays and the first race, from their screens to their results.
namespace racer::modes {
namespace {

using core::Context;

// Deliberately incomplete JSON. Each test appends its battle type and the closing brace, for
// example "9}" for a time trial.
constexpr const char* Room = R"({"BattleUrl": "ws://127.0.0.1:1", "RoomId": "r7", "BattleType": )";

class ActivityRaceScreensTest : public test::ServedPlayerTest {
 protected:
  // Creates the objects that the game's scene would otherwise supply. Unit 4 becomes the player's
  // own athlete, so `Arrive(4)` is the player's finish and `Arrive(2)` is that of a rival.
  ActivityRaceScreensTest() {
    engine::SceneObject::Create("app").AddComponent<launch::AppInstance>();
    engine::SceneObject::Create("subScenes").AddComponent<core::SubSceneManager>();
    engine::SceneObject& eye = engine::SceneObject::Create("uicam");
    eye.AddComponent<core::UICamera>().UiCam = &eye.AddComponent<engine::Camera>();
    eye.GetComponent<engine::Camera>()->isOrthographic = true;
    race::GameCoreManager::Instance().AthleteData.TrackedUnit = 4;
  }
  ~ActivityRaceScreensTest() override {
    core::Dialog<>::CloseAllDialogs();
    // The flow manager is a single instance, so an unfinished race would continue into the next
    // test.
    race::GameFlowManager::Instance().Dispose();
  }

  static race::GameFlowManager& GetFlow() { return race::GameFlowManager::Instance(); }
  static std::string Read(const engine::Component& at, std::string_view name) {
    return at.GetObject().Find(name)->GetComponent<engine::Text>()->GetText();
  }
  // Pushes a time trial that is open now. It never ends if `secondsLeft` is -1.
  static void SyncTrial(int id, int medals, std::int64_t secondsLeft = 3600) {
    // The key in the map is always 5, while the event has the id `id`. Code that confuses the two
    // therefore fails. The doubled braces become single ones in `fmt::format`. Only `registerEnd`
    // varies; with `secondsLeft` 0 it is the present server time, so the trial has just closed.
    net::ReceivePush("game.timing.race.new.sync",
                     fmt::format(R"({{"timingRaceMap": {{"5": {{"score": 58000, "claimCnt": {},
                         "matchInfo": {{"mapId": 201, "matchToken": "t1"}}, "basicInfo":
                         {{"activityId": {}, "lockState": 1, "activityPeriodInfo":
                         {{"end": -1, "registerEnd": {}}}}}}}}}}})",
                                 medals, id, GetEnd(secondsLeft)));
  }
  // `round` is the number of rounds already finished out of three, so 0 is a fresh relay. The
  // ranking has two entries, and athlete 9 has already run.
  static void SyncRelay(int round, const char* ticket = "t1") {
    net::ReceivePush(
        "game.relay.race.new.sync",
        fmt::format(R"({{"relayRaceMap": {{"1001": {{"relayRaceCnt": {}, "relayRaceLevelCnt": 3,
                        "usedAthlete": [9], "relayRaceRank": [{{"userId": "1", "score": 120}},
                        {{"userId": "2", "score": 100}}],
                        "matchInfo": {{"mapId": 102, "matchToken": "{}"}}, "basicInfo":
                        {{"activityId": 1001,
                        "activityPeriodInfo": {{"end": -1, "registerEnd": -1}}}}}}}}}})",
                    round, ticket));
  }
  // Keeps -1 as the mark for no end and turns other values into an absolute server time. The
  // 64-bit type also holds an end 3'000'000'000 seconds away, which is about 95 years.
  static std::int64_t GetEnd(std::int64_t secondsLeft) {
    return secondsLeft == -1 ? -1 : core::TimeKit::GetServerTime() + secondsLeft;
  }
  static void Arrive(int unit) {
    core::EventAthleteReachFinish event;
    event.FinishState.set_entitynumber(unit);
    core::Bus().Publish(event);
  }
};

TEST_F(ActivityRaceScreensTest, LinksOpenTimeTrialWithRanking) {
  core::ServiceContainer services;
  home::RedirectIntegrated::OnInit(services);
  const auto links = services.Resolve<ui::RedirectManager>();
  // No event has the id 77 here. The same link is followed twice: while the trials are locked it
  // explains this, and once one is open it leads to that one.
  progression::RdActivity unknown;
  unknown.ActivityId = 77;
  links->DoRedirect(ui::RedirectType::TimingRace, &unknown);
  EXPECT_FALSE(core::FindOpen<TimingRaceMainDialog>());
  EXPECT_TRUE(core::IsOpen<core::TipsDialog>()) << "must explain that the trial is locked";
  server::ChangePush(GetServerPlayer(), server::Events::TimingRaceSync, [](auto& trials) {
    for (auto& trial : *trials.mutable_timingracemap()) {
      trial.mutable_value()->mutable_basicinfo()->set_lockstate(1);
    }
  });
  Play(0.1);
  links->DoRedirect(ui::RedirectType::TimingRace, &unknown);
  auto* screen = core::FindOpen<TimingRaceMainDialog>();
  ASSERT_TRUE(screen);
  const auto getRows = [&] { return screen->GetComponentsInChildren<TimingRaceRankItem>(); };
  // The rows come from the server after the screen has opened, so the test has to wait for them.
  ASSERT_TRUE(PlayUntil([&] { return getRows().size() > 3; }));
  EXPECT_TRUE(getRows()[0]->GetObject().Find("usedAnimal")->IsActive());
  const std::string best = Read(*getRows()[0], "scoreText");
  // The times can be compared as text because they have the same form and width here, with the
  // minutes first. The best one must be under a minute.
  EXPECT_TRUE(best.starts_with("0'") && best < Read(*getRows()[1], "scoreText")) << best;

  // The ranking of another event is ignored. An invalid `Ext` only hides the athlete.
  const engine::Component& own = *screen->GetObject().Find("selfRank")->GetRect();
  // 5 is not the id of the event on the screen, so the player's own rank stays empty.
  net::ReceivePush("game.timing.race.rank.sync", R"({"activityId": 5, "selfInfo": {"rank": 3}})");
  EXPECT_EQ(Read(own, "rankText"), "--");
  net::ReceivePush("game.timing.race.rank.sync", R"({"activityId": 901, "page": 1, "selfInfo":
      {"rank": 86, "score": 83456, "userInfo": {"nickname": "Pip", "Ext": "{no"}}})");
  EXPECT_EQ(Read(own, "rankText"), "86");
  // The score is in milliseconds: 83456 is 1 minute, 23 seconds and 456 ms, cut to 45 hundredths.
  EXPECT_EQ(Read(own, "scoreText"), "1'23''45");
  EXPECT_FALSE(own.GetObject().Find("usedAnimal")->IsActive());

  auto& ranking = *screen->GetComponentInChildren<engine::ListView>();
  // Scrolls away from the top first. A list rebuilt by the new session would otherwise start at
  // row 0 and look correct.
  ranking.JumpTo(9);
  GetSession().Begin(true);
  Play(0.5);
  EXPECT_EQ(ranking.GetFirstVisible(), 9) << "must keep its place after a reconnect";
}

TEST_F(ActivityRaceScreensTest, LinksSkipLockedTimeTrials) {
  core::ServiceContainer services;
  home::RedirectIntegrated::OnInit(services);
  const auto links = services.Resolve<ui::RedirectManager>();
  progression::RdActivity locked;
  // Takes an event that the server has sent and that is still locked. Trial 77 is open, but a link
  // to a known locked event must not lead there instead.
  locked.ActivityId = Context::Services<TimingRaceManager>().DataDict.begin()->first;
  SyncTrial(77, 0);
  links->DoRedirect(ui::RedirectType::TimingRace, &locked);
  EXPECT_FALSE(core::IsOpen<TimingRaceMainDialog>());
  // A link may also be text. Without an id it must find the open trial by itself, and with an id
  // it opens that one.
  for (const std::string link : {"", R"({"ActivityId": 77})"}) {
    links->DoRedirect(ui::RedirectType::TimingRace, link);
    EXPECT_TRUE(core::IsOpen<TimingRaceMainDialog>()) << link;
    core::Close<TimingRaceMainDialog>();
  }
}

TEST_F(ActivityRaceScreensTest, MedalsAreCelebratedOnceAndTrialsExpire) {
  auto& trials = Context::Services<TimingRaceManager>();
  // Each pair has the medals pushed and the number then taken as seen. The first push gives 2.
  // With 3 medals the number stays 2, so one is left to celebrate. With 0 it must drop too, or
  // medals won later would be missed.
  const std::pair<int, int> seen[] = {{2, 2}, {3, 2}, {0, 0}};
  for (const auto& [medals, expected] : seen) {
    SyncTrial(7, medals);
    EXPECT_EQ(trials.LastClaimEd.at(7), expected);
  }
  trials.LastClaimEd.clear();  // as after a restart
  SyncTrial(7, 2);
  EXPECT_EQ(trials.LastClaimEd.at(7), 0)
      << "medals must count as new until the player has seen them";
  // 5 is only the key in the pushed map, and 7 is the id of the event.
  EXPECT_FALSE(trials.IsActivityIdExist(5)) << "must use the id of the event";
  EXPECT_TRUE(trials.IsActivityIdExist(901)) << "must keep events that the push does not contain";

  const struct {
    std::int64_t secondsLeft;
    bool hasStart, hasTime;
  } cases[] = {
      {3600, true, true}, {0, false, true}, {-1, true, false}, {3'000'000'000, true, false}};
  for (const auto& [secondsLeft, hasStart, hasTime] : cases) {
    SyncTrial(7, 3, secondsLeft);
    core::Open<TimingRaceMainDialog>(TimingRaceMainCtx{{}, 7});
    Play(0.1);
    const auto* const screen = core::FindOpen<TimingRaceMainDialog>();
    EXPECT_EQ(screen->GetObject().Find("btnObj")->IsActive(), hasStart) << secondsLeft;
    EXPECT_EQ(screen->GetObject().Find("timeDown")->GetParent()->IsActive(), hasTime);
    // Opening the screen is what marks the three medals as seen.
    EXPECT_EQ(trials.LastClaimEd.at(7), 3);
    core::Close<TimingRaceMainDialog>();
  }
}

TEST_F(ActivityRaceScreensTest, RewardOfNewMedalIsPresentedAlthoughPlayerLeaves) {
  net::ReceivePush("game.timing.race.new.sync",
                   R"({"timingRaceMap": {"5": {"claimCnt": 1, "basicInfo": {"activityId": 7},
                       "rewardRule": [{"level": 1, "changes": [{"itemId": 3420, "itemCnt": 1}]}]}}})");
  // Set by hand, because the first push of an event can count its medals as seen already. With 0
  // seen and 1 won, there is one medal to celebrate.
  Context::Services<TimingRaceManager>().LastClaimEd[7] = 0;
  core::Open<TimingRaceMainDialog>(TimingRaceMainCtx{{}, 7});
  Play(0.1);
  EXPECT_FALSE(core::IsOpen<economy::ResDetailDialog>());
  // The celebration is still running at this point. Closing the screen must bring its reward
  // forward, not drop it.
  core::Close<TimingRaceMainDialog>();
  Play(0.1);
  EXPECT_TRUE(core::IsOpen<economy::ResDetailDialog>());
}

TEST_F(ActivityRaceScreensTest, TimeTrialRunsFromSelectionToResult) {
  SyncTrial(7, 1);
  core::Open<TimingRaceMainDialog>(TimingRaceMainCtx{{}, 7});
  core::FindOpen<TimingRaceMainDialog>()->OnConfirm();
  EXPECT_FALSE(core::IsOpen<TimingRaceMainDialog>());
  auto* const choice = core::FindOpen<TimingRaceSelectDialog>();
  ASSERT_TRUE(choice);
  auto& panel = *choice->GetObject().GetComponentInChildren<AthleteSelectPanel>();
  // The trial closes while the player is still choosing an athlete, so the time must be checked
  // again on continuing.
  SyncTrial(7, 1, 0);
  panel.ContinueButtonClick();
  EXPECT_FALSE(GetFlow().GetGameData()) << "must not start an expired trial";
  SyncTrial(7, 1);
  panel.ContinueButtonClick();
  ASSERT_TRUE(GetFlow().GetGameData());
  // This is the count from before the race, with which the result can be compared.
  EXPECT_EQ(Context::Services<TimingRaceManager>().GetClaimCount(), 1);
  EXPECT_FALSE(panel.GetObject().IsActive());
  // After a cancelled match the player returns to the same choice, so the panel is only hidden
  // during the search, not destroyed.
  core::Bus().Publish(core::EventMatchCancel{});
  EXPECT_TRUE(panel.GetObject().IsActive());

  // No match has been found yet, so this result must not end the new race.
  net::ReceivePush("game.timing.race.finish", "{}");  // from a race that the player left
  net::ReceivePush("game.timing.race.match.result", std::string(Room) + "9}");
  const auto rule = std::make_shared<race::RoomRule>();
  // One condition for each medal, which gives the three medals read at the end.
  rule->SettlementCond.resize(3);
  GetFlow().GetGameData()->RoomRule = rule;
  // Stands in for joining the battle, as no battle server is running.
  GetFlow().GamePipeline->RoomInitialized = true;
  // A rival's finish must not open the result. Only that of unit 4 does.
  Arrive(2);
  EXPECT_FALSE(core::IsOpen<race::PveResultDialog>());
  Arrive(4);
  EXPECT_TRUE(core::IsOpen<race::PveResultDialog>());
  // 61050 ms are shown as 1'01''05. For the medals the keys count, not their values of 0: medal 1
  // is in both lists and therefore old, medal 2 only in the new list, and medal 3 in neither.
  net::ReceivePush("game.timing.race.finish",
                   R"({"commonPveFinishResp": {"battleTime": 61050, "bestRecord": {"minTime": 1}},
                       "activityChangeResp": {"newRecord": true, "oldStarStatus": {"1": 0},
                                              "newStarStatus": {"1": 0, "2": 0}}})");
  ASSERT_TRUE(PlayUntil([] { return core::IsOpen<TimingRaceCompleteDialog>(); }));
  auto* const result = core::FindOpen<TimingRaceCompleteDialog>();
  // The record appears later in the animation, so it is hidden now and visible after two seconds.
  EXPECT_FALSE(result->GetObject().Find("bestRecord")->IsActive());
  Play(2);
  EXPECT_EQ(Read(*result, "timeText"), "1'01''05");
  EXPECT_TRUE(result->GetObject().Find("newBestObj")->IsActive());
  EXPECT_TRUE(result->GetObject().Find("bestRecord")->IsActive());
  std::string medals;
  for (const auto* medal : result->GetComponentsInChildren<race::CompleteStarItem>())
    medals += medal->Vm.NewStar ? "new " : medal->Vm.StarEnable ? "old " : "none ";
  EXPECT_EQ(medals, "old new none ");
  result->ClickClose();
  // Closing the result must end the race and lead back to the event's screen.
  EXPECT_FALSE(GetFlow().GetGameData());
  EXPECT_TRUE(core::IsOpen<TimingRaceMainDialog>());
}

TEST_F(ActivityRaceScreensTest, OnlyTheLastRelayRoundShowsResult) {
  for (const int round : {1, 2}) {
    SyncRelay(round);
    core::Open<RelayRaceMainDialog>(RelayRaceMainCtx{{}, 1001});
    auto* const screen = core::FindOpen<RelayRaceMainDialog>();
    Play(0.1);
    // The screen shows the round to be run next: after one finished round it reads "(2/3)", after
    // two "(3/3)".
    EXPECT_EQ(Read(*screen, "progressText"), fmt::format("({}/3)", round + 1));
    EXPECT_FALSE(screen->GetObject().Find("rewardPanel")->IsActive());
    EXPECT_EQ(
        screen->GetObject().Find("rankList")->GetComponentsInChildren<RelayRaceRankItem>().size(),
        2u);
    core::Close<RelayRaceMainDialog>();

    auto& relays = Context::Services<RelayRaceManager>();
    // Starts directly with an empty choice, since the selection dialog is not the subject here.
    relays.StartGameReq(1001, *relays.GetRaceData(1001), {});
    net::ReceivePush("game.relay.race.match.result", std::string(Room) + "10}");
    GetFlow().GamePipeline->RoomInitialized = true;  // the player has joined
    Arrive(4);
    // Sends 145 points for the first pass and 290 for the second. The final screen must show 290
    // as sent, and not the sum of 435.
    net::ReceivePush("game.relay.race.finish",
                     fmt::format(R"({{"commonPveFinishResp": {{"score": {}}}}})", 145 * round));
    core::FindOpen<RelayRaceResultDialog>()->OnViewClick();
    auto* const result = core::FindOpen<RelayRaceCompleteDialog>();
    // With two rounds finished before it, this is the third and last. After the earlier round the
    // player goes straight back to the relay's screen.
    EXPECT_EQ(result != nullptr, round == 2);
    if (result) {
      EXPECT_EQ(Read(*result, "timeText"), "290 points");
      result->ClickClose();
    }
    EXPECT_TRUE(core::IsOpen<RelayRaceMainDialog>());
    core::Close<RelayRaceMainDialog>();
  }
}

// The server sends the next ticket before it counts the round.
TEST_F(ActivityRaceScreensTest, NextRelayTicketDoesNotAffectRunningRound) {
  SyncRelay(0);
  auto& relays = Context::Services<RelayRaceManager>();
  relays.StartGameReq(1001, *relays.GetRaceData(1001), {});
  // The finished rounds are still 0 in this push, and only the ticket is new.
  SyncRelay(0, "t2");
  const auto round = race::GameDataUtil::ToData<ActivityGameData>(GetFlow().GetGameData());
  // The round must keep the ticket it was started with, even though the manager has received
  // another.
  EXPECT_EQ(round->Ticket.MatchToken, "t1");
  net::ReceivePush("game.relay.race.match.result", std::string(Room) + "10}");
  GetFlow().GamePipeline->RoomInitialized = true;
  Arrive(4);
  // This is the first of three rounds. The medal data is present but empty, and its presence alone
  // must not open the final screen.
  net::ReceivePush("game.relay.race.finish",
                   R"({"commonPveFinishResp": {"score": 290}, "activityChangeResp": {}})");
  core::FindOpen<RelayRaceResultDialog>()->OnViewClick();
  EXPECT_FALSE(core::IsOpen<RelayRaceCompleteDialog>())
      << "must not show the medals before the last round";
}

TEST_F(ActivityRaceScreensTest, RelayNeedsAnAthleteForEachRound) {
  auto& roster = Context::Services<roster::Athlete>().AthleteInfoDict;
  // The relay has three rounds, so two athletes are one too few and three are just enough. Athlete
  // 9, already used, is not in this roster and takes none of them away.
  for (const int athletes : {2, 3}) {
    roster.clear();
    for (int id = 1; id <= athletes; ++id) roster[id] = std::make_shared<roster::AthleteInfo>();
    SyncRelay(0);
    core::Open<RelayRaceMainDialog>(RelayRaceMainCtx{{}, 1001});
    core::FindOpen<RelayRaceMainDialog>()->OnConfirm();
    EXPECT_EQ(core::IsOpen<core::TipsDialog>(), athletes < 3);
    EXPECT_EQ(core::IsOpen<RelayRaceSelectDialog>(), athletes == 3);
    core::Dialog<>::CloseAllDialogs();
  }
}

TEST_F(ActivityRaceScreensTest, FirstRaceStartsWithoutSelection) {
  // Goes straight to the match, so the result push below needs no dialog before it.
  NoviceRace::Start();
  net::ReceivePush("game.novice.match.result", std::string(Room) + "8}");
  GetFlow().GamePipeline->RoomInitialized = true;
  Arrive(2);  // the board opens as soon as any athlete has finished
  EXPECT_TRUE(core::IsOpen<PvpResultDialog>());
  // Results are stored by unit number. Key 4 is the player's own unit, which gives rank 3.
  net::ReceivePush("game.novice.finish", R"({"allRankResult": {"4": {"rank": 3}}})");
  core::FindOpen<PvpResultDialog>()->OnViewClick();
  auto* const result = core::FindOpen<NoviceCompleteDialog>();
  ASSERT_TRUE(result);
  EXPECT_EQ(Read(*result, "rankText"), "3");
  result->ClickClose();
  EXPECT_FALSE(GetFlow().GetGameData());
  // Unlike the other races, this one has no event screen to return to, so nothing may stay open.
  EXPECT_EQ(core::Dialog<>::CheckDialogShowingCount(), 0);
}

}  // namespace
}  // namespace racer::modes
