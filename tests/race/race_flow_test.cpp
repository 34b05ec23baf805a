/*
 * Drives the race flow from matchmaking to the result with test doubles for the pipeline's views,
 * the match request and the connection. These write to one shared journal, and taking it empties
 * it, so each comparison covers what happened since the last one. A typical test begins a race,
 * feeds the pipeline connection events or a result, advances engine time and presses dialog
 * buttons. Other tests run the battle client against a scripted server, or check room data,
 * countdowns and the reading of results.
 */
#include "core/dialog/common_msg_dialog.h"
#include "core/events/event_bus.h"
#include "core/events/race_events.h"
#include "core/platform/reg.h"
#include "engine/data/localisation.h"
#include "engine/data/templates.h"
#include "engine/scene/copy.h"
#include "engine/text/text.h"
#include "launch/flow/app_flow_manager.h"
#include "launch/flow/app_instance.h"
#include "proto/battle_request.pb.h"
#include "proto/message.pb.h"
#include "proto/message_json.h"
#include "race/flow/game_flow_manager.h"
#include "race/flow/racing_event_manager.h"
#include "race/hud_race.h"
#include "race/room/battle_client.h"
#include "race/room/battle_events.h"
#include "race/room/battle_room_manager.h"
#include "race/units/game_core_manager.h"
#include "support/engine_test.h"
#include "support/scripted_server.h"
#include "ui/widgets/animated_button.h"

namespace racer::race {
namespace {

using engine::Bind;
using Journal = std::vector<std::string>;

// What happens to a race, in order.
Journal journal;
// Hands over the entries and leaves an empty journal behind, so a call whose result is ignored
// just clears it.
Journal TakeJournal() { return std::exchange(journal, {}); }

struct TestMatchReq : IMatchReq {
  void StartMatch() override { journal.push_back("match"); }
  void CancelMatch() override { journal.push_back("cancel match"); }
  void Dispose() override {}
};

// Replaces only the steps that would load scenes or open views. Timeouts, dialogs and reconnecting
// are inherited from GamePipeline and are what the tests exercise.
struct TestPipeline : GamePipeline {
  std::unique_ptr<IMatchReq> CreateMatchReq() override { return std::make_unique<TestMatchReq>(); }
  void LoadHomeScene() override { journal.push_back("home"); }
  void ShowFinishView() override { journal.push_back("finish view"); }
  void HideFinishView() override { journal.push_back("hide finish view"); }
  void DoResultViewShow() override {
    journal.push_back("result view");
    // Thrown after the entry is written, so the journal shows the attempt before whatever the flow
    // does to recover.
    if (isResultBroken) throw std::runtime_error("no such cup");
  }
  bool isResultBroken = false;
};

// Reports nothing back by itself. Tests play the network's part by calling OnConnected, OnClosed
// and OnReceiveEvent on the pipeline.
struct TestClient : IGameClient {
  void StartConnection(const std::string& url, const std::string& roomId) override {
    journal.push_back("connect " + url + " " + roomId);
  }
  void OnUpdate() override {}
  void ManualConnect() override { journal.push_back("connect again"); }
  bool IsReconnecting() const override { return false; }
  void Disconnect() override { journal.push_back("disconnect"); }
  void SendMessage(const std::string& eventName, const std::string&) override {
    journal.push_back("send " + eventName);
  }
  void SendReliableMessage(const std::string&, const std::string&) override {}
};

// Lets tests write messages as JSON and pass them on in the binary form that the receivers parse.
template <class Message>
std::string Bytes(const char* json) {
  Message message;
  FromJson(json, message);
  return message.SerializeAsString();
}

class RaceFlowTest : public test::EngineTest {
 protected:
  RaceFlowTest() {
    engine::SceneObject& app = engine::SceneObject::Create("app");
    app.AddComponent<core::EventBusObj>().MyEventBus = &app.AddComponent<core::EngineEventBus>();
    app.AddComponent<launch::AppInstance>();
    core::Bus().Subscribe<core::EventReLaunch>(Bind<&RaceFlowTest::OnReLaunch>());
  }
  // The journal is cleared last, because disposing of the race and closing dialogs can still add
  // entries that would leak into the next test.
  ~RaceFlowTest() override {
    GameFlowManager::Instance().Dispose();
    core::Dialog<>::ClearAllDialogs();
    TakeJournal();
  }
  static void OnReLaunch(const core::EventReLaunch&) { journal.push_back("relaunch"); }

