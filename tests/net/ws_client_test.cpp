/*
 * Runs the websocket clients against a scripted local server and compares the events they report
 * with a journal. Each server script handles one connection, so a second script stands for the
 * session after a reconnect. Sockets work in real time, but events reach the tests only when
 * OnUpdate or DispatchMessageQueue is called. That separation lets a test decide when the client
 * notices something, while waits between attempts are measured in game time.
 */
#include "net/ws/ws_client.h"

#include "engine/base/log.h"
#include "net/db/db.h"
#include "net/ws/conn_client.h"
#include "net/ws/reliable_sender.h"
#include "proto/message_json.h"
#include "support/engine_test.h"
#include "support/scripted_server.h"

namespace racer::net {
namespace {

using engine::Bind;
using Server = test::ScriptedServer;
using Session = test::ServerSession;
using Journal = std::vector<std::string>;

void Answer(Session& session, const char* json) {
  pb::Resp resp;
  FromJson(json, resp);
  session.Write(resp.SerializeAsString());
}

class WsClientTest : public test::EngineTest {
 protected:
  // Lets real time pass for the sockets, and almost none for the game.
  template <class Condition>
  bool WaitFor(Condition condition) {
    // Waits at least 5 real seconds before giving up, in which the game advances by only 0.005
    // seconds. The condition is evaluated once more after it has come true, so it must still hold
    // then, even if it also dispatches events.
    for (int i = 0; i < 5000 && !condition(); ++i) {
      test::WaitForOtherThreads(std::chrono::milliseconds(1));
      running->RunFrame(1e-6);
    }
    return condition();
  }
};

// Records the events of the main connection.
struct Game : engine::Tracked {
  Game() {
    client.EventReceiveBytesMsg += Bind<&Game::OnPush>(this);
    client.EventTimestampSynced += Bind<&Game::OnTime>(this);
    client.EventNetworkError += Bind<&Game::OnError>(this);
    client.EventKickOut += Bind<&Game::OnKick>(this);
    client.EventPullSeqFinish += Bind<&Game::OnTopic>(this);
  }
  void OnPush(const pb::GeneralMsgData& push) { journal.push_back(push.event()); }
  void OnTime(std::int64_t time) { journal.push_back(fmt::format("time {}", time)); }
  void OnError(const std::string& error) { journal.push_back("error " + error); }
  // Notes whether the connection is already down when the event is raised, since a handler may
  // rely on that.
  void OnKick() { journal.push_back(client.IsConnected() ? "kicked but open" : "kicked"); }
  void OnTopic(pb::TopicType topic) {
    journal.push_back(fmt::format("topic {}", static_cast<int>(topic)));
  }

