/*
 * Runs races against a server started by the test, over real connections and with the game's own
 * network classes. The fixture registers a guest over HTTP and uses the token for the main
 * connection; Match then asks for a room, and Connect opens a second connection to that room.
 * Handlers only store what arrives, and tests wait for it with WaitFor, which keeps both
 * connections going, or with Race, which also moves the races forward. The push controller and the
 * main connection are shared by the whole process, so the destructor has to undo what the
 * constructor set up.
 */
#include <boost/json.hpp>

#include "engine/host/device.h"
#include "engine/net/web_request.h"
#include "net/db/db.h"
#include "net/http/http_encoder.h"
#include "net/push/push_msg_controller.h"
#include "net/ws/conn_client.h"
#include "net/ws/ws_client.h"
#include "proto/battle_request.pb.h"
#include "proto/battle_response.pb.h"
#include "proto/match.pb.h"
#include "proto/message.pb.h"
#include "support/engine_test.h"
#include "support/tested_server.h"

namespace racer::server {
namespace {

using engine::Bind;
using net::PushMsgController;
using net::WsClient;

// A player who races by sending plain messages, without the game's screens.
class BattleTest : public test::EngineTest, public engine::Tracked {
 protected:
  BattleTest() : server(std::make_unique<test::TestedServer>(Options())) {
    PushMsgController& pushes = PushMsgController::Instance();
    pushes.OnInit();
    pushes.AddHandler("game.pvp.match.result", Bind<&BattleTest::OnRoom>(this));
    pushes.AddHandler("game.pvp.battle.sync", Bind<&BattleTest::OnRoom>(this));
    pushes.AddHandler("game.pvp.finish", Bind<&BattleTest::OnFinish>(this));
    // This event has a handler of the game already; it gives way to the test's own, and the
    // destructor puts it back.
    pushes.RemoveHandle("game.item.sync");
    pushes.AddHandler("game.item.sync", Bind<&BattleTest::OnBalance>(this));
    const net::HttpEncoder encoder;
    engine::WebRequest request = engine::WebRequest::Post(
        server->GetHttpUrl() + "/passport/guest/register", *encoder.Encode("device"));
    request.Send();
    EXPECT_TRUE(WaitFor([&] { return request.IsDone(); }));
    const auto answer = boost::json::parse(*encoder.Decode(request.GetBody()));
    // The database of the player is opened before the launch, since pushes can arrive from then
    // on.
    net::DB::New(std::to_string(answer.at("data").at("userId").as_int64()));
    token = answer.at("data").at("token").as_string();
    Launch();
  }
  ~BattleTest() override {
    // Not every test connects to a room, so there may be nothing to close.
    if (battle) battle->Close();
    WsClient::Instance().Close();
    for (const char* event :
         {"game.pvp.match.result", "game.pvp.battle.sync", "game.pvp.finish", "game.item.sync"}) {
      PushMsgController::Instance().RemoveHandle(event);
    }
    PushMsgController::Instance().AddHandler("game.item.sync",
                                             Bind<&net::BalanceSyncHandler::HandleBalanceChange>(
                                                 &PushMsgController::Instance().SyncHandler));
  }

  // The folder is the same for each server of a test, so a second one finds what the first has
  // stored.
  static ServerOptions Options() { return {engine::Device::GetDataFolder()}; }
  void Launch() {
    WsClient::Instance().Launch(token, server->GetSocketUrl(), "1", "info");
    EXPECT_TRUE(WaitFor([] { return WsClient::Instance().IsConnected(); }));
  }
  void OnRoom(const server_api_params::MatchResultResp& result) { room = result; }
  void OnFinish(const server_api_params::PvpFinishResp& result) { finish = result; }
  void Listen(const char* event) {
    PushMsgController::Instance().AddHandler(event, Bind<&BattleTest::OnPush>(this));
  }
  void OnPush(const server_api_params::GeneralMsgData& data) { push = data; }
  void OnBalance(const server_api_params::ItemBalanceResp& balance) {
    // Keeps the latest count of each item; items that an event does not mention keep their older
    // count.
    for (const auto& entry : balance.currencybalance()) balances[entry.key()] = entry.value();
  }