  TestPipeline& Begin() {
    const auto pipeline = std::make_shared<TestPipeline>();
    GameFlowManager::Instance().Init(pipeline, std::make_shared<GameData>());
    // Assigned after Init, and the journal is cleared next, so a test starts without entries from
    // setup or from a race begun earlier in a loop. The returned reference is valid only while
    // GameFlowManager keeps the pipeline, as the local pointer ends here.
    pipeline->GameClient = std::make_unique<TestClient>();
    TakeJournal();
    return *pipeline;
  }
  // Starts a race and connects to its room, "r1".
  TestPipeline& BeginInRoom() {
    TestPipeline& pipeline = Begin();
    GameFlowManager::Instance().ConnectServer(
        std::make_shared<RoomDetail>(RoomDetail{6, "ws://127.0.0.1:1", "r1"}));
    // Checks the connection and also removes its entry, so tests that begin here start with an
    // empty journal.
    EXPECT_EQ(TakeJournal(), Journal{"connect ws://127.0.0.1:1 r1"});
    return pipeline;
  }
  // RoomSeat names the room a result belongs to. The flow ignores results of other rooms.
  static std::shared_ptr<FinishResult> ResultOf(const std::string& room) {
    auto result = std::make_shared<FinishResult>();
    result->RoomSeat = room;
    return result;
  }

