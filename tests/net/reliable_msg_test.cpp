/*
 * Checks that the numbered pushes of a topic are released once and in order although frames get
 * lost, repeated, reordered or damaged. Frames go into ReliableMsg::OnReceivedData, and its
 * callbacks tell what was released, pulled or asked for. The first tests feed hand-written JSON to
 * a Client and compare its journal; the last two connect a Player to a simulated Server. Progress
 * is kept per topic in TopicData, where Local is the last number dealt with and Server the newest
 * one known, and Save writes it to the database.
 */
#include "net/ws/reliable_msg.h"

#include <numeric>
#include <random>

#include "net/db/db.h"
#include "net/push/map_entries.h"
#include "net/ws/ws_request_helper.h"
#include "proto/message_json.h"
#include "support/engine_test.h"

namespace racer::net {
namespace {

using engine::Bind;

// Writes down what ReliableMsg does, such as "6" for a released push, "finish 1", "pull 1:6-8"
// and "ask 1 2".
struct Client : engine::Tracked {
  // The interval is in seconds: after it, an unanswered pull may be repeated, and the regular
  // state request goes out at this pace.
  explicit Client(float interval = 10) : reliable(interval) {
    reliable.callbackMsg = Bind<&Client::OnMsg>(this);
    reliable.callbackResp = Bind<&Client::OnResp>(this);
    reliable.callbackTopicFinish = Bind<&Client::OnFinish>(this);
    reliable.send = Bind<&Client::OnSend>(this);
    reliable.callbackAcknowledged = Bind<&Client::OnAcknowledged>(this);
  }
  void OnAcknowledged(int first, int last) { received = {first, last}; }
  void OnMsg(const pb::GeneralMsgData& push) { Write(std::to_string(push.seqid())); }
  void OnResp(const pb::Resp& resp) { Write(fmt::format("resp {}", resp.identifier())); }
  void OnFinish(pb::TopicType topic) { Write(fmt::format("finish {}", static_cast<int>(topic))); }
  bool OnSend(const pb::Req& req) {
    std::string text = req.has_maxandminseqreq() ? "ask" : "pull";
    for (const int topic : req.maxandminseqreq().topiclist()) text += fmt::format(" {}", topic);
    for (const auto& topic : req.pullmsgbyseqlistreq().topicseqlist()) {
      const auto& numbers = topic.value().seqlist();
      text += fmt::format(" {}:{}-{}", topic.key(), numbers[0], numbers[numbers.size() - 1]);
    }
    Write(text);
    return true;
  }
  void Write(const std::string& deed) { journal += journal.empty() ? deed : ", " + deed; }

  void Receive(const char* json) {
    pb::Resp resp;
    FromJson(json, resp);
    reliable.OnReceivedData(resp.SerializeAsString());
  }