  void Match() {
    server_api_params::PvpSingleMatchReq request;
    request.add_athleteids(103);
    WsClient::Instance().SendEvent("pvp.match", request);
    // Needs an empty room beforehand, since an older id would end the wait at once. A failed
    // assertion leaves only this method, not the test that called it.
    ASSERT_TRUE(WaitFor([&] { return !room.roomid().empty(); }));
  }
  // The address comes from the stored room, but the id is a parameter, so that a test can ask for
  // a room that does not exist.
  void Connect(const std::string& roomId) {
    net::ConnConfig config;
    config.url = room.battleurl();
    config.param["token"] = token;
    config.param["roomId"] = roomId;
    battle = net::ConnClient::Conn(config, Bind<&BattleTest::OnFrame>(this), {},
                                   Bind<&BattleTest::OnClosed>(this), {});
  }
  void OnClosed(int code) { closeCode = code; }
  void OnFrame(const std::string& bytes) {
    proto::Msg frame;
    ASSERT_TRUE(frame.ParseFromString(bytes));
    // The server returns a player's own message with its number, which confirms that it arrived.
    if (frame.type() == proto::EVENT) return echoes.push_back(frame.seq());
    if (frame.event() == "frame.state") {
      response::FrameState state;
      state.ParseFromString(frame.data());
      // Frames must follow one another without a gap. The first may have any number, since a
      // player can join a running race.
      if (!frames.empty()) {
        EXPECT_EQ(state.frameid(), frames.back().frameid() + 1);
      }
      frames.push_back(std::move(state));
    } else if (frame.event() == "init.room.info") {
      info.ParseFromString(frame.data());
    } else {
      // A later event of the same name replaces the earlier one.
      events[frame.event()] = frame.data();
    }
  }
  void Send(const std::string& event, std::vector<int> values) {
    request::General general;
    general.mutable_values()->Assign(values.begin(), values.end());
    proto::Msg frame;
    // Numbers start at 1, so the first two messages of a test are confirmed as "1" and "2".
    frame.set_seq(std::to_string(++sent));
    frame.set_type(proto::EVENT);
    frame.set_event(event);
    frame.set_data(general.SerializeAsString());
    battle->Send(frame.SerializeAsString());
  }
  template <class Condition>
  bool WaitFor(Condition&& condition) {
    // Waits at most 3000 rounds of 2 ms or more, so at least 6 seconds before giving up. The
    // condition is asked again after the loop, so asking it twice must do no harm.
    for (int i = 0; i < 3000 && !condition(); ++i) {
      test::WaitForOtherThreads(std::chrono::milliseconds(2));
      WsClient::Instance().OnUpdate();
      if (battle) battle->DispatchMessageQueue();
      RunFrames(1);
    }
    return condition();
  }
  // The race advances only during this call, however slowly its messages arrive.
  template <class Condition>
  bool Race(Condition&& condition) {
    return WaitFor([&] {
      // Asks before stepping, so the race stands still once the condition holds.
      if (condition()) return true;
      for (int i = 0; i < 5; ++i) server->StepRaces();
      return false;
    });
  }

