/*
 * Runs the client's network classes against a server started on the same machine. A guest
 * registers over HTTP and gets a user id and a token, the token opens the socket, and the fixture
 * answers the table push with a confirmation. Pushes, kicks and errors are written as text into
 * one list, which the tests compare with the expected order. Nothing moves unless WaitFor runs the
 * client's updates and frames, so each expectation goes through it.
 */
#include "server/local_server.h"

#include <boost/json.hpp>

#include "core/events/event_bus.h"
#include "engine/data/files.h"
#include "engine/host/device.h"
#include "engine/net/web_request.h"
#include "engine/net/web_socket.h"
#include "net/db/db.h"
#include "net/http/http_encoder.h"
#include "net/push/push_msg_controller.h"
#include "net/ws/ws_client.h"
#include "proto/config.pb.h"
#include "proto/launch.pb.h"
#include "proto/sync.pb.h"
#include "support/engine_test.h"
#include "support/tested_server.h"

namespace racer::server {
namespace {

using engine::Bind;
using net::PushMsgController;
using net::WsClient;

// OnPush records this event by its name, so the two texts must stay equal or the numbered pushes
// would go unnoticed.
constexpr SocketEvent<No, Empty> TestPush{"game.test"};

// A minimal client that signs in as a guest, confirms the tables and records what arrives.
class LocalServerTest : public test::EngineTest, public engine::Tracked {
 protected:
  LocalServerTest() {
    StartServer();
    engine::SceneObject& bus = engine::SceneObject::Create("bus");
    bus.AddComponent<core::EventBusObj>().MyEventBus = &bus.AddComponent<core::EngineEventBus>();
    PushMsgController& pushes = PushMsgController::Instance();
    pushes.OnInit();
    pushes.AddHandler("game.config.controller", Bind<&LocalServerTest::OnTables>(this));
    pushes.AddHandler("game.user.info.sync",
                      Bind<&LocalServerTest::OnUser<server_api_params::SyncUserInfoResp>>(this));
    pushes.AddHandler("user.update.base",
                      Bind<&LocalServerTest::OnUser<server_api_params::UserInfoUpdateResp>>(this));
    WsClient::Instance().EventReceiveBytesMsg += Bind<&LocalServerTest::OnPush>(this);
    WsClient::Instance().EventKickOut += Bind<&LocalServerTest::OnKick>(this);
    WsClient::Instance().EventNetworkError += Bind<&LocalServerTest::OnError>(this);
  }
  // The push controller is a shared instance, while its handlers are bound to this object. They
  // are removed by name, so the list must match the names added in the constructor.
  ~LocalServerTest() override {
    WsClient::Instance().Close();
    for (const char* event :
         {"game.config.controller", "game.user.info.sync", "user.update.base"}) {
      PushMsgController::Instance().RemoveHandle(event);
    }
  }

  // The old server is destroyed before the next one opens the same folder. Accounts written there
  // are found again, which lets a test log in after a restart without registering anew.
  void StartServer() {
    server.reset();
    server.emplace(ServerOptions{engine::Device::GetDataFolder() / "server"});
  }

  void OnTables(const server_api_params::ConfigControllerPush& push) {
    server_api_params::LaunchConfigConfirmReq confirm;
    for (const auto& entry : push.configmetas()) confirm.add_modelname(entry.key());
    tableUrl = push.configmetas(0).value().downloadurl();
    WsClient::Instance().SendEvent("launch.config.confirm", confirm);
  }
  // Other events are left out because HasReceived compares the whole list. A sequence number of 0
  // means an unnumbered push and gives "launch.done", while number 1 gives "game.test 1".
  void OnPush(const server_api_params::GeneralMsgData& push) {
    if (push.event() != "launch.done" && push.event() != "game.test") return;
    received.push_back(push.seqid() ? fmt::format("{} {}", push.event(), push.seqid())
                                    : push.event());
  }
  // Serves both the full sync and the later update, since either message carries the user's ext
  // text.
  template <class Message>
  void OnUser(const Message& user) {
    likes.push_back(user.userinfo().ext());
  }
  // Kicks and errors share the list with the pushes, so their order relative to each other is
  // checked too.
  void OnKick() { received.push_back("kick"); }
  void OnError(const std::string& error) { received.push_back(error); }

