/*
 * Trophy races are tested here from the race button through matchmaking to the result and the
 * lobby, with the test in the role of the server. Push delivers messages, Refuse rejects a
 * request, Reconnect renews the connection, and TakeRequests shows what the game has sent. Much of
 * the work is deciding which race a late room, refusal or result belongs to, as this can only be
 * told from the order of events. GameFlowManager holds the running race and is shared by all
 * tests, so each one has to end with it disposed. The remaining tests cover rewards, rankings, the
 * league and the trophy stages.
 */
#include "core/dialog/common_msg_dialog.h"
#include "core/dialog/tips_dialog.h"
#include "core/events/launch_events.h"
#include "core/events/race_events.h"
#include "core/kits/time_kit.h"
#include "economy/collect/collector_manager.h"
#include "economy/resources/box_reward_item.h"
#include "engine/data/localisation.h"
#include "engine/data/templates.h"
#include "engine/scene/copy.h"
#include "engine/text/text.h"
#include "launch/flow/app_instance.h"
#include "modes/pvp/pvp_complete_dialog.h"
#include "modes/pvp/pvp_league_views.h"
#include "modes/pvp/pvp_manager.h"
#include "modes/pvp/pvp_select_dialog.h"
#include "modes/pvp/pvp_statistical_dialog.h"
#include "modes/selection/athlete_select_panel.h"
#include "net/ws/ws_client.h"
#include "progression/career_road/career_road_screens.h"
#include "progression/stages/stage_handler.h"
#include "race/athlete/athlete_runner.h"
#include "race/athlete/high_five_anim.h"
#include "race/flow/game_flow_manager.h"
#include "race/flow/match_dialogs.h"
#include "race/flow/race_results.h"
#include "race/units/game_core_manager.h"
#include "roster/model/anim_hero_anim.h"
#include "support/player_test.h"

namespace racer::modes {

using progression::StageHandler;

namespace {

using core::Context;
using core::Dialog;

// Offers two races. The requests in the tests below show that the first one is used, with token t1
// and map 102.
constexpr const char* Ticket = R"({"matchInfo": [
    {"matchToken": "t1", "mapId": 102, "scenesId": 5, "playType": 9, "tips": ["race_tip_1"]},
    {"matchToken": "t2", "mapId": 103}]})";

// Starts the app and makes unit 4 the player's own, which is why results in these tests give the
// player's rank under the key "4".
class PvpTest : public test::PlayerTest {
 protected:
  PvpTest() {
    engine::SceneObject::Create("app").AddComponent<launch::AppInstance>();
    race::GameCoreManager::Instance().AthleteData.TrackedUnit = 4;
  }
  // A race that is still searching would go on into the next test, since the flow is a singleton.
  ~PvpTest() override {
    Dialog<>::CloseAllDialogs();
    race::GameFlowManager::Instance().Dispose();
  }
  // Like TakeRequests, but returns the event names only.
  Requests TakeEvents(std::size_t count) {
    Requests events = TakeRequests(count);
    // A request is an event name, a space and its JSON. Without a space, find returns npos and the
    // whole text is kept.
    for (std::string& event : events) event = event.substr(0, event.find(' '));
    return events;
  }
  static PvPManager& GetPvp() { return Context::Services<PvPManager>(); }
};