  WsClient& client = WsClient::Instance();
  Journal journal;
};

TEST_F(WsClientTest, RunsSessionFromLoginToKick) {
  Journal seen;
  const auto look = [&](Session& session) {
    seen.push_back(session.GetTarget());
    seen.push_back(session.GetHeader("Cookie") + " " + session.GetHeader("appId"));
  };
  // The first session sends the time, waits for the client's message, pushes an event and breaks
  // off with 1011, which the client reports as ServerError. The second waits for "launch.ready"
  // and then sends identifier 42, which makes the client report a kick and disconnect.
  Server server({[&](Session& session) {
                   look(session);
                   Answer(session, R"({"syncServerTimeResp": {"timestamp": "1700000000"}})");
                   pb::Req req;
                   req.ParseFromString(session.Read());
                   seen.push_back(ToJson(req));
                   Answer(session, R"({"identifier": 2001, "pushData":
                       {"event": "shop.test", "topic": "Topic_User", "seqId": 1}})");
                   session.Close(1011);
                 },
                 [&](Session& session) {
                   look(session);
                   session.Read();
                   Answer(session, R"({"identifier": 42})");
                   EXPECT_THROW(session.Read(), test::ClientDisconnected);
                 }});
  DB::New("100");
  Game game;
  WsClient& client = game.client;
  client.Launch("a+b", server.url, "9", "os=linux");
  test::WaitForOtherThreads(std::chrono::milliseconds(50));  // it opens before OnUpdate notices
  EXPECT_FALSE(client.IsConnected());
  // A message sent too early is dropped and not queued: the first one the server reads is
  // "shop.test".
  EXPECT_FALSE(client.SendEvent("too.early"));
  ASSERT_TRUE(WaitFor([&] {
    client.OnUpdate();
    return game.journal.size() == 1;
  }));
  EXPECT_TRUE(client.IsConnected());
  pb::CommonResp message;
  message.set_errcode(7);
  client.SendEvent("shop.test", message);
  ASSERT_TRUE(WaitFor([&] {
    client.OnUpdate();
    return game.journal.size() == 4;
  }));
  // The client does not reconnect by itself in this test. This call starts it, and the result
  // arrives through later OnUpdate calls.
  const engine::Completion<bool> isOpen = client.InsureConnect();
  EXPECT_TRUE(client.IsReconnecting());
  ASSERT_TRUE(WaitFor([&] {
    client.OnUpdate();
    return isOpen.IsDone();
  }));
  EXPECT_TRUE(isOpen.Get());
  client.SendEvent("launch.ready");
  ASSERT_TRUE(WaitFor([&] {
    client.OnUpdate();
    return game.journal.size() == 5;
  }));
  EXPECT_EQ(game.journal,
            (Journal{"time 1700000000", "shop.test", "topic 1", "error ServerError", "kicked"}));
  // The plus sign must be escaped, or a server would read it as a blank. CAc= is Base64 for the
  // bytes 08 07, the message with error code 7. Only the second address carries the reconnect
  // mark.
  EXPECT_EQ(seen,
            (Journal{"/?token=a%2Bb&platformID=1", "Basic-Info=os=linux 9",
                     R"({"identifier":1003,"sendMsgReq":{"event":"shop.test","data":"CAc="}})",
                     "/?token=a%2Bb&platformID=1&reconnect=1", "Basic-Info=os=linux 9"}));
}

TEST_F(WsClientTest, DisconnectsFromServerThatSendsOnlyNoise) {
  Server server({[](Session& session) {
    session.Write("noise");
    Answer(session, R"({"syncServerTimeResp": {"timestamp": "1700000000"}})");
    // The single bad frame before the time message was tolerated, but a long run of them ends the
    // connection. The extra OnUpdate below shows that the error is reported once.
    for (int i = 0; i < 100; ++i) session.Write("noise");
    EXPECT_THROW(session.Read(), test::ClientDisconnected);
  }});
  DB::New("100");
  Game game;
  game.client.Launch("a", server.url, "9", "os=linux");
  ASSERT_TRUE(WaitFor([&] {
    game.client.OnUpdate();
    return game.journal.size() >= 2;
  }));
  EXPECT_FALSE(game.client.IsConnected());
  game.client.OnUpdate();
  EXPECT_EQ(game.journal, (Journal{"time 1700000000", "error InvalidData"}));
}

// Owns a connection, as a race does.
struct Owner : engine::Tracked {
  std::shared_ptr<ConnClient> Connect(const std::string& url) {
    return ConnClient::Conn({.url = url}, Bind<&Owner::OnMessage>(this),
                            Bind<&Owner::OnConned>(this), Bind<&Owner::OnClosed>(this),
                            Bind<&Owner::OnError>(this));
  }
  void OnMessage(const std::string& frame) { journal.push_back(frame); }
  void OnConned() { journal.push_back("open"); }
  void OnClosed(int code) { journal.push_back(fmt::format("closed {}", code)); }
  void OnError(const std::string& error) { journal.push_back(error); }
  // Leaves the journal empty, so the next check sees only events that came after this one.
  Journal Take() { return std::exchange(journal, {}); }

  Journal journal;
};

class ConnClientTest : public WsClientTest {
 protected:
  ConnClientTest() {
    // Attempts are visible only in the log, so their times are taken from there. The listener uses
    // this object and is therefore replaced in the destructor.
    earlier = engine::SetLogListener([this](engine::LogLevel, std::string_view text) {
      if (text.starts_with("Reconnect...")) attempts.push_back(engine::Time::Now());
    });
  }
  ~ConnClientTest() override { engine::SetLogListener(earlier); }
  bool WaitForState(ConnClient& client, ConnStates state) {
    return WaitFor([&] {
      client.DispatchMessageQueue();
      return client.GetState() == state;
    });
  }

  // Nothing listens there.
  static constexpr const char* Nowhere = "ws://127.0.0.1:1";
  // What one failed attempt reports: first the error, then the close with 1006, the code for a
  // connection lost without a closing handshake.
  const Journal lost = {"Abnormal", "closed 1006"};
  Owner owner;
  std::vector<double> attempts;  // when they began