  ReliableMsg reliable;
  std::string journal;
  std::pair<int, int> received;
};

class ReliableMsgTest : public test::EngineTest {};

TEST_F(ReliableMsgTest, FollowsSequenceNumbersOfTopic) {
  struct Case {
    const char* what;
    TopicData stored;
    std::vector<const char*> frames;
    const char* journal;
    TopicData after;
  };
  // The number is passed as text so that 4294967295 can be written, which is -1 as a signed 32-bit
  // integer and must change nothing.
  const auto push = [](const char* seq) {
    // The cases keep bare pointers into these strings. A static list outlives the call and leaves
    // its elements in place as it grows.
    static std::list<std::string> frames;
    frames.push_back(fmt::format(
        R"({{"identifier": 2001, "pushData": {{"topic": "Topic_User", "seqId": {}}}}})", seq));
    return frames.back().c_str();
  };
  // A topic below minSeq moves up to it: from 3 it goes to 10, and only 11-12 is pulled. A state
  // below the stored number resets the topic only if this client has not received a newer push
  // itself. With 20 stored, a state of 12 leads back to 12, so that 13 is released; after push 13
  // has arrived, the same state is merely late, and 14 follows without a pull.
  const char* newest12 = R"({"identifier": 1001, "maxAndMinSeqResp":
      {"convMaxAndMinSeq": {"1": {"maxSeq": 12, "minSeq": 10}}}})";
  const char* newest8 = R"({"identifier": 1001, "maxAndMinSeqResp":
      {"convMaxAndMinSeq": {"1": {"maxSeq": 8}}}})";
  // Numbers missing at the start of an answer are passed over: after the pull of 1-500, the pushes
  // 4, 5 and 6 are released, and the next pull asks for 7-506, again 500 numbers.
  const char* pulled4to6 = R"({"identifier": 1002, "pullMsgBySeqListResp": {"topicMsgDataList":
      {"1": {"msgDataList": [{"seqId": 4}, {"seqId": 5}, {"seqId": 6}]}}}})";
  // needSync moves the topic on to lastSeqId without releasing anything: 5 becomes 40, but 50
  // stays, so this does not lead backwards.
  const char* skipTo40 = R"({"identifier": 1002, "pullMsgBySeqListResp":
      {"topicMsgDataList": {"1": {"needSync": 1, "lastSeqId": 40}}}})";
  // An empty answer writes off the whole range that was pulled, or the client would keep asking
  // for it. After the pull of 4-503, Local becomes 503 and 504-700 is next.
  const char* pulledNothing = R"({"identifier": 1002, "pullMsgBySeqListResp":
      {"topicMsgDataList": {"1": {}}}})";
  // Each row has the stored topic, Local and Server, the frames, the expected journal and the
  // progress afterwards. In "a gap", 5 is the last one released, so push 8 has to wait: 6-8 is
  // pulled, Server rises to 8 and Local stays at 5.
  const Case cases[] = {
      {"the first push", {1, 0, 0}, {push("1")}, "1, finish 1", {1, 1, 1}},
      {"a gap", {1, 5, 5}, {push("8")}, "pull 1:6-8", {1, 5, 8}},
      {"old pushes", {1, 5, 5}, {push("5"), push("3")}, "", {1, 5, 5}},
      {"a negative number", {1, 5, 5}, {push("4294967295")}, "", {1, 5, 5}},
      {"up to the newest", {1, 5, 7}, {push("6"), push("7")}, "6, 7, finish 1", {1, 7, 7}},
      {"a state with new pushes", {1, 3, 7}, {newest12}, "pull 1:11-12", {1, 10, 12}},
      {"a state without new pushes", {1, 12, 12}, {newest12}, "", {1, 12, 12}},
      {"a state after a lost pull", {1, 5, 8}, {newest8}, "pull 1:6-8", {1, 5, 8}},
      {"a server restored from a backup",
       {1, 20, 20},
       {newest12, push("13")},
       "finish 1, 13",
       {1, 13, 13}},
      {"a state older than the last push",
       {1, 12, 12},
       {newest12, push("13"), newest12, push("14")},
       "13, finish 1, 14",
       {1, 14, 14}},
      {"a first state older than the last push",
       {1, 12, 12},
       {push("13"), newest12, push("14")},
       "13, finish 1, 14",
       {1, 14, 14}},
      {"pulled twice", {1, 4, 6}, {pulled4to6, pulled4to6}, "5, 6, finish 1", {1, 6, 6}},
      {"late pull", {1, 7, 7}, {pulled4to6, push("7")}, "finish 1", {1, 7, 7}},
      {"skipped pushes", {1, 5, 7}, {skipTo40}, "", {1, 40, 40}},
      {"pushes skipped too late", {1, 50, 50}, {skipTo40}, "", {1, 50, 50}},
      {"more pushes than one request may pull",
       {1, 0, 0},
       {push("2000000000"), pulled4to6},
       "pull 1:1-500, 4, 5, 6, pull 1:7-506",
       {1, 6, 2'000'000'000}},
      {"pushes that the server does not have",
       {1, 3, 3},
       {push("700"), pulledNothing},
       "pull 1:4-503, pull 1:504-700",
       {1, 503, 700}},
  };
  DB::New("100");
  for (const Case& c : cases) {
    DB::ReplaceAll<TopicData>({c.stored});
    Client client;
    for (const char* frame : c.frames) client.Receive(frame);
    EXPECT_EQ(client.journal, c.journal) << c.what;
    client.reliable.Save();
    const TopicData after = *DB::Get<TopicData>(1);
    EXPECT_EQ(std::pair(after.Local, after.Server), std::pair(c.after.Local, c.after.Server))
        << c.what;
  }
}

TEST_F(ReliableMsgTest, PullsMissingRecordsOnceAndKeepsTheRest) {
  const auto push = [](int seq) {
    return fmt::format(
        R"({{"identifier": 2001, "pushData": {{"topic": "Topic_User", "seqId": {}}}}})", seq);
  };
  const char* pulled = R"({"identifier": 1002, "pullMsgBySeqListResp": {"topicMsgDataList":
      {"1": {"msgDataList": [{"seqId": 2}, {"seqId": 3}]}}}})";
  DB::New("100");
  Client client;
  // 3 reveals the gap and leads to a pull of 2-3. While that is open, 4, 6 and 7 are held without
  // another request.
  for (const int seq : {1, 3, 4, 6, 7}) client.Receive(push(seq).c_str());
  EXPECT_EQ(std::exchange(client.journal, ""), "1, finish 1, pull 1:2-3");
  client.Receive(pulled);
  // 4 was held and follows at once. The new pull ends at 6, the first number held after the gap,
  // and not at 7.
  EXPECT_EQ(std::exchange(client.journal, ""), "2, 3, 4, pull 1:5-6");
  // The answer got lost.
  Run(10.1);
  // The pull has been open for longer than the interval, so this push repeats it. Push 5 then
  // closes the gap itself and frees all that was held up to 8.
  client.Receive(push(8).c_str());
  client.Receive(push(5).c_str());
  EXPECT_EQ(client.journal, "pull 1:5-6, 5, 6, 7, 8");
}