// Runs the usual way into a race, then cancels it, and finally has the server refuse one. The
// selection must come back after the cancellation, and a refusal must be explained.
TEST_F(PvpTest, RaceButtonOpensSelectionThenStartsRace) {
  GetPvp().UseTicket();  // there is no ticket yet
  EXPECT_FALSE(core::IsOpen<PvpSelectDialog>());
  // The only athlete the player owns, so the selection offers it by itself and the request below
  // contains its id.
  Push("game.athlete.info.sync", R"({"athleteInfo": [{"id": 31}]})");
  Push("game.pvp.session.map.sync", Ticket);
  GetPvp().UseTicket();
  auto* const dialog = core::FindOpen<PvpSelectDialog>();
  ASSERT_TRUE(dialog);
  auto& panel = *dialog->GetObject().GetComponentInChildren<AthleteSelectPanel>();
  // Removes the request that opening the page has caused, so the counts below start from the
  // click.
  TakeRequests(1);
  panel.ContinueButtonClick();
  EXPECT_EQ(TakeRequests(2).back(),
            R"(pvp.match {"athleteIds":[31],"mapId":102,"scenesId":5,"matchToken":"t1"})");
  // The page is only hidden, so the same panel can return when matchmaking is canceled.
  EXPECT_FALSE(panel.GetObject().IsActive());
  race::GameFlowManager::Instance().GamePipeline->MatchReq->CancelMatch();
  core::Bus().Publish(core::EventMatchCancel{});
  // The second request reports that the selection page is open again.
  EXPECT_EQ(TakeRequests(2).front(),
            R"(pvp.match.cancel {"mapId":102,"scenesId":5,"matchToken":"t1"})");
  EXPECT_TRUE(panel.GetObject().IsActive());

  // With an item selected for the race.
  GetPvp().StartGameReq(*GetPvp().GetTicket(), {{122, 1}});
  // The count is expected as a quoted string, while the id is a plain number.
  EXPECT_NE(TakeRequests(2).back().find(R"("selectItems":[{"itemId":122,"itemCnt":"1"}])"),
            std::string::npos);
  Run(0.5);
  // A refusal may carry the name of the result message instead of the request. It still has to end
  // the search.
  Refuse("game.pvp.match.result");
  EXPECT_FALSE(race::GameFlowManager::Instance().GamePipeline);
  const auto* const toast = core::FindOpen<core::TipsDialog>();
  ASSERT_TRUE(toast);
  EXPECT_EQ(toast->GetComponentInChildren<engine::Text>()->GetText(),
            engine::Localise("tip_no_resource"));
}

// This test's server answers nothing, not even the cancellation.
TEST_F(PvpTest, RoomAfterCanceledMatchmakingGoesToNextOne) {
  const auto& flow = race::GameFlowManager::Instance();
  // Returns the room the game is heading for after the message, or an empty string if it has none.
  const auto push = [&](std::string_view room) {
    Push("game.pvp.match.result",
         fmt::format(R"({{"BattleUrl": "ws://127.0.0.1:1", "RoomId": "{}", "BattleType": 6}})",
                     room));
    const auto& detail = flow.GetGameData()->RoomDetail;
    return detail ? detail->RoomId : "";
  };
  Push("game.pvp.session.map.sync", Ticket);
  const auto search = [&] { GetPvp().StartGameReq(*GetPvp().GetTicket(), {}); };
  search();
  // The search has to last a while before the player cancels it.
  Run(6.1);
  core::FindOpen<race::CloudMatchDialog>()->OnCancelClick();
  EXPECT_FALSE(flow.GamePipeline);
  // Starts again while the cancellation is still unanswered. From now on, the next room may have
  // been meant for either search.
  search();
  EXPECT_EQ(push("r1"), "r1");
  // A second room replaces the first, so the game must not hold on to the one it was given
  // earlier.
  EXPECT_EQ(push("r2"), "r2");
  // That room may belong to the canceled matchmaking, so matchmaking goes on.
  flow.GamePipeline->OnClosed(4001);
  EXPECT_TRUE(flow.GamePipeline->IsMatching());
  EXPECT_EQ(push("r3"), "r3");
  EXPECT_EQ(push("r4"), "r4") << "the server may change the room until the race starts";
  // The doubt about the canceled search was used up by the first lost room. A second loss can only
  // concern the current search, so the player has to be told.
  flow.GamePipeline->OnClosed(4001);
  Run(3);
  EXPECT_TRUE(core::IsOpen<core::CommonMsgDialog>())
      << "must tell the player that the room is gone";
  // Even after the message, a new room is accepted, and the message has to go away by itself.
  EXPECT_EQ(push("r5"), "r5");
  Run(0.1);
  EXPECT_FALSE(core::IsOpen<core::CommonMsgDialog>()) << "must not cover the next race";
}