  // Null if no such dialog is showing, and also if the one found has another type.
  static core::CommonMsgDialog* GetMessageDialog() {
    return dynamic_cast<core::CommonMsgDialog*>(
        core::Dialog<>::GetShowingDialog("CommonMsgDialog"));
  }
  static void Press(bool positive) {
    core::CommonMsgDialog* box = GetMessageDialog();
    // Leaves only this helper when it fails: the test is marked as failed but continues after
    // Press.
    ASSERT_TRUE(box);
    positive ? box->OnPositiveBtnClick() : box->OnNegativeBtnClick();
  }
};

TEST_F(RaceFlowTest, OffersToLeaveIfServerDoesNotAnswer) {
  Begin();
  GameFlowManager::Instance().GameStart();
  // The dialog is due after about six seconds: absent at 5.9, present at 6.1. Choosing to wait
  // requests a match again and restarts the wait, so the second dialog needs another 6.1 seconds.
  Run(5.9);
  EXPECT_FALSE(GetMessageDialog());
  Run(0.2);
  Press(true);
  EXPECT_FALSE(GetMessageDialog());
  Run(6.1);
  Press(false);
  EXPECT_EQ(TakeJournal(), (Journal{"match", "match", "cancel match", "disconnect"}));
  EXPECT_FALSE(GameFlowManager::Instance().GamePipeline);

  GameFlowManager::Instance().Dispose();  // also forgets the canceled matchmaking
  TestPipeline& pipeline = Begin();
  GameFlowManager::Instance().GameStart();
  Run(6.1);
  ASSERT_TRUE(GetMessageDialog());
  // The match arrives while the dialog is still open. It must close the dialog and connect,
  // without a press.
  pipeline.MatchReq->OnMatchSuccess(
      std::make_shared<RoomDetail>(RoomDetail{6, "ws://127.0.0.1:1", "r2"}));
  EXPECT_FALSE(GetMessageDialog());
  EXPECT_TRUE(GameFlowManager::Instance().InProgress());
  // The same wait now applies to the connection. Waiting on connects again, and giving up ends in
  // a relaunch, with no match left to cancel.
  for (const bool waitsOn : {true, false}) {
    Run(6.1);
    Press(waitsOn);
  }
  EXPECT_EQ(TakeJournal(), (Journal{"match", "connect ws://127.0.0.1:1 r2", "connect again",
                                    "disconnect", "disconnect", "relaunch"}));
}

TEST_F(RaceFlowTest, MatchmakingAndFoundRacesNeverTimeOut) {
  constexpr double Long = 300;
  const TestPipeline& pipeline = Begin();
  GameFlowManager::Instance().GameStart();
  // Nobody presses a button in this time. The dialog that the test above sees after six seconds
  // must not cancel or repeat the request by itself, so the journal still has a single "match"
  // when the room is found.
  Run(Long);
  pipeline.MatchReq->OnMatchSuccess(
      std::make_shared<RoomDetail>(RoomDetail{6, "ws://127.0.0.1:1", "r2"}));
  Run(Long);
  EXPECT_EQ(TakeJournal(), (Journal{"match", "connect ws://127.0.0.1:1 r2"}));
  EXPECT_TRUE(GameFlowManager::Instance().InProgress());
}

TEST_F(RaceFlowTest, ReconnectsSilentlyUnlessItTakesLong) {
  TestPipeline& pipeline = BeginInRoom();
  pipeline.RoomInitialized = true;
  // Returns how many attempts were made in the given time, and fails if the journal holds anything
  // else.
  const auto countTries = [&](double seconds) {
    Run(seconds);
    const Journal tries = TakeJournal();
    EXPECT_EQ(std::ranges::count(tries, "connect again"), std::ssize(tries));
    return std::ssize(tries);
  };
  pipeline.OnClosed(1006);
  EXPECT_EQ(countTries(1.9), 0) << "must pause before the first attempt";
  EXPECT_FALSE(GetMessageDialog());
  // The first attempt and the dialog both come about two seconds after the cut, between 1.9 and
  // 2.1.
  EXPECT_EQ(countTries(0.2), 1);
  ASSERT_TRUE(GetMessageDialog());
  const auto* message =
      GetMessageDialog()->GetObject().Find("message")->GetComponent<engine::Text>();
  EXPECT_EQ(message->GetText(), engine::Localise("info_connect_error"));
  EXPECT_GT(countTries(30), 5);
  // Fewer than 30 attempts in an hour is less than one every two minutes on average, so the quick
  // pace of the first half minute must not go on.
  EXPECT_LT(countTries(3600), 30);
  Press(true);
  // A tap triggers an attempt within a tenth of a second, without waiting for the next scheduled
  // one.
  EXPECT_EQ(countTries(0.1), 1);
  EXPECT_GT(countTries(30), 5) << "must retry after the player has tapped";
  pipeline.OnConnected();
  EXPECT_EQ(countTries(20), 0);
  // Unlike the first cut, this one follows a received frame. It is retried within a second instead
  // of after two, and no dialog appears in that time.
  pipeline.OnReceiveEvent("frame.state", {});
  pipeline.OnClosed(1006);
  EXPECT_EQ(countTries(1), 1) << "must retry immediately";
  EXPECT_FALSE(GetMessageDialog());
  // The connection is still cut here. Once the result is in, retrying has no purpose, so half a
  // minute passes without an attempt or a dialog.
  GameFlowManager::Instance().ReceiveFinishResult(ResultOf("r1"));
  Run(30);
  EXPECT_EQ(TakeJournal(), Journal{"finish view"}) << "must end the race";
  EXPECT_FALSE(GetMessageDialog());
}

TEST_F(RaceFlowTest, AsksRepeatedlyIfRoomSendsNoFrames) {
  TestPipeline& pipeline = BeginInRoom();
  pipeline.RoomInitialized = true;
  pipeline.OnClosed(1006);
  Run(3);
  Press(true);
  pipeline.OnConnected();
  TakeJournal();
  // Each wait ends a second before the limit, and the frame then starts it anew. If frames did not
  // reset it, the second wait would add to the first.
  for (int i = 0; i < 2; ++i) {
    Run(GamePipeline::StallTimeout - 1);
    EXPECT_FALSE(GetMessageDialog());
    pipeline.OnReceiveEvent("frame.state", {});
  }
  Run(GamePipeline::StallTimeout + 1);
  EXPECT_TRUE(GetMessageDialog());
  pipeline.OnReceiveEvent("frame.state", {});
  Run(0.1);
  EXPECT_FALSE(GetMessageDialog()) << "must close once frames arrive again";
  Run(GamePipeline::StallTimeout + 1);
  Press(true);
  EXPECT_EQ(TakeJournal(), Journal{"connect again"})
      << "must reconnect if the player keeps waiting";
  for (int i = 0; i < 2; ++i) {
    // The back key closes the question but does not answer it, so it is asked again one timeout
    // later, with neither a disconnect nor a new connection in between.
    Run(GamePipeline::StallTimeout + 1);
    ASSERT_TRUE(GetMessageDialog());
    GetMessageDialog()->HandleBackEvent();
    EXPECT_EQ(TakeJournal(), Journal()) << "the back key must not leave the race";
  }
}

TEST_F(RaceFlowTest, ResultClosesConnectionErrors) {
  for (const bool isCut : {true, false}) {
    SCOPED_TRACE(isCut);
    TestPipeline& pipeline = BeginInRoom();
    pipeline.RoomInitialized = true;
    // Two ways to an open question: a cut connection, and a finished game whose result has not
    // come.
    isCut ? pipeline.OnClosed(1006) : pipeline.OnReceiveEvent("game.end", {});
    Run(GamePipeline::StallTimeout + 1);
    // Closes the dialog without either button. The flow has to notice within a tenth of a second
    // that its question is gone.
    core::Dialog<>::CloseAllDialogs();
    Run(0.1);
    EXPECT_TRUE(GetMessageDialog()) << "must open again after all dialogs were closed";
    GameFlowManager::Instance().ReceiveFinishResult(ResultOf("r1"));
    Run(0.1);
    EXPECT_FALSE(GetMessageDialog());
    // Longer than the six seconds after which an unanswered step asks, so a timer left running
    // would show up here.
    Run(6.1);
    EXPECT_FALSE(GetMessageDialog());
  }
}

TEST_F(RaceFlowTest, HandlesEachCloseCode) {
  enum Phase { Connecting, Racing, Ended };
  struct Case {
    int code;
    Phase phase;
    Journal atOnce;
  };
  // In the WebSocket standard, 1000 is a normal closure and 1006 a connection lost without a close
  // frame. No engine time passes before the check, so the empty list for 1006 while racing means
  // only that the first attempt is not immediate. After the result has arrived, the same code
  // leads on to the result view.
  const Case cases[] = {
      {1000, Racing, {}},
      {1000, Ended, {}},
      {1006, Racing, {}},
      {4001, Connecting, {"disconnect"}},
      {4001, Racing, {"disconnect"}},
      {1006, Ended, {"disconnect", "hide finish view", "disconnect", "result view"}},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(fmt::format("code {} in phase {}", c.code, static_cast<int>(c.phase)));
    TestPipeline& pipeline = BeginInRoom();
    // Ended also counts as initialized: the room was reached before its result came.
    pipeline.RoomInitialized = c.phase != Connecting;
    if (c.phase == Ended) {
      GameFlowManager::Instance().ReceiveFinishResult(ResultOf("r1"));
      EXPECT_EQ(TakeJournal(), Journal{"finish view"});
    }
    pipeline.OnClosed(c.code);
    EXPECT_EQ(TakeJournal(), c.atOnce);
    EXPECT_FALSE(GetMessageDialog());
  }
}

TEST_F(RaceFlowTest, AsksRepeatedlyWhileResultIsMissing) {
  TestPipeline& pipeline = BeginInRoom();
  pipeline.RoomInitialized = true;
  pipeline.OnReceiveEvent("game.end", {});
  Run(GamePipeline::StallTimeout);
  // Choosing to wait must not reconnect. The comparison below finds one disconnect and no "connect
  // again", although the question was answered twice.
  for (int i = 0; i < 2; ++i) {
    Run(6.1);
    Press(true);
  }
  GameFlowManager::Instance().ReceiveFinishResult(ResultOf("another room"));
  // Manager and pipeline can each be handed a result, so both are given the one for the wrong
  // room.
  pipeline.ReceiveFinishResult(ResultOf("another room"));
  EXPECT_FALSE(GameFlowManager::Instance().ReceivedFinishResult());
  GameFlowManager::Instance().ReceiveFinishResult(ResultOf("r1"));
  EXPECT_TRUE(GameFlowManager::Instance().ReceivedFinishResult());
  // A repeated result changes nothing: the journal has a single "finish view".
  GameFlowManager::Instance().ReceiveFinishResult(ResultOf("r1"));
  Run(6.1);
  EXPECT_FALSE(GetMessageDialog());
  EXPECT_EQ(TakeJournal(), (Journal{"disconnect", "finish view"}));

  // The result view now throws. The flow must catch this and go home instead of leaving the player
  // stuck. It also drops the pipeline, so `pipeline` must not be used after ShowResultView.
  pipeline.isResultBroken = true;
  pipeline.ShowResultView();
  EXPECT_EQ(TakeJournal(),
            (Journal{"disconnect", "result view", "disconnect", "home", "disconnect"}));
  EXPECT_FALSE(GameFlowManager::Instance().GamePipeline);
}

TEST_F(RaceFlowTest, ReturnsHomeIfRoomCannotBeLoaded) {
  // The first room's rule is JSON without its closing brace. The second has a readable rule, but a
  // map id that the configuration does not know.
  for (const char* room : {R"({"belongRoomId": "r1", "roomRule": "{\"RunViews\": 7"})",
                           R"({"belongRoomId": "r1", "roomRule": "{}", "mapId": 99999999})"}) {
    SCOPED_TRACE(room);
    TestPipeline& pipeline = BeginInRoom();
    pipeline.OnReceiveEvent("init.room.info", Bytes<response::InitRoomInfo>(room));
    Run(1);
    pipeline.OnClosed(1006);
    pipeline.OnConnected();  // must not close the message
    Run(0.1);
    Press(true);
    // Looks at the second entry only. With fewer than two entries `at` throws, which fails the
    // test as well.
    EXPECT_EQ(TakeJournal().at(1), "home");
  }
}

TEST_F(RaceFlowTest, RepeatedRoomInfoLoadsRaceOnce) {
  TestPipeline& pipeline = BeginInRoom();
  // A rule that is already present makes the message count as a repeat. It names no map, so its
  // mapId reads as 0, and handling it would bring up the load error.
  pipeline.GameData->RoomRule = std::make_shared<RoomRule>();
  pipeline.OnReceiveEvent("init.room.info",
                          Bytes<response::InitRoomInfo>(R"({"belongRoomId": "r1"})"));
  Run(1);
  EXPECT_FALSE(GetMessageDialog()) << "must not load the unknown map a second time";
}

TEST_F(RaceFlowTest, MatchmakingScreensCancelAndClose) {
  engine::Instantiate(*engine::FindTemplate("Loading/TransitionCloud"));
  for (const MatchType type : {MatchType::StartNow, MatchType::WaitingMatch, MatchType::CloudMatch,
                               MatchType::CloudMatchImmediately}) {
    SCOPED_TRACE(static_cast<int>(type));
    MatchLoading loading;
    loading.GetGameData = [] { return std::make_shared<GameData>(); };
    loading.ShowLoading(type);
    // A Ref turns false once its object is destroyed, which the end of the loop relies on. A plain
    // pointer would dangle there.
    const engine::Ref<core::Dialog<>> view = core::Dialog<>::GetShowingDialog("MatchDialog");
    ASSERT_TRUE(view);
    const engine::SceneObject& cancel = *view->GetObject().Find("cancelBtn");
    EXPECT_FALSE(cancel.IsActive());
    loading.ShowCancel([] { journal.push_back("old way out"); });
    // A second call replaces the callback and does not add to it, so the click below writes "out"
    // alone.
    loading.ShowCancel([] { journal.push_back("out"); });
    EXPECT_TRUE(cancel.IsActive());
    cancel.GetComponentInChildren<ui::AnimatedButton>()->onClick();
    EXPECT_EQ(TakeJournal(), Journal{"out"});
    loading.HideCancel({});
    EXPECT_FALSE(cancel.IsActive());
    // Closing takes time, so it returns a completion to poll. Both the completion and the view's
    // destruction must come within 1.5 seconds.
    const engine::Completion<> closed = loading.CloseLoadingAsync();
    Run(1.5);
    EXPECT_TRUE(closed.IsDone());
    EXPECT_FALSE(view);
  }
}

TEST_F(RaceFlowTest, RestoresReportedRaceOnce) {
  struct TestRestore : IGameRestorePipeline {
    void Restore() override { journal.push_back("restore"); }
  };
  GameRestoreControl& control = GameFlowManager::Instance().Restore;
  control.Register(std::make_shared<TestRestore>());
  EXPECT_TRUE(control.CanRestore());
  // Restoring uses up the registration. The control belongs to the shared manager, so this also
  // leaves nothing to restore for later tests.
  control.DoRestore();
  EXPECT_FALSE(control.CanRestore());
  EXPECT_EQ(TakeJournal(), Journal{"restore"});
}

TEST_F(RaceFlowTest, LeavingRelaunchesUnlessRoomWasNeverReached) {
  for (const bool isReached : {true, false}) {
    TestPipeline& pipeline = BeginInRoom();
    pipeline.RoomInitialized = isReached;
    pipeline.OnClosed(1006);
    // Past the two seconds after which a cut connection brings up the dialog.
    Run(3);
    Press(false);
    // Counts just the decisive entry, because disconnects may be recorded around it.
    EXPECT_EQ(std::ranges::count(TakeJournal(), isReached ? "relaunch" : "home"), 1);
  }
}

// Records what the client of the battle connection reports.
struct Receiver : IGameClientReceiver {
  void OnConnected() override { journal.push_back("connected"); }
  void OnClosed(int code) override { journal.push_back(fmt::format("closed {}", code)); }
  void OnError(const std::string& message) override { journal.push_back("error " + message); }
  void OnReceiveEvent(const std::string& eventName, const std::string& bytes) override {
    journal.push_back(eventName + " " + bytes);
  }
};

// Each session of the server notes the request target and one input. The client counts its
// messages across connections: the first input has number 1, and the one sent after reconnecting
// has 2, not 1 again.
TEST_F(RaceFlowTest, SequenceNumbersContinueAfterReconnect) {
  Journal seen;
  const auto note = [&](test::ServerSession& session) { seen.push_back(session.GetTarget()); };
  const auto readInput = [&](test::ServerSession& session) {
    proto::Msg msg;
    ASSERT_TRUE(msg.ParseFromString(session.Read()));
    seen.push_back(msg.seq() + " " + msg.event());
  };
  test::ScriptedServer server(
      {[&](test::ServerSession& session) {
         note(session);
         session.Write(
             Bytes<proto::Msg>(R"({"type": "PUSH", "event": "frame.state", "data": "YQ=="})"));
         // Bytes that are no valid message are dropped: they leave no entry and do not close the
         // connection.
         session.Write("no message");
         readInput(session);
         // The echo of a message from the game must not reach it, whatever its event.
         session.Write(
             Bytes<proto::Msg>(R"({"seq": "1", "type": "EVENT", "event": "init.room.info"})"));
         session.Close(1011);
       },
       [&](test::ServerSession& session) {
         note(session);
         readInput(session);
         session.Close(4001);
       }});
  Receiver receiver;
  const auto client = CreateBattleClient(receiver);
  // Waits until the journal has this many entries in total, counted from the start of the test,
  // since nothing empties it in between. It gives up after 5000 rounds of about a millisecond, so
  // a lost event fails the comparison below instead of hanging. The frames are almost zero long,
  // so engine time hardly moves.
  const auto waitFor = [&](std::size_t entries) {
    for (int i = 0; i < 5000 && journal.size() < entries; ++i) {
      test::WaitForOtherThreads(std::chrono::milliseconds(1));
      client->OnUpdate();
      running->RunFrame(1e-6);
    }
  };
  // Dropped, as there is no connection yet. It uses up no number either, since the first message
  // the server reads is number 1.
  client->SendMessage("too.early", {});
  // The id has characters with a meaning of their own in a query, so they must be escaped: "+" as
  // %2B, "/" as %2F and "=" as %3D.
  client->StartConnection(server.url, "a+b/c=");
  waitFor(2);
  client->ManualConnect();  // ignored while the connection is open
  client->SendMessage("input.operate", {});
  waitFor(4);
  // The first session has closed by now, so this call does connect, and the target gains
  // "reconnect=1".
  client->ManualConnect();
  waitFor(5);
  client->SendMessage("manual.speed.up", {});
  // The last two entries come from the second close, which the server sends after its final note.
  // Reading `seen` earlier could miss some.
  waitFor(7);
  EXPECT_EQ(TakeJournal(), (Journal{"connected", "frame.state a", "error ServerError",
                                    "closed 1011", "connected", "error 4001", "closed 4001"}));
  EXPECT_EQ(seen, (Journal{"/?token&roomId=a%2Bb%2Fc%3D", "1 input.operate",
                           "/?token&roomId=a%2Bb%2Fc%3D&reconnect=1", "2 manual.speed.up"}));
}

TEST_F(RaceFlowTest, KeepsRoomDataUntilNextRoom) {
  BattleRoomManager::Instance().RoomSetup();
  response::InitRoomInfo room;
  FromJson(R"({"mapId": 7, "athleteInfo": [{"entityNumber": 2}, {"entityNumber": 1}],
               "userInfoMap": {"u": {
                   "selectItems": [{"itemId": 10122, "itemCnt": 1}],
                   "basicResourceMap": {"201": 50}}}})",
           room);
  BattleRoomManager::Instance().RoomInit(room, std::make_shared<RoomRule>());
  // Athletes keep the order in which the room lists them, so number 2 stays ahead of number 1.
  EXPECT_EQ(BattleRoomManager::Room().Animals.begin()->first, 2);
  EXPECT_TRUE(BattleRoomManager::Room().SelectedItem("u", core::ResType::ItemGoldWhistle));
  EXPECT_FALSE(BattleRoomManager::Room().SelectedItem("nobody", core::ResType::ItemGoldWhistle));

  // No user is signed in, so none of the room's resources are the player's.
  EXPECT_FALSE(BattleRoomManager::Room().ResEnough(201, 0));
  BattleEventsReceiver::OnReceiveEvent(
      "inside.buy",
      Bytes<response::InsideBuyChange>(R"({"buyUserId": "u", "basicBalance": {"201": 30}})"));
  // The message carries the new balance, not the price: 50 becomes 30, not 20.
  EXPECT_EQ(BattleRoomManager::Room().UserInfoMap.at("u").basicresourcemap(0).value(), 30);

  BattleEventsReceiver::OnReceiveEvent("frame.state",
                                       Bytes<response::FrameState>(R"({"frameId": 3})"));
  // Neither unreadable bytes nor an unknown event may throw or store anything, so frame 3 remains
  // the only one.
  BattleEventsReceiver::OnReceiveEvent("frame.state", "no frame");
  BattleEventsReceiver::OnReceiveEvent("unknown.event", {});
  ASSERT_EQ(BattleRoomManager::Room().FrameStateData.size(), 1);
  // Until there is a race scene, events are queued.
  BattleEventsReceiver::OnReceiveEvent("field.event",
                                       Bytes<response::FieldEvent>(R"({"eventType": 6})"));
  EXPECT_EQ(BattleRoomManager::Room().FieldEventCache.size(), 1);

  // A new room has no data from this one.
  FromJson(R"({"mapId": 8})", room);
  // `room` is the same message object as before. If FromJson merged into it instead of starting
  // afresh, the two old athletes would be back.
  BattleRoomManager::Instance().RoomInit(room, std::make_shared<RoomRule>());
  EXPECT_TRUE(BattleRoomManager::Room().Animals.empty());
  EXPECT_TRUE(BattleRoomManager::Room().FrameStateData.empty());
  EXPECT_TRUE(BattleRoomManager::Room().FieldEventCache.empty());
}