TEST_F(ReliableMsgTest, PullsAllRecordsIntoNewDatabase) {
  DB::New("100");
  DB::ReplaceAll<TopicData>({{1, 5, 5}});
  Client client;
  client.Receive(R"({"identifier": 2001, "pushData": {"topic": "Topic_User", "seqId": 6}})");
  DB::New("200");
  // The progress belongs to the old database and must not get into the new one. With 6 stored
  // there, push 7 would be released alone and the new database would never get 1 to 6.
  client.reliable.Save();
  EXPECT_FALSE(DB::IsTableExist<TopicData>());
  client.Receive(R"({"identifier": 2001, "pushData": {"topic": "Topic_User", "seqId": 7}})");
  EXPECT_EQ(client.journal, "6, finish 1, pull 1:1-7");
}

// A handler may replace the database, for example because the disk is full.
TEST_F(ReliableMsgTest, HandlersMayReplaceTheDatabaseAndSend) {
  struct Replacer : Client {
    void Replace(const pb::GeneralMsgData& push) {
      OnMsg(push);
      // This happens in the middle of a release: push 1 frees the held push 2, which must still
      // follow although the database was replaced in between.
      DB::New("200");
      reliable.RequestAck();
    }
  };
  DB::New("100");
  Replacer client;
  client.reliable.callbackMsg = Bind<&Replacer::Replace>(&client);
  client.Receive(R"({"identifier": 2001, "pushData": {"topic": "Topic_User", "seqId": 2}})");
  client.Receive(R"({"identifier": 2001, "pushData": {"topic": "Topic_User", "seqId": 1}})");
  EXPECT_EQ(client.journal, "pull 1:1-2, 1, 2, finish 1");
}

TEST_F(ReliableMsgTest, PassesOnUnnumberedRecords) {
  DB::New("100");
  Client client;
  // A missing seqId reads as 0. Such a push is passed on at once and leaves no progress behind, so
  // Save creates no table.
  client.Receive(R"({"identifier": 2001, "pushData": {"topic": "Topic_Chat"}})");
  client.Receive(R"({"identifier": 42})");
  client.Receive(R"({"identifier": 2001})");
  EXPECT_EQ(client.journal, "0, resp 42");
  EXPECT_FALSE(client.reliable.OnReceivedData("nonsense"));
  client.reliable.Save();
  EXPECT_FALSE(DB::IsTableExist<TopicData>());
}