// After a reconnect, the game has requested matchmaking twice. The room of the first request is
// gone, and the connection has dropped again since the second one.
TEST_F(PvpTest, MatchmakingGoesOnAfterLostRoom) {
  const auto& flow = race::GameFlowManager::Instance();
  Push("game.pvp.session.map.sync", Ticket);
  GetPvp().StartGameReq(*GetPvp().GetTicket(), {});
  // The connection was renewed while the game was searching, so it asks for a race once more. Two
  // requests are now open, and each may bring a room.
  Reconnect();
  Push("game.pvp.match.result",
       R"({"BattleUrl": "ws://127.0.0.1:1", "RoomId": "r1", "BattleType": 6})");
  flow.GamePipeline->GameClient->Disconnect();  // as if the room did not answer
  Run(6.1);
  Reconnect();
  // Takes all requests so far, so the next check sees only those caused by the lost room.
  TakeRequests(5);
  flow.GamePipeline->OnClosed(4001);
  // The lost room belonged to the first request and the second may have been lost with the
  // connection, so the game must ask again.
  EXPECT_EQ(TakeEvents(2), (Requests{"report.send.matching.start", "pvp.match"}));
  core::FindOpen<race::CloudMatchDialog>()->HandleBackEvent();
  ASSERT_TRUE(flow.GamePipeline) << "the cancel button must not relaunch the game any more";

  // This time, the server may still report the room of the current request.
  Push("game.pvp.match.result",
       R"({"BattleUrl": "ws://127.0.0.1:1", "RoomId": "r2", "BattleType": 6})");
  TakeRequests(1);
  // The game's main connection is lost before the room closes, so a new request could not be sent
  // now anyway.
  net::WsClient::Instance().EventConnectionLost.Raise();
  flow.GamePipeline->OnClosed(4001);
  // An unrelated request that serves as a marker. If the lost room had caused a request, that one
  // would be found first.
  net::WsClient::Instance().SendEvent("mail.del.all");
  EXPECT_EQ(TakeEvents(1), Requests{"mail.del.all"}) << "must not request a second room";
  // The offer changes while the game waits. When the state arrives, the search must continue with
  // the new token, since t1 is no longer on offer.
  Push("game.pvp.session.map.sync", R"({"matchInfo": [{"matchToken": "t3"}]})");
  core::Bus().Publish(core::EventStateReceived{});
  EXPECT_TRUE(TakeRequests(2).back().ends_with(R"("matchToken":"t3"})"))
      << "must use the new offer";
}

// A room that accepts the connection but sends nothing must not trap the player. The cancel button
// has to end the race here, unlike in the test above.
TEST_F(PvpTest, PlayerCanLeaveSilentRoomAfterReconnect) {
  const auto& flow = race::GameFlowManager::Instance();
  Push("game.pvp.session.map.sync", Ticket);
  GetPvp().StartGameReq(*GetPvp().GetTicket(), {});
  Push("game.pvp.match.result",
       R"({"BattleUrl": "ws://127.0.0.1:1", "RoomId": "r1", "BattleType": 6})");
  flow.GamePipeline->GameClient->Disconnect();
  flow.GamePipeline->OnClosed(1006);  // at once, because a busy machine reports it late
  Run(3);
  EXPECT_TRUE(core::IsOpen<core::CommonMsgDialog>());
  // Claims that the connection is back, although no room data follows. This has to remove the
  // message but must not count as having joined.
  flow.GamePipeline->OnConnected();
  // Long enough for the game to notice that the room stays silent.
  Run(7);
  EXPECT_FALSE(core::IsOpen<core::CommonMsgDialog>());
  core::FindOpen<race::CloudMatchDialog>()->HandleBackEvent();
  EXPECT_FALSE(flow.GamePipeline);
}

// Refusing a cancellation still answers it. After that, no doubt remains about the first search,
// so the next refusal belongs to the second one and has to end it.
TEST_F(PvpTest, RefusalAfterCanceledMatchmakingGoesToNextOne) {
  const auto& flow = race::GameFlowManager::Instance();
  Push("game.pvp.session.map.sync", Ticket);
  for (int i = 0; i < 2; ++i) {
    GetPvp().StartGameReq(*GetPvp().GetTicket(), {});
    Run(6.1);
    auto* const search = core::FindOpen<race::CloudMatchDialog>();
    ASSERT_TRUE(search);
    // The second search is left running, because the refusal after the loop is meant for it.
    if (i > 0) break;
    search->OnCancelClick();
    Refuse("pvp.match.cancel");
    EXPECT_FALSE(flow.Restore.IsCancellationPending())
        << "the server has received the cancellation";
  }
  ASSERT_TRUE(flow.GamePipeline);
  Refuse("pvp.match");
  EXPECT_FALSE(flow.GamePipeline);
}

// Shows both result dialogs for a restored race and ignores the result of another room. The
// statistics come first and the rewards second, and leaving the second ends the race.
TEST_F(PvpTest, ShowsOnlyResultsOfThisRace) {
  Push("game.pvp.battle.sync",
       R"({"BattleUrl": "ws://127.0.0.1:1", "RoomId": "r7", "BattleType": 6})");
  auto& flow = race::GameFlowManager::Instance();
  ASSERT_TRUE(flow.Restore.CanRestore());
  flow.Restore.DoRestore();
  EXPECT_EQ(flow.GetGameData()->RoomDetail->RoomId, "r7");
  flow.GamePipeline->MatchReq->CancelMatch();
  flow.GamePipeline->RoomInitialized = true;  // the player has joined
  // Nothing answers at this address. Disconnecting at once keeps the time of a failed attempt out
  // of the test.
  flow.GamePipeline->GameClient->Disconnect();

  // Names room r6 while the player is in r7, so nothing may open.
  Push("game.pvp.finish", R"({"pvpFinish": {"RoomSeat": "r6"}})");
  EXPECT_FALSE(core::IsOpen<PvpStatisticalDialog>());
  // 64820 ms are 1 minute, 4 seconds and 82 hundredths, shown as 1'04''82. The pace 1234 is shown
  // divided by 100. The rank comes from the entry of unit 4, the tracked one.
  Push("game.pvp.finish", R"({
       "BattleStatistical": {"currentPace": 1234, "paceIsEffect": 1},
       "pvpFinish": {"RoomSeat": "r7", "battleTime": 64820, "allRankResult": {"4": {"rank": 2}},
                     "changes": [{"itemId": 601, "itemCnt": 24}, {"itemId": 1001, "itemCnt": 3}],
                     "finishRwdSource": [{"nameKey": "rwd_rank", "descKey": "rwd_rank_desc",
                                          "rwdInfo": {"itemId": 1001, "itemCnt": 3}}]}})");
  // The statistics must be alone on the screen. The rewards wait until the player has left them.
  EXPECT_EQ(Dialog<>::CheckDialogShowingCount(), 1);
  auto* first = core::FindOpen<PvpStatisticalDialog>();
  ASSERT_TRUE(first);
  const auto read = [](const Dialog<>& dialog, const char* name) {
    return dialog.GetObject().Find(name)->GetComponent<engine::Text>()->GetText();
  };
  EXPECT_EQ(read(*first, "timeText"), "1'04''82");
  EXPECT_EQ(read(*first, "rankText"), "2");
  EXPECT_EQ(read(*first, "speed"), "12.34");
  // The message has no earlier pace, so a placeholder must appear instead of a zero.
  EXPECT_EQ(read(*first, "historySpeed"), "--");
  first->HandleBackEvent();  // too early: the numbers are still counting up
  ASSERT_TRUE(core::IsOpen<PvpStatisticalDialog>());
  Run(1.2);
  first->HandleBackEvent();

  auto* second = core::FindOpen<PvpCompleteDialog>();
  ASSERT_TRUE(second);
  Run(2);
  // Of the two changes, one becomes a reward box. The three of item 1001 appear in the star count
  // instead.
  EXPECT_EQ(second->GetComponentsInChildren<economy::BoxRewardItem>().size(), 1u);
  EXPECT_EQ(read(*second, "starCountText"), "x3");
  EXPECT_EQ(read(*second, "timeText"), "1'04''82");
  second->HandleBackEvent();
  EXPECT_FALSE(flow.GamePipeline);  // back in the lobby
}

// Rooms are reused, and only trophy races have to name the reported room in their result.
TEST_F(PvpTest, ResultEndsOnlyItsOwnRace) {
  // Tells when the game may accept a result: not at all, only once the race is known to be over,
  // or immediately.
  enum End { Never, WhenItIsOver, AtOnce };
  struct Case {
    const char *mode, *room, *finish, *result;
    End end;
  };
  // The last two results are equal except for the order of their ranks. A repeated result has to
  // be recognized in spite of that, so comparing the texts would not do.
  constexpr const char *OfRoom1 = R"({"pvpFinish": {"RoomSeat": "r1"}})",
                       *OfRoom2 = R"({"pvpFinish": {"RoomSeat": "r2"}})",
                       *OfSeat5 = R"({"pvpFinish": {"RoomSeat": "seat 5", "allRankResult": {
                                      "1": {"rank": 2}, "2": {"rank": 1}}}})",
                       *OfSeat5Again = R"({"pvpFinish": {"RoomSeat": "seat 5", "allRankResult": {
                                           "2": {"rank": 1}, "1": {"rank": 2}}}})";
  // The order of the rows matters, because the game remembers the results it has accepted. The
  // same result for r1 is taken at once the first time. The second time it has to wait, since it
  // may be the old one sent again. In the last row, a result that was already used for r3 must not
  // end the race in r4.
  const Case cases[] = {{"pvp", "r1", "timing.race", "{}", Never},
                        {"pvp", "r1", "arena", OfRoom1, Never},
                        {"pvp", "r1", "pvp", OfRoom2, Never},
                        {"arena", "r3", "arena", OfRoom1, Never},  // the late result of r1
                        {"pvp", "r1", "pvp", "{}", AtOnce},
                        {"pvp", "r1", "pvp", OfRoom1, AtOnce},
                        {"pvp", "r1", "pvp", OfRoom1, WhenItIsOver},  // may be the earlier race's
                        {"arena", "r3", "arena", OfSeat5, WhenItIsOver},
                        {"arena", "r4", "arena", OfSeat5Again, Never}};
  auto& flow = race::GameFlowManager::Instance();
  for (const Case& c : cases) {
    SCOPED_TRACE(fmt::format("{} in {}, {} {}", c.mode, c.room, c.finish, c.result));
    // Each mode has its own message for the room and for the result, so the mode is part of the
    // event name.
    Push(fmt::format("game.{}.battle.sync", c.mode),
         fmt::format(R"({{"BattleUrl": "ws://127.0.0.1:1", "RoomId": "{}"}})", c.room));
    flow.Restore.DoRestore();
    flow.GamePipeline->RoomInitialized = true;
    flow.GamePipeline->GameClient->Disconnect();  // so the game can't see the race running
    Push(fmt::format("game.{}.finish", c.finish), c.result);
    Run(0.1);
    // Only a result that is beyond doubt counts while the race may still be running.
    EXPECT_EQ(flow.ReceivedFinishResult(), c.end == AtOnce);
    // Ends the race from the game's side. The wait after it gives the game time to give up on a
    // better result and accept the one it has held back.
    flow.GamePipeline->DisconnectServer();
    Run(5.2);
    EXPECT_EQ(flow.ReceivedFinishResult(), c.end != Never);
    // Leaves the race completely, so the next row starts from the lobby and only the remembered
    // results carry over.
    flow.QuitToHome();
    Run(0.5);
  }
}

// The server resends the result of the last race in that room before it sends the new one.
TEST_F(PvpTest, ResentOldResultDoesNotReplaceNewOne) {
  auto& flow = race::GameFlowManager::Instance();
  const auto push = [&](int time) {
    Push("game.pvp.finish",
         fmt::format(R"({{"pvpFinish": {{"RoomSeat": "r1", "battleTime": {}}}}})", time));
  };
  // Two races in the same room, told apart only by their times. In the second, the old 61 arrives
  // first and must give way to 62.
  for (const int time : {61, 62}) {
    Push("game.pvp.battle.sync", R"({"BattleUrl": "ws://127.0.0.1:1", "RoomId": "r1"})");
    flow.Restore.DoRestore();
    flow.GamePipeline->RoomInitialized = true;
    // The race is already over when the results arrive, which is when a doubtful result could be
    // accepted.
    flow.GamePipeline->DisconnectServer();
    if (time == 62) push(61);
    // Leaves a moment between the two results. The game must not settle for the old one during
    // this time.
    Run(1);
    push(time);
    ASSERT_TRUE(flow.ReceivedFinishResult());
    EXPECT_EQ(flow.GetGameData()->FinishResult->BattleTime, time);
    flow.QuitToHome();
    Run(0.5);
  }
}

// The result does not say which entry is the player's. The game has to remember the unit from
// joining the room, here 6, so the rank is 2. The fixture's tracked unit 4 would give 1.
TEST_F(PvpTest, ResultWithoutUserShowsRankInLobby) {
  race::RaceResults::OnRoomFound("r9");
  race::RaceResults::OnRoomJoined("r9", 6);
  Push("game.pvp.finish", R"({"pvpFinish": {"RoomSeat": "r9", "allRankResult": {
       "4": {"rank": 1}, "6": {"rank": 2}}}})");
  Context::Services<race::RaceResults>().ShowUnseen();
  auto* const result = core::FindOpen<PvpCompleteDialog>();
  ASSERT_TRUE(result);
  EXPECT_EQ(result->GetObject().Find("rankText")->GetComponent<engine::Text>()->GetText(), "2");
}