class CountDownEventsTest : public RaceFlowTest {
 protected:
  CountDownEventsTest() {
    engine::SceneObject::Create("run").AddComponent<ScriptedRun>();
    BattleRoomManager::Instance().RoomSetup();
    core::EventDispatcher& events = core::Reg::EventDispatcher();
    events.AddEventListener(core::AppEventType::Start_Run, Bind<&CountDownEventsTest::OnStart>());
    events.AddEventListener(core::AppEventType::Start_Run_Count_Down,
                            Bind<&CountDownEventsTest::OnCount>());
  }
  // The dispatcher is shared and outlives the test, so listeners left behind would write to the
  // journals of later tests.
  ~CountDownEventsTest() override { core::Reg::EventDispatcher().RemoveAllEventListeners(); }
  static void OnStart(core::AppEvent&) { journal.push_back(fmt::format("{} run", frame)); }
  static void OnCount(core::AppEvent& event) {
    journal.push_back(fmt::format("{} show {}", frame, event.GetValue<int>()));
  }
  // Steps through every frame from `from` to `to`, both included. The loop variable is the static
  // `frame`, so the static handlers can stamp their entries with the frame being checked.
  static Journal Play(int from, int to) {
    for (frame = from; frame <= to; ++frame) {
      RacingEventManager::Instance().CheckChangeEventState(frame);
    }
    return TakeJournal();
  }
  static void Announce(const char* event) {
    response::FieldEvent fieldEvent;
    FromJson(event, fieldEvent);
    BattleRoomManager::Instance().FieldEventOnAdd(fieldEvent);
  }

