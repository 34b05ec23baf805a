#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <poll.h>
#include <sys/resource.h>
#include <unistd.h>

#include <atomic>
#include <boost/asio/error.hpp>
#include <boost/json.hpp>
#include <deque>
#include <filesystem>
#include <map>
#include <mutex>
#include <optional>
#include <thread>

#include "engine/base/log.h"
#include "engine/net/url.h"
#include "net/http/http_encoder.h"
#include "proto/launch.pb.h"
#include "proto/match.pb.h"
#include "proto/sync.pb.h"
#include "server/players.h"
#include "social/base/constant.h"
#include "social/chat/chat_const.h"
#include "support/message_fuzzer.h"
#include "support/other_threads.h"
#include "support/raw_client.h"
#include "support/tested_server.h"

namespace racer::server {
namespace {

using namespace server_api_params;
using test::RawClient;

// The factor by which the sanitizers slow the server down.
#if __has_feature(address_sanitizer)
constexpr int Slowness = 10;
#else
constexpr int Slowness = 1;
#endif
// The longest time that any client may wait for an answer, in seconds.
constexpr double MaxAnswerTime = Slowness > 1 ? 3 : 1;
// A generous timeout for what the server does eventually.
constexpr auto EventualTimeout = std::chrono::minutes(10);

// What a modified client can use in an attack.
struct Stage {
  test::TestedServer& server;
  const std::string url;
  const std::string token;  // of the attacker
  RawClient client;         // of the attacker, signed in
  RawClient& friendClient;  // of another player, signed in
};

// An attack by a modified client: one row of the table below. It may throw once the server has
// closed the connection.
struct Attack {
  const char* name;
  void (*run)(Stage&);
};

void PrintTo(const Attack& attack, std::ostream* out) { *out << attack.name; }

class HostileTest : public testing::TestWithParam<Attack> {
 protected:
  using Balances = std::map<int, std::int64_t>;

  HostileTest() { Restart(); }
  ~HostileTest() override {
    server.reset();
    std::filesystem::remove_all(folder);
  }

  void Restart() {
    server.reset();
    server.emplace(ServerOptions{folder});
    url = server->GetHttpUrl();
  }
  // Signs in completely, and returns the player's balances.
  static Balances Enter(RawClient& client) {
    const auto base = client.Await<SyncBaseResp>("game.user.base.sync");
    Balances balances;
    for (const auto& entry : base.item()) {
      balances[entry.key()] = entry.value();
    }
    client.Enter();
    return balances;
  }