// Rooms are reused, and the game may have missed that another race was found.
TEST_F(PvpTest, ResultOfAbandonedRaceIsNotShown) {
  for (const bool isLeft : {true, false}) {
    race::RaceResults::OnRoomFound("r3");
    // Leaving a race discards its result, but having seen one does not: the next result for that
    // room may come from a race the game has not heard of. The case without a dialog runs first,
    // because nothing closes the dialog between the rounds.
    isLeft ? race::RaceResults::OnRaceLeft("r3") : race::RaceResults::OnResultSeen("r3");
    // The bool adds 1, so the times are 62 and then 61. With equal times, the second result would
    // look like the first one sent again.
    Push("game.pvp.finish", fmt::format(R"({{"pvpFinish": {{"RoomSeat": "r3", "battleTime": {},
         "allRankResult": {{"6": {{"rank": 2}}}}}}}})",
                                        61 + isLeft));
    Context::Services<race::RaceResults>().ShowUnseen();
    EXPECT_EQ(core::IsOpen<PvpCompleteDialog>(), !isLeft);
  }
}

// The third place still counts as a win and the fourth as a loss. Only the player's own athlete
// may react, and the offer ends when the player continues.
TEST_F(PvpTest, AthleteOffersHighFiveOnlyAfterWin) {
  auto& units = race::GameCoreManager::Instance().AthleteData;
  engine::SceneObject& stage = engine::SceneObject::Create("stage");
  std::uint32_t loads = 0;
  race::AthleteUnitFullData& unit = units.Units[4];
  response::AthleteInfo athlete;
  athlete.set_athletemodelid(2102);
  // The model is handed over by the callback once it has loaded. The frames that follow give it
  // time for this, since the loop uses it without a check.
  race::AthleteRunner::Create(athlete, engine::LoadTicket(stage, loads),
                              [&](race::AthleteRunner& made) { unit.Model = &made; });
  RunFrames(2);
  for (const auto& [rank, state] : {std::pair(3, "HighFiveA"), std::pair(4, "Lose")}) {
    auto result = std::make_shared<PvPFinishResult>();
    result->AllRankResult[4].set_rank(rank);
    core::OpenOnce<PvpStatisticalDialog>(PvpStatisticalCtx{{}, result, {}});
    // The new data does not carry the player's unit id yet, so the event looks like another
    // athlete's finish and the animation must stay idle.
    unit.Data = std::make_shared<race::AthleteUnitData>();
    core::Bus().Publish(race::EventUnitFinishAnimEnd{unit});
    Run(0.2);
    EXPECT_EQ(unit.Model->anim->GetAnimator().GetState()->name, "Idle");
    unit.Data->UnitId = 4;
    core::Bus().Publish(race::EventUnitFinishAnimEnd{unit});
    Run(0.2);
    EXPECT_EQ(unit.Model->anim->GetAnimator().GetState()->name, state);
    dynamic_cast<PvpStatisticalDialog*>(core::FindOpen<PvpStatisticalDialog>())->OnContinue();
    EXPECT_FALSE(unit.Model->GetComponent<race::HighFiveAnim>());
    // The same model is used for the next rank, which also expects to begin in the idle state.
    unit.Model->anim->Idle();
    Run(0.3);
  }
}

