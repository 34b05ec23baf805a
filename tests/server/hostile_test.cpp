#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <sys/resource.h>
#include <unistd.h>

#include <filesystem>
#include <map>
#include <optional>
#include <thread>

#include "engine/net/url.h"
#include "proto/launch.pb.h"
#include "proto/match.pb.h"
#include "proto/sync.pb.h"
#include "server/local_server.h"
#include "support/raw_client.h"

namespace racer::server {
namespace {

using namespace server_api_params;
using test::RawClient;

// The world as a changed client finds it.
struct Stage {
  LocalServer& server;
  const std::string url;
  const std::string token;  // of the player whose client it is
  RawClient client;         // who has entered his home
};

// What a changed client does: one row of the table below. It may throw when the server no longer
// listens to it.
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
  // What the player has who comes in.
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
  std::optional<LocalServer> server;
  std::string url;
};

// Whatever it is, its player has gained nothing, and others find their world as it was, also when
// it is opened anew.
TEST_P(HostileTest, GainsNothingAndHarmsNobody) {
  const std::string token = RawClient::SignIn(url, "intruder");
  const std::string friendToken = RawClient::SignIn(url, "friend");
  RawClient other(url, friendToken);
  const Balances friends = Enter(other);
  Stage stage{*server, url, token, {url, token}};
  const Balances before = Enter(stage.client);
  try {
    GetParam().run(stage);
  } catch (const std::exception&) {
    // Out.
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

void SpeakAfterANewerConnection(Stage& stage) {
  { const RawClient newer(stage.url, stage.token); }
  for (int i = 0; i < 100; ++i)
    stage.client.Send("launch.config.confirm", LaunchConfigConfirmReq());
}

void UseUpAllDescriptors(Stage& stage) {
  rlimit limit;
  getrlimit(RLIMIT_NOFILE, &limit);
  const rlimit low{256, limit.rlim_max};
  setrlimit(RLIMIT_NOFILE, &low);
  // One more connection, which the server cannot take.
  std::vector<int> used{socket(AF_INET, SOCK_STREAM, 0)};
  for (int file = dup(0); file >= 0; file = dup(0)) used.push_back(file);
  sockaddr_in door{.sin_family = AF_INET,
                   .sin_port = htons(std::stoi(engine::ParseUrl(stage.url)->port)),
                   .sin_addr = {htonl(INADDR_LOOPBACK)}};
  EXPECT_EQ(connect(used[0], reinterpret_cast<sockaddr*>(&door), sizeof door), 0);
  std::this_thread::sleep_for(std::chrono::milliseconds(100));
  for (const int file : used) close(file);
  setrlimit(RLIMIT_NOFILE, &limit);
}

void AskAndNeverRead(Stage& stage) {
  SyncUserInfoResp user;
  user.mutable_userinfo()->set_ext(std::string(500'000, 'x'));
  stage.server.PushNumbered(Topic_User, "game.test", &user);
  Req request;
  auto& wanted = *request.mutable_pullmsgbyseqlistreq()->mutable_topicseqlist()->Add();
  wanted.set_key(Topic_User);
  wanted.mutable_value()->add_seqlist(1);
  EXPECT_ANY_THROW({
    for (int i = 0; i < 1000; ++i) {
      stage.client.SendFrame(request.SerializeAsString());
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
  });
}

void AskForMillionsOfNumbers(Stage& stage) {
  Req request;
  auto& wanted = *request.mutable_pullmsgbyseqlistreq()->mutable_topicseqlist()->Add();
  wanted.set_key(Topic_User);
  for (int i = 0; i < 250'000; ++i) wanted.mutable_value()->add_seqlist(1'000'000 + i * 64);
  constexpr int Times = 16;
  for (int i = 0; i < Times; ++i) stage.client.SendFrame(request.SerializeAsString());
  while (!stage.client.Read().has_pullmsgbyseqlistresp()) continue;
}

void ComeWithAnUnreadableName(Stage& stage) {
  EXPECT_EQ(RawClient::SignIn(stage.url, "\xff\xfe device"), "");
}

void PayWithImpossibleCounts(Stage& stage) {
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

INSTANTIATE_TEST_SUITE_P(
    All, HostileTest,
    testing::Values(Attack{"SpeakAfterANewerConnection", &SpeakAfterANewerConnection},
                    Attack{"UseUpAllDescriptors", &UseUpAllDescriptors},
                    Attack{"AskAndNeverRead", &AskAndNeverRead},
                    Attack{"AskForMillionsOfNumbers", &AskForMillionsOfNumbers},
                    Attack{"PayWithImpossibleCounts", &PayWithImpossibleCounts},
                    Attack{"ComeWithAnUnreadableName", &ComeWithAnUnreadableName}),
    [](const auto& attack) { return std::string(attack.param.name); });

}  // namespace
}  // namespace racer::server