  const std::filesystem::path folder =
      std::filesystem::temp_directory_path() / ("racer-hostile-" + std::to_string(getpid()));
  std::optional<test::TestedServer> server;
  std::string url;
};

// After any attack, the attacker has gained nothing, and other players find everything unchanged,
// even after a restart of the server.
TEST_P(HostileTest, AttackGainsNothingAndHarmsNoPlayer) {
  const std::string token = RawClient::SignIn(url, "intruder");
  const std::string friendToken = RawClient::SignIn(url, "friend");
  RawClient other(url, friendToken);
  const Balances friends = Enter(other);
  Stage stage{*server, url, token, {url, token}, other};
  const Balances before = Enter(stage.client);
  try {
    GetParam().run(stage);
  } catch (const std::exception&) {
    // The server has disconnected the client.
  }
  RawClient again(url, friendToken);
  EXPECT_EQ(Enter(again), friends);
  Restart();
  EXPECT_EQ(RawClient::SignIn(url, "friend"), friendToken);
  RawClient later(url, friendToken), intruder(url, token);
  EXPECT_EQ(Enter(later), friends);
  for (const auto& [item, count] : Enter(intruder)) {
    const auto had = before.find(item);
    EXPECT_LE(count, had == before.end() ? 0 : had->second) << "of item " << item;
  }
}

void SendOnReplacedConnection(Stage& stage) {
  { const RawClient newer(stage.url, stage.token); }
  for (int i = 0; i < 100; ++i)
    stage.client.Send("launch.config.confirm", LaunchConfigConfirmReq());
}

sockaddr_in GetServerAddress(const std::string& url) {
  return {.sin_family = AF_INET,
          .sin_port = htons(std::stoi(engine::ParseUrl(url)->port)),
          .sin_addr = {htonl(INADDR_LOOPBACK)}};
}

void ExhaustFileDescriptors(Stage& stage) {
  // A sanitizer needs a free descriptor when it first sees a type. Uses the type of the expected
  // error now, because no descriptor is free later.
  engine::LogInfo(boost::system::error_code(boost::asio::error::no_descriptors).message());
  static std::atomic<bool> isRefused;
  isRefused = false;
  const auto before = engine::SetLogListener([](engine::LogLevel, std::string_view line) {
    if (line.starts_with("Cannot accept connections")) isRefused = true;
  });
  rlimit limit;
  getrlimit(RLIMIT_NOFILE, &limit);
  const rlimit low{256, limit.rlim_max};
  setrlimit(RLIMIT_NOFILE, &low);
  // One more connection, which the server cannot accept.
  std::vector<int> used{socket(AF_INET, SOCK_STREAM, 0)};
  for (int file = dup(0); file >= 0; file = dup(0)) used.push_back(file);
  const sockaddr_in address = GetServerAddress(stage.url);
  EXPECT_EQ(connect(used[0], reinterpret_cast<const sockaddr*>(&address), sizeof address), 0);
  const auto end = std::chrono::steady_clock::now() + EventualTimeout;
  while (!isRefused && std::chrono::steady_clock::now() < end) usleep(100);
  for (const int file : used) close(file);
  setrlimit(RLIMIT_NOFILE, &limit);
  engine::SetLogListener(before);
  EXPECT_TRUE(isRefused);
}

void RequestWithoutReading(Stage& stage) {
  SyncUserInfoResp user;
  user.mutable_userinfo()->set_ext(std::string(5'000'000, 'x'));
  stage.server.PushNumbered(Topic_User, SocketEvent<No, Empty>{"game.test"}, &user);
  Req request;
  auto& wanted = *request.mutable_pullmsgbyseqlistreq()->mutable_topicseqlist()->Add();
  wanted.set_key(Topic_User);
  wanted.mutable_value()->add_seqlist(1);
  const auto end = std::chrono::steady_clock::now() + EventualTimeout;
  EXPECT_ANY_THROW({
    while (std::chrono::steady_clock::now() < end) {
      stage.client.SendFrame(request.SerializeAsString());
      test::WaitForOtherThreads(std::chrono::milliseconds(1));
    }
  });
}

// Returns the longest wait for an answer, in seconds. Counts the received events by name.
double MeasureAnswers(RawClient& client, std::map<std::string, int>* received = nullptr) {
  double longest = 0;
  for (int i = 0; i < 20; ++i) {
    const test::SchedulingDelay delay;
    const auto start = std::chrono::steady_clock::now();
    client.Send("friend.list", GetFriendListReq());
    for (bool isAnswered = false; !isAnswered;) {
      const std::string event = client.Read().pushdata().event();
      isAnswered = event == "friend.list";
      if (received) ++(*received)[event];
    }
    const std::chrono::duration<double> time = std::chrono::steady_clock::now() - start;
    longest = std::max(longest, (time - delay.Get()).count());
  }
  return longest;
}

// Together, the clients exceed the limit of unread answers, each by about the same amount.
void RequestAsManyPlayersWithoutReading(Stage& stage) {
  constexpr int Names = 64, Times = 14;
  std::vector<std::unique_ptr<RawClient>> clients;
  for (int i = 0; i < Names; ++i) {
    const std::string token = RawClient::SignIn(stage.url, fmt::format("mute {}", i));
    clients.push_back(std::make_unique<RawClient>(stage.url, token));
    clients.back()->Enter();
  }
  SyncUserInfoResp user;
  user.mutable_userinfo()->set_ext(std::string(500'000, 'x'));
  stage.server.PushNumbered(Topic_User, SocketEvent<No, Empty>{"game.test"}, &user);
  for (const auto& client : clients) client->Await<SyncUserInfoResp>("game.test");
  Req request;
  auto& wanted = *request.mutable_pullmsgbyseqlistreq()->mutable_topicseqlist()->Add();
  wanted.set_key(Topic_User);
  wanted.mutable_value()->add_seqlist(1);
  for (int i = 0; i < Times; ++i) {
    for (const auto& client : clients) {
      try {
        client->SendFrame(request.SerializeAsString());
      } catch (const std::exception&) {
        // The server has already disconnected this client to make room.
      }
    }
  }
  // Requests are handled in turn. A client notices only on sending that it was disconnected.
  Req question;
  question.mutable_maxandminseqreq();
  const auto isOpen = [&](const auto& client) {
    try {
      client->SendFrame(question.SerializeAsString());
    } catch (const std::exception&) {
      return false;
    }
    return client->IsOpen();
  };
  const auto end = std::chrono::steady_clock::now() + EventualTimeout;
  while (std::ranges::all_of(clients, isOpen) && std::chrono::steady_clock::now() < end) {
    EXPECT_LT(MeasureAnswers(stage.friendClient), MaxAnswerTime);
  }
  const auto stay = std::ranges::count_if(clients, isOpen);
  EXPECT_GT(stay, 0);
  EXPECT_LT(stay, Names);
}

void RequestMillionsOfPushes(Stage& stage) {
  Req request;
  auto& wanted = *request.mutable_pullmsgbyseqlistreq()->mutable_topicseqlist()->Add();
  wanted.set_key(Topic_User);
  for (int i = 0; i < 250'000; ++i) wanted.mutable_value()->add_seqlist(1'000'000 + i * 64);
  constexpr int Times = 16;
  for (int i = 0; i < Times; ++i) stage.client.SendFrame(request.SerializeAsString());
  while (!stage.client.Read().has_pullmsgbyseqlistresp()) continue;
}

void SignInWithInvalidUtf8(Stage& stage) {
  EXPECT_EQ(RawClient::SignIn(stage.url, "\xff\xfe device"), "");
}

void SignInWithoutAPlatform(Stage& stage) {
  const std::string endless = std::string(10'000, 'x');
  for (const std::string& identity :
       {std::string(R"({"id":"somebody"})"), std::string(R"({"authType":77,"id":"somebody"})"),
        R"({"authType":2,"id":")" + endless + R"("})"}) {
    std::string reply;
    EXPECT_NO_THROW(reply = RawClient::Post(stage.url, "/passport/third/register", identity));
    EXPECT_NE(reply.find("no identity"), std::string::npos);
  }
  EXPECT_ANY_THROW(
      RawClient::Post(stage.url, "/passport/third/register", std::string(200'000, 'x')));
}

void SendEndlessLists(Stage& stage) {
  HomeAthleteLayoutSaveReq home;
  for (int i = 0; i < 300'000; ++i) home.add_athletelayoutlist(7);  // an unknown athlete
  stage.client.Send("home.athlete.layout.save", home);
  EXPECT_ANY_THROW(stage.client.Await<HomeSelfLayout>("game.home.self.layout.sync"));
}

std::string GetUserId(const std::string& url, const std::string& device) {
  const auto reply = boost::json::parse(RawClient::Post(url, "/passport/guest/register", device));
  return std::to_string(reply.at("data").at("userId").as_int64());
}

// Pulls these chat messages. Returns the newest number that has arrived.
std::uint32_t PullChat(RawClient& client, std::uint32_t first, std::uint32_t end) {
  Req missing, state;
  auto& numbers = *missing.mutable_pullmsgbyseqlistreq()->mutable_topicseqlist()->Add();
  numbers.set_key(Topic_Chat);
  for (std::uint32_t number = first; number <= end; ++number)
    numbers.mutable_value()->add_seqlist(number);
  client.SendFrame(missing.SerializeAsString());
  state.mutable_maxandminseqreq();
  client.SendFrame(state.SerializeAsString());
  std::uint32_t last = 0;
  for (bool isWhole = false; !isWhole;) {
    const Resp answer = client.Read();
    isWhole = last > 0 && answer.has_maxandminseqresp();
    for (const auto& topic : answer.pullmsgbyseqlistresp().topicmsgdatalist())
      last = topic.value().msgdatalist().rbegin()->seqid();
  }
  return last;
}

// A new device of the friend must be able to receive all of it.
void FloodFriendWithMessages(Stage& stage) {
  const std::string friendId = GetUserId(stage.url, "friend");
  AddFriendReq request;
  request.mutable_commid()->set_touserid(friendId);
  stage.client.Send("friend.add", request);
  request.mutable_commid()->set_touserid(GetUserId(stage.url, "intruder"));
  stage.friendClient.Send("friend.add", request);
  stage.client.Await<MsgData>("im.msg.receive");  // they are friends

  constexpr int Letters = 511;
  MsgData letter;
  letter.set_sessiontype(social::ChatConst::SingleChatType);
  letter.set_contenttype(social::Constant::Text);
  letter.set_recvid(friendId);
  letter.set_clientmsgid("1");
  letter.set_content(std::string(1 << 14, 'x'));
  for (int i = 0; i < Letters; ++i)
    stage.server.PushNumbered(Topic_Chat, Events::ImMsgReceive, &letter);
  RawClient next(stage.url, RawClient::SignIn(stage.url, "friend"));
  std::uint32_t last = 0;
  EXPECT_NO_THROW(while (last <= Letters) last = PullChat(next, last + 1, Letters + 1));
}

void PayWithInvalidCounts(Stage& stage) {
  constexpr std::int64_t Most = std::numeric_limits<std::int64_t>::max();
  constexpr int Coin = 201, GoldWhistle = 10122, Gem = 901;
  for (const int item : {Coin, GoldWhistle}) {
    for (const std::vector<std::int64_t>& counts :
         {std::vector<std::int64_t>{0}, {-1'000'000}, {Most, Most, 2}, {Most, Most, 1'000'000}}) {
      PvpSingleMatchReq race;
      for (const std::int64_t count : counts) {
        race.add_selectitems()->set_itemid(item);
        race.mutable_selectitems()->rbegin()->set_itemcnt(count);
      }
      stage.client.Send("pvp.match", race);
    }
  }
  for (const int count : {-1000, std::numeric_limits<int>::max() / 1000 * 1000}) {
    ShopItemConvertReq exchange;
    exchange.set_consumeid(Gem);
    exchange.set_convertid(Coin);
    exchange.set_convertcnt(count);
    stage.client.Send("shop.item.convert", exchange);
    stage.client.Await<ItemChangeResp>("shop.item.convert");  // refused
  }
}

void FloodWithRequests(Stage& stage) {
  AddFriendReq request;
  HomePraiseReq like;
  HomeCancelPraiseReq dislike;
  request.mutable_commid()->set_touserid(GetUserId(stage.url, "friend"));
  like.set_praiseuserid(request.commid().touserid());
  dislike.set_praiseuserid(request.commid().touserid());
  const auto start = std::chrono::steady_clock::now();
  for (int i = 0; i < 50; ++i) stage.client.Send("friend.add", request);
  try {
    for (int i = 0; i < 10'000; ++i) {
      stage.client.Send("home.praise", like);
      stage.client.Send("home.cancel.praise", dislike);
    }
  } catch (const std::exception&) {
    // The server accepts no more for now.
  }
  std::map<std::string, int> received;
  EXPECT_LT(MeasureAnswers(stage.friendClient, &received), MaxAnswerTime);
  EXPECT_EQ(received["friend.notification"], 1);
  // The server handles ten of these requests per second, and a few more in a burst.
  const std::chrono::duration<double> time = std::chrono::steady_clock::now() - start;
  EXPECT_LT(received["user.update.base"], 30 + 10 * time.count());
}

void SendInvalidData(Stage& stage) {
  static std::mutex mutex;
  static std::vector<std::string> lines;
  lines.clear();
  const auto start = std::chrono::steady_clock::now();
  const auto before = engine::SetLogListener([](engine::LogLevel, std::string_view line) {
    const std::lock_guard lock(mutex);
    lines.emplace_back(line);
  });
  const std::string event = "\x1b[2J\n" + std::string(60'000, 'x');
  for (int i = 0; i < 50; ++i) stage.client.Send(event, GetFriendListReq());
  for (int i = 0; i < 50; ++i) stage.client.SendFrame("\xff nothing");
  stage.client.Send("friend.list", GetFriendListReq());
  stage.client.Await<GetFriendListResp>("friend.list");
  engine::SetLogListener(before);
  const std::lock_guard lock(mutex);
  EXPECT_GT(lines.size(), 0u);
  const auto time = std::chrono::steady_clock::now() - start;
  const auto minutes = std::chrono::ceil<std::chrono::minutes>(time).count() + 1;  // at most
  EXPECT_LE(lines.size(), 21u * minutes);
  for (const std::string& line : lines) {
    EXPECT_LT(line.size(), 200u);
    EXPECT_EQ(line.find_first_of("\n\x1b"), std::string::npos);
  }
}

void DownloadTablesWithoutReading(Stage& stage) {
  constexpr int Connections = 1500;
  const sockaddr_in address = GetServerAddress(stage.url);
  constexpr std::string_view Request = "GET /tables/lang_de HTTP/1.1\r\nHost: x\r\n\r\n";
  std::vector<int> sockets;
  for (int i = 0; i < Connections; ++i) {
    sockets.push_back(socket(AF_INET, SOCK_STREAM, 0));
    if (connect(sockets.back(), reinterpret_cast<const sockaddr*>(&address), sizeof address) != 0)
      break;
    send(sockets.back(), Request.data(), Request.size(), MSG_NOSIGNAL);
  }
  EXPECT_LT(MeasureAnswers(stage.friendClient), MaxAnswerTime);
  EXPECT_NE(RawClient::SignIn(stage.url, "friend"), "");
  const auto isOpen = [](int file) {
    pollfd state{.fd = file, .events = POLLRDHUP};
    return poll(&state, 1, 0) == 0;
  };
  EXPECT_LT(std::ranges::count_if(sockets, isOpen), Connections / 4);
  for (const int file : sockets) close(file);
}

// The server allows more connections without a player the more players there are.
void FloodWithoutSigningIn(Stage& stage) {
  constexpr int Players = 40, Connections = 2000;
  std::vector<std::unique_ptr<RawClient>> players;
  for (int i = 0; i < Players; ++i) {
    const std::string token = RawClient::SignIn(stage.url, fmt::format("player {}", i));
    players.push_back(std::make_unique<RawClient>(stage.url, token));
  }
  const std::string body = *net::HttpEncoder().Encode("intruder");
  const std::string request = fmt::format(
      "POST /passport/guest/register HTTP/1.1\r\nContent-Length: {}\r\n\r\n{}", body.size(), body);
  const auto ask = [&](int file) { send(file, request.data(), request.size(), MSG_NOSIGNAL); };
  const sockaddr_in address = GetServerAddress(stage.url);
  std::vector<pollfd> sockets;
  for (int i = 0; i < Connections; ++i) {
    sockets.push_back({.fd = socket(AF_INET, SOCK_STREAM, 0), .events = POLLIN});
    connect(sockets.back().fd, reinterpret_cast<const sockaddr*>(&address), sizeof address);
    ask(sockets.back().fd);
  }
  std::atomic<bool> isOver = false;
  std::thread caller([&] {
    while (!isOver) {
      poll(sockets.data(), sockets.size(), 10);
      for (const pollfd& one : sockets) {
        char answer[2000];
        if (one.revents & POLLIN && recv(one.fd, answer, sizeof answer, 0) > 0) ask(one.fd);
      }
    }
  });
  std::this_thread::sleep_for(std::chrono::seconds(1));
  EXPECT_LT(MeasureAnswers(stage.friendClient), 0.05 * Slowness);
  isOver = true;
  caller.join();
  for (const pollfd& one : sockets) close(one.fd);
}

// Other clients must still be able to connect, for example to a race.
void FloodWithConnections(Stage& stage) {
  const sockaddr_in address = GetServerAddress(stage.url);
  std::atomic<bool> isOver = false;
  std::vector<std::thread> callers;
  for (int i = 0; i < 3; ++i) {
    callers.emplace_back([&] {
      // Keeps connections waiting at all times, but not so many that the system rejects others.
      constexpr std::size_t Most = 500;
      std::deque<int> calls;
      while (!isOver || !calls.empty()) {
        if (isOver || calls.size() == Most) {
          char nothing;
          recv(calls.front(), &nothing, 1, 0);  // until the server closes it
          close(calls.front());
          calls.pop_front();
          continue;
        }
        calls.push_back(socket(AF_INET, SOCK_STREAM, 0));
        // Uses another local address, so that the ports of other clients do not run out.
        constexpr int Later = 1;
        setsockopt(calls.back(), IPPROTO_IP, IP_BIND_ADDRESS_NO_PORT, &Later, sizeof Later);
        const sockaddr_in home{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK + 1)}};
        bind(calls.back(), reinterpret_cast<const sockaddr*>(&home), sizeof home);
        connect(calls.back(), reinterpret_cast<const sockaddr*>(&address), sizeof address);
        shutdown(calls.back(), SHUT_WR);
      }
    });
  }
  const std::string token = RawClient::SignIn(stage.url, "guest");
  std::this_thread::sleep_for(std::chrono::seconds(2));
  for (int i = 0; i < 5; ++i) EXPECT_NO_THROW(RawClient(stage.url, token));
  EXPECT_LT(MeasureAnswers(stage.friendClient), MaxAnswerTime);
  isOver = true;
  for (std::thread& caller : callers) caller.join();
}

void KeepTooManyConnections(Stage& stage) {
  constexpr int Most = 40;
  std::vector<std::unique_ptr<RawClient>> clients;
  EXPECT_ANY_THROW({
    while (clients.size() < Most) {
      clients.push_back(std::make_unique<RawClient>(stage.url, stage.token));
    }
  });
}

void RegisterThousandsOfPlayers(Stage& stage) {
  const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(3);
  int players = 0;
  while (std::chrono::steady_clock::now() < end) {
    players += !RawClient::SignIn(stage.url, fmt::format("name {}", players)).empty();
  }
  EXPECT_LT(players, 280);
  EXPECT_LT(MeasureAnswers(stage.friendClient), MaxAnswerTime);
}

// Several clients at once, which reconnect whenever they are disconnected.
void FloodWithRandomRequests(Stage& stage) {
  constexpr int Attackers = 6;
  std::vector<std::string> ids{"", "1", "800101", std::string(3000, 'x')};
  for (const char* device : {"friend", "intruder"}) ids.push_back(GetUserId(stage.url, device));
  std::atomic<bool> isOver = false;
  std::vector<std::thread> attackers;
  for (int i = 0; i < Attackers; ++i) {
    attackers.emplace_back([&, i] {
      test::MessageFuzzer fuzzer(i, ids);
      while (!isOver) {
        try {
          RawClient client(stage.url, RawClient::SignIn(stage.url, fmt::format("attacker {}", i)));
          while (!isOver) {
            const auto request = fuzzer.MakeRequest();
            client.Send(request.event, *request.message);
          }
        } catch (const std::exception&) {
          // Disconnected by the server. Connects again.
        }
      }
    });
  }
  double longest = 0;
  for (int i = 0; i < 5; ++i) {
    longest = std::max(longest, MeasureAnswers(stage.friendClient));
    std::this_thread::sleep_for(std::chrono::milliseconds(200));
  }
  EXPECT_LT(longest, MaxAnswerTime);
  isOver = true;
  for (std::thread& attacker : attackers) attacker.join();
}

INSTANTIATE_TEST_SUITE_P(
    All, HostileTest,
    testing::Values(Attack{"SendOnReplacedConnection", &SendOnReplacedConnection},
                    Attack{"ExhaustFileDescriptors", &ExhaustFileDescriptors},
                    Attack{"RequestWithoutReading", &RequestWithoutReading},
                    Attack{"RequestAsManyPlayersWithoutReading",
                           &RequestAsManyPlayersWithoutReading},
                    Attack{"RequestMillionsOfPushes", &RequestMillionsOfPushes},
                    Attack{"PayWithInvalidCounts", &PayWithInvalidCounts},
                    Attack{"SignInWithInvalidUtf8", &SignInWithInvalidUtf8},
                    Attack{"SignInWithoutAPlatform", &SignInWithoutAPlatform},
                    Attack{"SendEndlessLists", &SendEndlessLists},
                    Attack{"FloodFriendWithMessages", &FloodFriendWithMessages},
                    Attack{"FloodWithRequests", &FloodWithRequests},
                    Attack{"FloodWithRandomRequests", &FloodWithRandomRequests},
                    Attack{"SendInvalidData", &SendInvalidData},
                    Attack{"DownloadTablesWithoutReading", &DownloadTablesWithoutReading},
                    Attack{"FloodWithoutSigningIn", &FloodWithoutSigningIn},
                    Attack{"FloodWithConnections", &FloodWithConnections},
                    Attack{"KeepTooManyConnections", &KeepTooManyConnections},
                    Attack{"RegisterThousandsOfPlayers", &RegisterThousandsOfPlayers}),
    [](const auto& attack) { return std::string(attack.param.name); });

}  // namespace
}  // namespace racer::server