// What the lobby shows after a race.
std::string shown;

// Stands in for the lobby's counters and notes each gain in the shared text, so the test can
// compare what was shown and in which order.
struct Counter : engine::Tracked, economy::ICollectUIUpdater {
  engine::Vector3 GetPosition() const override { return {}; }
  void SetUpdateOriginValue(std::int64_t) override { shown += "gain "; }
};

// Rewards fly to their counters, but reaching a new stage opens the career road instead. Each
// change is shown once, and a second call must show nothing.
TEST_F(PvpTest, LobbyShowsRaceRewardsOnce) {
  Counter counter;
  economy::CollectorManager::Instance().DefaultUpdater = &counter;
  // The trophies are the total after the race. The first row goes from 15 to 45 and stays within
  // the stage, so trophies and coins both fly. The second goes from 36 to 60 and crosses 50. The
  // third drops from 60 to 40, which is no reason for the road. In the last row only the coins
  // have changed.
  const struct {
    int trophies, change;
    const char* expected;
  } races[] = {{45, 30, "gain gain "},  // within the first stage, which ends at 50
               {60, 24, "road "},
               {40, -20, "gain gain "},
               {60, 0, "gain "}};
  for (const auto& one : races) {
    Push("game.pvp.sync", fmt::format(R"({{"trophy": {}}})", one.trophies));
    // The comma belongs to the optional entry, so the list remains valid JSON when there is no
    // trophy change.
    const std::string trophy =
        one.change ? fmt::format(R"({{"itemId": 601, "itemCnt": {}}},)", one.change) : "";
    Push("game.pvp.finish", fmt::format(R"({{"pvpFinish": {{"changes": [{}
         {{"itemId": 201, "itemCnt": 5}}]}}}})",
                                        trophy));
    GetPvp().ShowChange();
    if (core::IsOpen<progression::CareerRoadDialog>()) shown += "road ";
    core::Close<progression::CareerRoadDialog>();
    // Reads the text and empties it in one step, so the second call starts from nothing.
    EXPECT_EQ(std::exchange(shown, {}), one.expected) << one.trophies;
    GetPvp().ShowChange();
    EXPECT_EQ(shown, "");
  }
  // The lobby shows a new stage even if the game has missed the result of the race, but not a stage
  // that was reached on another device.
  for (const auto& [hasRaced, trophies] : {std::pair(true, 400), {false, 800}}) {
    // Having started a race is what lets the game attribute the higher stage to this device.
    if (hasRaced) GetPvp().StartGameReq({}, {});
    Push("game.pvp.sync", fmt::format(R"({{"trophy": {}}})", trophies));
    GetPvp().ShowChange();
    EXPECT_EQ(core::IsOpen<progression::CareerRoadDialog>(), hasRaced);
    core::Close<progression::CareerRoadDialog>();
  }
  Push("game.pvp.finish", R"({"pvpFinish": {"changes": [{"itemId": 601, "itemCnt": 30}]}})");
  // Starting another race makes the unseen rewards of the previous one outdated.
  GetPvp().StartGameReq({}, {});
  GetPvp().ShowChange();
  EXPECT_EQ(shown, "") << "must ignore the race before the last";
}