  static inline int frame = 0;
};

TEST_F(CountDownEventsTest, RunsRepeatedAndLateCountdowns) {
  const char* steps = R"({"eventType": 1, "startFrame": 100, "countDownList": [
      {"startFrame": 110, "endFrame": 114, "viewData": 1},
      {"startFrame": 117, "endFrame": 119, "viewData": 0}]})";
  Announce(steps);
  // Each step is shown at its own start frame. The run begins one frame after the last step ends,
  // 119 + 1 = 120, and the list's own startFrame of 100 triggers nothing.
  EXPECT_EQ(Play(1, 130), (Journal{"110 show 1", "117 show 0", "120 run"}));
  // One frame after the first step's start at 110.
  EXPECT_EQ(RacingEventManager::Instance().CountDownStartFrame, 111);
  // A repeated list, and one that arrives after its first step.
  Announce(steps);
  // The repeated list starts from the beginning even though the first one ran to its end: step 1
  // is shown again.
  EXPECT_EQ(Play(105, 112), Journal{"110 show 1"});
  Announce(steps);
  // Play resumes at 115, when the step of frames 110 to 114 is over. It is skipped, not caught up
  // on, and the rest keeps its frames.
  EXPECT_EQ(Play(115, 125), (Journal{"117 show 0", "120 run"}));
}