TEST_F(ReliableMsgTest, RequestsStateOfIncompleteTopics) {
  Client client;
  client.reliable.Run();
  client.reliable.Run();
  // This is longer than the interval, but no state has arrived yet, so nothing is asked.
  Run(11);
  EXPECT_EQ(client.journal, "");
  client.Receive(R"({"identifier": 1001, "maxAndMinSeqResp": {"convMaxAndMinSeq":
      {"3": {"maxSeq": 2, "minSeq": 2}, "1": {"maxSeq": 4, "minSeq": 4}}}})");
  Run(10);
  // Both topics start at their minSeq, which is also their newest number, so nothing is pulled.
  // Run was called twice, yet one request goes out, with the topics in the order of the state.
  EXPECT_EQ(std::exchange(client.journal, ""), "finish 3, finish 1, ask 3 1");
  client.Receive(R"({"identifier": 1001, "maxAndMinSeqResp": {"convMaxAndMinSeq":
      {"3": {"maxSeq": 2, "minSeq": 2}}}})");
  Run(10);
  EXPECT_EQ(std::exchange(client.journal, ""), "ask");
  client.Receive(R"({"identifier": 2001, "pushData": {"topic": "Topic_User", "seqId": 6}})");
  client.reliable.Close();
  client.reliable.Run();
  Run(10);
  EXPECT_EQ(std::exchange(client.journal, ""), "pull 1:5-6, ask 1");
  client.reliable.Close();
  Run(20);
  EXPECT_EQ(client.journal, "");
}

TEST_F(ReliableMsgTest, ReportsAcknowledgedRequests) {
  constexpr const char* State = R"({"identifier": 1001, "maxAndMinSeqResp": {}})";
  Client client;
  const auto ask = [&] { return client.reliable.RequestAck(); };
  client.reliable.Run();
  client.Receive(State);
  const int first = ask(), second = ask();
  // Two requests are open, and a single state answers only the older one.
  client.Receive(State);
  EXPECT_EQ(client.received.second, first);
  client.reliable.Close();
  client.reliable.Run();
  const int third = ask();
  client.Receive(State);  // the server sends the first one without a request
  EXPECT_EQ(client.received.second, first);
  EXPECT_TRUE(client.reliable.IsStateOlderThan(third));
  EXPECT_FALSE(client.reliable.IsStateOlderThan(ask()));
  client.Receive(State);
  EXPECT_EQ(client.received.second, third);
  EXPECT_GT(client.received.first, second) << "must ignore requests of the closed connection";
  const int last = ask();
  Run(25);
  EXPECT_EQ(client.received.second, third);
  Run(20);
  EXPECT_GE(client.received.second, last)
      << "must count as received if the connection stays up without an answer";
}

// The server's side of numbered topics, over a connection that loses, repeats and reorders pushes.
class Server {
 public:
  static constexpr int Topics = 3;

  void Push(int topic) {
    auto& pushes = topics[topic];
    pb::Resp resp;
    resp.set_identifier(IdentifierConst::PushMsg);
    pb::GeneralMsgData& push = *resp.mutable_pushdata();
    push.set_topic(static_cast<pb::TopicType>(topic));
    // Numbers start at 1, so push n lies at index n - 1, which Receive relies on.
    push.set_seqid(static_cast<std::uint32_t>(pushes.size() + 1));
    pushes.push_back(push);
    // On average, one push in ten is lost, one is sent twice and one trades places with one of the
    // last five frames, itself included. A lost push stays in topics, where a pull still finds it.
    const int chance = Random(10);
    if (chance != 0) line.push_back(resp.SerializeAsString());
    if (chance == 1) line.push_back(line.back());
    if (chance == 2)
      std::swap(line.back(), line[line.size() - 1 - Random(std::min<int>(line.size(), 5))]);
  }
  void SendState(const std::set<int>& asked) {
    pb::Resp resp;
    resp.set_identifier(IdentifierConst::MaxAndMinSeq);
    for (const auto& [topic, pushes] : topics) {
      if (!asked.contains(topic)) continue;
      pb::MaxAndMinSeqEntry& entry = *resp.mutable_maxandminseqresp()->add_convmaxandminseq();
      entry.set_key(topic);
      entry.mutable_value()->set_maxseq(static_cast<std::uint32_t>(pushes.size()));
    }
    line.push_back(resp.SerializeAsString());
  }
  void Receive(const pb::Req& req) {
    const auto& asked = req.maxandminseqreq().topiclist();
    if (req.has_maxandminseqreq()) SendState({asked.begin(), asked.end()});
    if (!req.has_pullmsgbyseqlistreq()) return;
    pb::Resp resp;
    resp.set_identifier(IdentifierConst::PullMsgBySeqList);
    for (const auto& wanted : req.pullmsgbyseqlistreq().topicseqlist()) {
      pb::MsgDataListEntry& entry = *resp.mutable_pullmsgbyseqlistresp()->add_topicmsgdatalist();
      entry.set_key(wanted.key());
      const auto& pushes = topics[wanted.key()];
      for (const std::uint32_t seq : wanted.value().seqlist()) {
        if (seq <= pushes.size()) *entry.mutable_value()->add_msgdatalist() = pushes[seq - 1];
      }
    }
    line.push_back(resp.SerializeAsString());
  }
  int Random(int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); }

  std::map<int, std::vector<pb::GeneralMsgData>> topics;
  std::deque<std::string> line;  // frames on their way to the client

 private:
  std::mt19937 random{7};
};