// Keeps only the number of the last page, which is enough to see which messages arrive.
struct Pages : engine::Tracked {
  void OnPage(const pb::PvpRankResp& page) { last = page.page(); }
  int last = 0;
};

// Records arrive in several parts that have to be merged by id, and a single change replaces one
// entry. The two kinds of ranking must reach separate listeners.
TEST_F(PvpTest, BestRecordsMergeAndRankingPagesArrive) {
  Push("game.best.record.sync", R"({"bestRecordMap": {"3": {"id": 3, "minTime": 50}}})");
  Push("game.best.record.sync", R"({"bestRecordMap": {"5": {"id": 5, "minTime": 60}}})");
  Push("game.best.record.change", R"({"id": 5, "minTime": 55})");
  EXPECT_EQ(GetPvp().PvpBestRecord.size(), 2u);
  EXPECT_EQ(GetPvp().PvpBestRecord.at(5).mintime(), 55);
  Pages pages;
  GetPvp().Listener.PvpRank += engine::Bind<&Pages::OnPage>(&pages);
  Push("game.pvp.rank.sync", R"({"page": 2})");
  Push("game.pvp.stage.rank.sync", R"({"page": 3})");
  // Page 3 was of the stage ranking, which this listener has not subscribed to.
  EXPECT_EQ(pages.last, 2);
  Push("game.pvp.league.sync", R"({"nowPid": 4, "isJoin": 2, "selfRank": 9, "rankRwds":
       [{"interval": {"start": 1, "end": -1}, "rwds": [{"itemId": 201, "itemCnt": 3}]}]})");
  // An isJoin of 2 does not mean that the player has joined, so the number must not be turned into
  // a bool directly.
  EXPECT_FALSE(GetPvp().League.Data.IsJoin);
  EXPECT_EQ(GetPvp().League.Data.LeagueRewards.size(), 1u);
}