  // Returns the "data" object of the decoded answer, from which Login takes userId and token.
  boost::json::object Register(const std::string& device) {
    const net::HttpEncoder encoder;
    engine::WebRequest request = engine::WebRequest::Post(
        server->GetHttpUrl() + "/passport/guest/register", *encoder.Encode(device));
    request.Send();
    EXPECT_TRUE(WaitFor([&] { return request.IsDone(); }));
    return boost::json::parse(*encoder.Decode(request.GetBody()))
        .as_object()
        .at("data")
        .as_object();
  }
  void Login(const boost::json::object& account) {
    net::DB::New(std::to_string(account.at("userId").as_int64()));
    WsClient::Instance().Launch(std::string(account.at("token").as_string()),
                                server->GetSocketUrl(), "1", "info");
  }
  // Tries up to 1000 rounds with a 5 ms wait, roughly 5 seconds, before giving up. The condition
  // is called repeatedly and once more at the end, so it must bear being evaluated again after it
  // has become true.
  template <class Condition>
  bool WaitFor(Condition&& condition) {
    for (int i = 0; i < 1000 && !condition(); ++i) {
      test::WaitForOtherThreads(std::chrono::milliseconds(5));
      WsClient::Instance().OnUpdate();
      RunFrames(1);
    }
    return condition();
  }
  // Waits for the number of entries only, then compares their content and empties the list. Each
  // call therefore covers what arrived since the previous one, and an additional entry fails the
  // comparison as well.
  bool HasReceived(const std::vector<std::string>& expected) {
    const bool isReceived = WaitFor([&] { return received.size() >= expected.size(); });
    EXPECT_EQ(std::exchange(received, {}), expected);
    return isReceived;
  }