// Delivers the server's frames to a ReliableMsg, which is replaced at each restart.
struct Player : engine::Tracked {
  explicit Player(Server& server) : server(server) { Start(); }
  // Serves as first start and as restart. A new ReliableMsg knows only the saved progress, while
  // received belongs to the Player and goes on through all restarts.
  void Start() {
    DB::New("100");
    reliable = std::make_unique<ReliableMsg>(10);
    reliable->callbackMsg = Bind<&Player::OnMsg>(this);
    reliable->callbackTopicFinish = Bind<&Player::OnFinish>(this);
    reliable->send = Bind<&Player::OnSend>(this);
    Connect();
  }
  void Connect() {
    // Frames under way are lost with the old connection. This has to come before SendState, whose
    // frame tells the client what it missed.
    server.line.clear();
    reliable->Run();
    server.SendState({1, 2, 3});
  }
  void Dispatch(std::size_t most) {
    for (; most > 0 && !server.line.empty(); --most) {
      // The frame leaves the line first, because handling it can send a request whose answer is
      // appended to the same line at once.
      const std::string frame = std::move(server.line.front());
      server.line.pop_front();
      reliable->OnReceivedData(frame);
    }
  }
  void OnMsg(const pb::GeneralMsgData& push) { received[push.topic()].push_back(push.seqid()); }
  void OnFinish(pb::TopicType) {}
  bool OnSend(const pb::Req& req) {
    server.Receive(req);
    return true;
  }

  Server& server;
  std::unique_ptr<ReliableMsg> reliable;
  std::map<int, std::vector<std::uint32_t>> received;
};

TEST_F(ReliableMsgTest, DeliversEachRecordOnceAndInOrder) {
  Server server;
  Player player(server);
  for (int i = 0; i < 10'000; ++i) {
    server.Push(1 + server.Random(Server::Topics));
    player.Dispatch(server.Random(4));
    if (i % 100 == 0) Run(1);
    if (server.Random(200) == 0) {
      player.reliable->Close();
      player.Connect();
    }
    if (server.Random(1000) == 0) {
      // Without this, the new ReliableMsg would start from older numbers and release pushes twice.
      player.reliable->Save();
      player.Start();
    }
  }
  // The last pushes may be lost with nothing after them to reveal the gap. A new state names the
  // newest numbers, and the high limit lets the pulls and their answers run through.
  player.Connect();
  player.Dispatch(1'000'000);
  for (const auto& [topic, pushes] : server.topics) {
    std::vector<std::uint32_t> all(pushes.size());
    std::iota(all.begin(), all.end(), 1u);
    EXPECT_EQ(player.received[topic], all) << topic;
  }
}

TEST_F(ReliableMsgTest, SurvivesDamagedFrames) {
  Server server;
  Player player(server);
  for (int i = 0; i < 20; ++i) server.Push(1 + i % Server::Topics);
  // Adds the answer to a pull, so that all three kinds of frames get damaged: the state from the
  // Player's start, pushes and this one.
  server.Receive([] {
    pb::Req req;
    FromJson(R"({"pullMsgBySeqListReq": {"topicSeqList": {"1": {"seqList": [1, 2, 3]}}}})", req);
    return req;
  }());
  const std::vector<std::string> frames(server.line.begin(), server.line.end());
  int unreadable = 0;
  for (int i = 0; i < 10'000; ++i) {
    std::string frame = frames[server.Random(frames.size())];
    for (int changes = 1 + server.Random(3); changes > 0; --changes) {
      frame[server.Random(frame.size())] = static_cast<char>(server.Random(256));
    }
    if (server.Random(4) == 0) frame.resize(server.Random(frame.size()));
    if (!player.reliable->OnReceivedData(frame)) ++unreadable;
    // A damaged frame that is still readable can cause a pull, and the answers would pile up here.
    server.line.clear();
  }
  EXPECT_GT(unreadable, 0);
  player.reliable->Save();
}

}  // namespace
}  // namespace racer::net