// An end of -1 stands for a league without one and hides the countdown. 0 is an ordinary time in
// the past and keeps it visible.
TEST_F(PvpTest, LeagueWithoutEndShowsNoCountdown) {
  for (const int end : {-1, 0}) {
    Push(
        "game.pvp.league.sync",
        fmt::format(R"({{"nowPid": 4, "isJoin": 1, "activityTime": {{"registerEnd": {}}}}})", end));
    core::OpenOnce<PvpLeagueRankDialog>();
    RunFrames(2);
    const auto* const dialog = core::FindOpen<PvpLeagueRankDialog>();
    EXPECT_EQ(dialog->GetObject().Find("timeDown")->IsActive(), end == 0);
  }
}

// When the lobby reloads, the old one is destroyed shortly after the new one has opened.
TEST_F(PvpTest, LeagueCountdownContinuesInNewLobby) {
  // The league began 100 s ago and ends in 50 s, so the countdown has to be running.
  const std::int32_t now = core::TimeKit::GetServerTime();
  Push("game.pvp.league.sync",
       fmt::format(R"({{"nowPid": 4, "activityTime": {{"registerStart": {}, "registerEnd": {}}}}})",
                   now - 100, now + 50));
  // Builds an entry from its template, as a lobby does, and returns a reference to its object.
  const auto open = [] {
    auto& entry = engine::Instantiate(*engine::FindTemplate<PvpLeagueEntry>("home/league_entry"));
    entry.Setup();
    return engine::Ref(&entry.GetObject());
  };
  const auto before = open(), lobby = open();
  // Destroyed after the new entry was set up. If removing the old one also stopped the new one's
  // countdown, its text would freeze.
  engine::Destroy(before);
  const auto& time = *lobby->Find("timeText")->GetComponent<engine::Text>();
  const std::string shown = time.GetText();
  // Enough frames for the displayed time to change at least once.
  RunFrames(150);
  EXPECT_NE(time.GetText(), shown);
}