  std::optional<test::TestedServer> server;
  std::vector<std::string> received, likes;
  std::string tableUrl;
};

TEST_F(LocalServerTest, RegistersGuestOncePerDevice) {
  const boost::json::object account = Register("device-1");
  EXPECT_EQ(Register("device-1").at("userId"), account.at("userId"));
  EXPECT_NE(Register("device-2").at("userId"), account.at("userId"));
  Login(account);
  HasReceived({"launch.done"});
  // Announced after the login, because the address reaches the test through a push to the
  // connected client.
  server->AnnounceTable("test", "{}");
  EXPECT_TRUE(WaitFor([&] { return !tableUrl.empty(); }));
  engine::WebRequest table = engine::WebRequest::Get(server->GetHttpUrl() + "/tables/test");
  table.Send();
  EXPECT_TRUE(WaitFor([&] { return table.IsDone(); }));
  EXPECT_EQ(table.GetBody(), "{}");
}

TEST_F(LocalServerTest, LostPushesAreDeliveredInOrder) {
  Login(Register("device-1"));
  HasReceived({"launch.done"});
  const auto push = [&] { server->PushNumbered(server_api_params::Topic_User, TestPush); };
  push();
  HasReceived({"game.test 1"});
  // Numbers 2 and 3 are lost and 4 gets through. The client has to obtain the missing two and hand
  // out 2, 3, 4 instead of starting with 4.
  server->LoseNumberedPushes(2);
  for (int i = 0; i < 3; ++i) push();
  HasReceived({"game.test 2", "game.test 3", "game.test 4"});
  // With both disturbances on, 5 to 8 must still come out once each and in ascending order.
  server->SetIsRepeating(true);
  server->SetIsReordering(true);
  for (int i = 0; i < 4; ++i) push();
  HasReceived({"game.test 5", "game.test 6", "game.test 7", "game.test 8"});
}

TEST_F(LocalServerTest, DamagedFileDoesNotLockPlayersOut) {
  const std::filesystem::path folder = engine::Device::GetDataFolder() / "server";
  const boost::json::object account = Register("device-1");
  const auto push = [&] { server->PushNumbered(server_api_params::Topic_User, TestPush); };
  Login(account);
  HasReceived({"launch.done"});
  push();
  HasReceived({"game.test 1"});
  WsClient::Instance().ReliableMsgSave();
  for (const char* file : {"world/accounts.json", "players/10000001.json"}) {
    // Client and server are both stopped before the file is changed, so the running server cannot
    // overwrite the damage.
    WsClient::Instance().Close();
    server.reset();
    std::string content = *engine::ReadFile(folder / file);
    // Flips the lowest bit of the middle byte and keeps the length: a digit 4 would become a 5, so
    // the damage need not break the syntax.
    content[content.size() / 2] ^= 1;
    engine::WriteFile(folder / file, content);
    StartServer();
    Login(account);
    HasReceived({"launch.done"});
    push();
    ASSERT_TRUE(WaitFor([&] { return !received.empty(); })) << file;
    // Only the event name is checked, since the numbering may differ after the damage. The
    // assertion above keeps this from reading an empty list.
    EXPECT_TRUE(received[0].starts_with("game.test ")) << received[0];
    received.clear();
  }
}

TEST_F(LocalServerTest, PlayersReceiveLikesAndConnectOnlyOnce) {
  const boost::json::object owner = Register("device-1"), visitor = Register("device-2");
  const std::string visitorUrl =
      fmt::format("{}/?token={}", server->GetSocketUrl(), visitor.at("token").as_string().c_str());
  Login(owner);
  HasReceived({"launch.done"});
  // Exactly one entry must exist here, because the wait below takes a second one as the sign that
  // the like has arrived.
  ASSERT_EQ(likes, std::vector<std::string>{R"({"PraiseNum":0})"});

  // The single WsClient is in use by the owner, so the visitor connects through a plain socket
  // with the token in the address.
  engine::WebSocket other(visitorUrl, {});
  other.Connect();
  server_api_params::HomePraiseReq praise;
  praise.set_praiseuserid(std::to_string(owner.at("userId").as_int64()));
  server_api_params::Req request;
  request.mutable_sendmsgreq()->set_event("home.praise");
  request.mutable_sendmsgreq()->set_data(praise.SerializeAsString());
  // The request is repeated in each round, as the socket may not be open in the first ones.
  // However often it is sent, the count must end at 1.
  EXPECT_TRUE(WaitFor([&] {
    other.Dispatch();
    other.Send(request.SerializeAsString());
    return likes.size() > 1;
  }));
  EXPECT_EQ(likes.back(), R"({"PraiseNum":1})");

  // A player can only be connected once.
  Login(visitor);
  HasReceived({"launch.done"});
  // The newer connection wins: this socket uses the visitor's token, and the WsClient logged in
  // with the same account is the one kicked.
  engine::WebSocket again(visitorUrl, {});
  again.Connect();
  HasReceived({"kick"});
}

TEST_F(LocalServerTest, DropsKicksAndRefusesOnRequest) {
  const boost::json::object account = Register("device-1");
  Login(account);
  HasReceived({"launch.done"});
  // 1011 is the WebSocket close code for an internal server error, which the client reports as
  // "ServerError".
  server->Disconnect(1011);
  HasReceived({"ServerError"});
  Login(account);
  HasReceived({"launch.done"});
  server->Kick();
  HasReceived({"kick"});
  // Has to be set before the login, since it is the connection attempt that gets refused. The
  // client then reports "Abnormal" and no "launch.done" arrives.
  server->Refuse(403);
  Login(account);
  HasReceived({"Abnormal"});
}

}  // namespace
}  // namespace racer::server