  std::unique_ptr<test::TestedServer> server;
  std::string token;
  server_api_params::MatchResultResp room;
  server_api_params::PvpFinishResp finish;
  server_api_params::GeneralMsgData push;
  std::map<int, std::int64_t> balances;
  std::shared_ptr<net::ConnClient> battle;
  response::InitRoomInfo info;
  std::vector<response::FrameState> frames;
  std::map<std::string, std::string> events;
  std::vector<std::string> echoes;
  int sent = 0, closeCode = 0;
};

TEST_F(BattleTest, RunsRaceFromMatchToReward) {
  Match();
  Connect(room.roomid());
  // The start of the race must be over by then, because the count down is read from the stored
  // events below.
  ASSERT_TRUE(Race([&] { return frames.size() > 140; }));
  EXPECT_EQ(info.belongroomid(), room.roomid());
  ASSERT_EQ(info.athleteinfo_size(), 8);
  EXPECT_EQ(info.athleteinfo(3).athleteid(), 103);
  EXPECT_EQ(info.userinfomap_size(), 8);
  const std::string shown = "Player_" + info.athleteinfo(3).userid();
  EXPECT_EQ(info.athleteinfo(3).name(), shown);
  EXPECT_EQ(info.userinfomap(3).value().name(), shown);
  response::FieldEvent countDown;
  countDown.ParseFromString(events["field.event"]);
  EXPECT_EQ(countDown.countdownlist_size(), 2);

  Send("manual.speed.up", {0, 4, 1});
  Send("item.release.v2", {122, 4});
  // Waits without stepping, so the race cannot end before both commands have arrived.
  ASSERT_TRUE(WaitFor([&] { return echoes.size() == 2; }));
  EXPECT_EQ(echoes, (std::vector<std::string>{"1", "2"}));
  ASSERT_TRUE(Race([&] { return events.contains("game.end"); }));
  // One frame that shows the skill is enough, as the stored frames cover the whole race and the
  // effect need not last to its end.
  EXPECT_TRUE(std::ranges::any_of(frames, [](const response::FrameState& frame) {
    const auto& states = frame.unitstatemap(3).value().skillbuffstate();
    return std::ranges::any_of(states, [](const auto& state) { return state.skillid() == 924; });
  }));
  // The result comes over the main connection and not over that of the race, so it can arrive
  // after the race has ended.
  ASSERT_TRUE(WaitFor([&] { return !finish.pvpfinish().roomseat().empty(); }));
  EXPECT_EQ(finish.pvpfinish().roomseat(), room.roomid());
  EXPECT_EQ(finish.pvpfinish().allrankresult_size(), 8);
  EXPECT_GT(finish.pvpfinish().changes_size(), 1);
  constexpr int Star = 1001;
  for (const auto& change : finish.pvpfinish().changes()) {
    EXPECT_NE(change.itemid(), Star) << "must not give stars of a locked league";
  }
  // A new player starts without trophies, so the balance equals the change.
  EXPECT_EQ(balances[601], finish.trophychange());
  EXPECT_EQ(balances[122], 2);
}

// The race runs although no client connects to the room.
TEST_F(BattleTest, FirstRacePaysOnce) {
  // At this speed the server moves the race by itself, so WaitFor is enough and nothing has to
  // call StepRaces.
  server->SetRaceSpeed(500);
  Listen("game.novice.finish");
  for (const bool pays : {true, false}) {
    // Without this, the finish of the first race would pass for that of the second.
    push.Clear();
    WsClient::Instance().SendEvent("novice.match");
    ASSERT_TRUE(WaitFor([&] { return push.event() == "game.novice.finish"; }));
    server_api_params::CommonPveFinishResp result;
    ASSERT_TRUE(result.ParseFromString(push.data()));
    EXPECT_EQ(result.allrankresult_size(), 8);
    EXPECT_EQ(result.changes_size() > 0, pays);
  }
  // The destructor does not know this event, and the handler must not outlive the test it is bound
  // to.
  PushMsgController::Instance().RemoveHandle("game.novice.finish");
}

TEST_F(BattleTest, RaceContinuesAfterRestartOfGameAndServer) {
  Match();
  // Empties the stored room, so that the wait below ends only when the new server has announced
  // the race again.
  const std::string roomId = std::exchange(room, {}).roomid();
  battle.reset();
  WsClient::Instance().Close();
  // The old server must be gone before the new one opens the same folder; assigning alone would
  // create the new one first.
  server.reset();
  server = std::make_unique<test::TestedServer>(Options());
  Launch();
  ASSERT_TRUE(WaitFor([&] { return !room.roomid().empty(); }));
  EXPECT_EQ(room.roomid(), roomId);
  Connect("another");
  // A room that the server does not know is answered by closing the connection with code 4001.
  EXPECT_TRUE(WaitFor([&] { return closeCode == 4001; }));
  Connect(roomId);
  ASSERT_TRUE(WaitFor([&] { return !frames.empty(); }));
  server->HoldFrames(true);
  // Still holds 4001 from the refused room; cleared so that the next code is surely a new one.
  closeCode = 0;
  server->DisconnectRaces(1011);
  EXPECT_TRUE(WaitFor([&] { return closeCode == 1011; }));
}

}  // namespace
}  // namespace racer::server