TEST(StageTest, TrophiesDetermineTheStage) {
  // 49 and 50 are the two sides of the first border. The highest stage has no upper end, and a
  // negative count gives 0, which is not a stage.
  const std::pair<int, int> stages[] = {{0, 1}, {49, 1}, {50, 2}, {1000000, 15}, {-1, 0}};
  for (const auto& [trophy, stage] : stages) EXPECT_EQ(StageHandler::CalStage(trophy), stage);
  // Numbers outside the range give the nearest existing stage, so callers get a configuration even
  // for stage 0.
  EXPECT_EQ(StageHandler::ConfigByStage(0).Stage, 1);
  EXPECT_EQ(StageHandler::ConfigByStage(99).Stage, 15);
  EXPECT_TRUE(StageHandler::StagePromotion(40, 60));
  EXPECT_FALSE(StageHandler::StagePromotion(60, 40));
  const net::StageCfg& second = StageHandler::ConfigByStage(2);
  EXPECT_TRUE(progression::StageDisplayHandler::GetStageName(second).ends_with(" II"));
  // The icon's number is one lower than the stage's, so the second stage uses stage_1.
  EXPECT_EQ(progression::StageDisplayHandler::StageIconAddress(
                second, progression::StageDisplayMode::outline),
            "stage_1_outline");
}

}  // namespace
}  // namespace racer::modes