TEST(RaceDataTest, DescribesWhatEarnsAStar) {
  // Times are in milliseconds and round down to whole seconds: 59999 gives 0'59'', not 1'00''. A
  // rank selects its own text key, and a condition of no type has an empty description.
  const std::pair<SettlementCnd, std::string> cases[] = {
      {{SettlementCndType::SingleRank, {}, 2}, engine::Localise("label_finish_2")},
      {{SettlementCndType::SingleTime, {}, 59999}, engine::Localise("label_finish_in", "0'59''")},
      {{SettlementCndType::SingleTime, {}, 600000}, engine::Localise("label_finish_in", "10'00''")},
      {{SettlementCndType::SingleScore, {}, 40}, engine::Localise("label_event_relay_point", 40)},
      {{SettlementCndType::None, {}, 1}, ""}};
  for (const auto& [cnd, text] : cases) EXPECT_EQ(SettlementCndUtil::GetDesc(cnd), text);
}

TEST(RaceDataTest, ReadsBothFormatsOfResults) {
  pb::CommonFinishResp pvp;
  // The counts are written as strings because JSON for protocol buffers represents 64-bit integers
  // that way. They must come out as the numbers 30 and 10.
  FromJson(R"({"RoomSeat": "r", "battleTime": 61, "multiplierState": true,
               "changes": [{"itemId": 201, "itemCnt": "30"}],
               "finishRwdSource": [{"nameKey": "rwd_photo", "rwdInfo": {"itemId": 201, "itemCnt": "10"}}],
               "bestRecord": {"minTime": 5},
               "allRankResult": {"4": {"rank": 2}}})",
           pvp);
  FinishResult result;
  FinishResultUtil::Parse(result, pvp);
  EXPECT_EQ(result.RoomSeat, "r");
  EXPECT_EQ(result.BattleTime, 61);
  EXPECT_TRUE(result.MultiplierState);
  EXPECT_EQ(result.BestRecord.mintime(), 5);
  EXPECT_EQ(result.Changes, (std::vector<core::RewardData>{{201, 30}}));
  // Sources are grouped by item, so item 201 leads to a list with one entry per source.
  EXPECT_EQ(result.AcqDistribution.at(201).at(0).ChannelAcqCnt, 10);
  EXPECT_EQ(result.AllRankResult.at(4).rank(), 2);

  pb::CommonPveFinishResp pve;
  FromJson(R"({"RoomSeat": "q", "battleTime": 7})", pve);
  // Reads into the result that still holds the first message's data. The second has no changes or
  // ranks, so those lists must be emptied and not carried over.
  FinishResultUtil::Parse(result, pve);
  EXPECT_EQ(result.RoomSeat, "q");
  EXPECT_TRUE(result.Changes.empty() && result.AllRankResult.empty());
}

}  // namespace
}  // namespace racer::race