 private:
  engine::LogListener earlier;
};

TEST_F(ConnClientTest, WaitsLongerBeforeEachAttempt) {
  const auto client = owner.Connect(Nowhere);
  ASSERT_TRUE(WaitForState(*client, ConnStates::Closed));
  EXPECT_EQ(owner.Take(), lost);
  const engine::Completion<bool> isOpen = client->Reconnect(6, false);
  while (!isOpen.IsDone()) {
    ASSERT_TRUE(WaitForState(*client, ConnStates::Closed));
    Run(0.1);
  }
  EXPECT_FALSE(isOpen.Get());
  EXPECT_EQ(owner.Take().size(), 6 * lost.size());
  ASSERT_EQ(attempts.size(), 6u);
  // The times are taken from the end, so the waits appear in reverse: 3, 3, 8, 18 and 33 seconds.
  // Six attempts have five gaps. The tolerance covers the steps of 0.1 seconds in the loop above.
  for (const double wait : {33, 18, 8, 3, 3}) {
    const double end = attempts.back();
    attempts.pop_back();
    EXPECT_NEAR(end - attempts.back(), wait, 0.2);
  }
}

TEST_F(ConnClientTest, CloseStopsReconnecting) {
  const auto client = owner.Connect(Nowhere);
  ASSERT_TRUE(WaitForState(*client, ConnStates::Closed));
  owner.Take();
  const engine::Completion<bool> waiting = client->Reconnect(6, true);
  EXPECT_EQ(client->GetState(), ConnStates::MuteReconnecting);
  // A second call during a running reconnect returns true at once and starts no attempt of its
  // own.
  EXPECT_TRUE(client->Reconnect(6, true).Get());
  ASSERT_TRUE(WaitForState(*client, ConnStates::Closed));
  // Closes between two attempts. The 5 seconds that follow exceed the first wait of 3, so a second
  // attempt would have been counted.
  client->Close();
  Run(5);
  EXPECT_FALSE(waiting.Get());
  EXPECT_EQ(attempts.size(), 1u);

  // Once closed, the client gives up after a single failed attempt, although six are allowed.
  const engine::Completion<bool> afterwards = client->Reconnect(6, true);
  ASSERT_TRUE(WaitForState(*client, ConnStates::Closed));
  Run(0);
  EXPECT_FALSE(afterwards.Get());

  const engine::Completion<bool> opening = client->Reconnect(6, false);
  client->Close();
  client->Close();
  Run(0);
  EXPECT_FALSE(opening.Get());
  EXPECT_EQ(client->GetState(), ConnStates::Closing);
  EXPECT_EQ(owner.Take(), Journal());
}

TEST_F(ConnClientTest, RejectsInvalidUrls) {
  const auto client = owner.Connect("nowhere");
  EXPECT_EQ(TakeFailures().size(), 1u);
  // The bad address surfaces twice, as a failure collected by the fixture and as an exception from
  // Get, but never through the owner's callbacks.
  EXPECT_THROW(client->Reconnect(6, false).Get(), std::invalid_argument);
  EXPECT_EQ(owner.Take(), Journal());
}

TEST_F(ConnClientTest, ResendsUnacknowledgedMessages) {
  Journal seen;
  {
    Server server({[&](Session& session) {
      for (int i = 0; i < 5; ++i) seen.push_back(session.Read());
      session.Close(1000);
    }});
    ReliableSender sender(owner.Connect(server.url));
    ASSERT_TRUE(WaitForState(*sender.client, ConnStates::Open));
    // The next numbers are 2 for "b" and 3 for "c". After the acknowledgements 3 and then 2,
    // Resend repeats "c" but not "b". Frames sent with number 0, such as "a", are not repeated
    // either.
    EXPECT_EQ(sender.IncrId(), 1);
    sender.Send(0, "a");
    for (const char* frame : {"b", "c"}) sender.Send(sender.IncrId(), frame);
    sender.OnAck(3);
    sender.OnAck(2);
    sender.Resend();
    sender.Send(0, "d");
    ASSERT_TRUE(WaitForState(*sender.client, ConnStates::Closed));
  }
  EXPECT_EQ(seen, (Journal{"a", "b", "c", "c", "d"}));
  EXPECT_EQ(owner.Take(), (Journal{"open", "closed 1000"}));
}

TEST_F(ConnClientTest, ReconnectsAfterUndispatchedClose) {
  Server server({[](Session& session) {
                   session.Write(session.Read());
                   session.Close(1011);
                 },
                 [](Session& session) { EXPECT_THROW(session.Read(), test::ClientDisconnected); }});
  const auto client = owner.Connect(server.url);
  ASSERT_TRUE(WaitForState(*client, ConnStates::Open));
  client->Send("hello");
  // While the connection is open, Reconnect has nothing to do.
  engine::Completion<bool> isOpen;
  // Nothing is dispatched here, so the echo and the close stay queued until Reconnect finds the
  // connection gone. The journal below shows that these old events still arrive, in order, before
  // the second "open".
  for (int i = 0; i < 1000 && client->GetState() == ConnStates::Open; ++i) {
    test::WaitForOtherThreads(std::chrono::milliseconds(5));
    isOpen = client->Reconnect(1, false);
  }
  ASSERT_TRUE(WaitForState(*client, ConnStates::Open));
  Run(0);
  EXPECT_TRUE(isOpen.Get());
  EXPECT_EQ(owner.Take(), (Journal{"open", "hello", "ServerError", "closed 1011", "open"}));
  client->Close();
}

TEST(ConnConfigTest, ParametersFollowTheUrlInTheirOrder) {
  ConnConfig config;
  // Without parameters the mark begins the query with a question mark; after parameters it is
  // joined with an ampersand. An empty value leaves just the name.
  EXPECT_EQ(AddParams("wss://a/b", config.param) + ReconnectTag(config), "wss://a/b?reconnect=1");
  config.param = {{"token", "x"}, {"empty", ""}, {"a", "1"}};
  EXPECT_EQ(AddParams("wss://a/b", config.param) + ReconnectTag(config),
            "wss://a/b/?token=x&empty&a=1&reconnect=1");
}

}  // namespace
}  // namespace racer::net
