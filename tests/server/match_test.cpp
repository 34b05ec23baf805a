#include "proto/match.pb.h"
#include "server/battle/battles.h"
#include "server/items.h"
#include "support/server_test.h"

namespace racer::server {
namespace {

using namespace server_api_params;

constexpr int GoldWhistle = 10122;

class MatchTest : public test::ServerTest {
 protected:
  MatchTest() : client(Join()) {
    world->baseUrl = "http://server";
    client.session.Begin();
    Rewards whistles;
    AddReward(whistles, GoldWhistle, 2);
    ChangeBalances(client.player, whistles);
    had = CountWhistles();
  }
  std::int64_t CountWhistles() { return GetBalance(client.player, GoldWhistle); }
  void Match(int whistles) {
    PvpSingleMatchReq request;
    request.add_selectitems()->set_itemid(GoldWhistle);
    request.mutable_selectitems(0)->set_itemcnt(whistles);
    client.TakeEvents();
    client.Send("pvp.match", request);
  }

  test::ServerClient& client;
  std::int64_t had = 0;
};

TEST_F(MatchTest, WhatIsTakenAlongIsPaidUnlessTheSearchIsGivenUp) {
  Match(1);
  EXPECT_EQ(CountWhistles(), had - 1);
  client.Send("pvp.match.cancel", PvpSingleMatchReq());
  EXPECT_EQ(CountWhistles(), had);

  Match(1);
  for (int frame = 0; frame < 30; ++frame) world->battles->Advance();
  client.Send("pvp.match.cancel", PvpSingleMatchReq());  // too late
  EXPECT_EQ(CountWhistles(), had - 1);

  for (const int count : {static_cast<int>(had), -1}) {
    Match(count);
    EXPECT_NE(client.GetRefusal("pvp.match"), 0);
  }
  EXPECT_EQ(CountWhistles(), had - 1);
}

}  // namespace
}  // namespace racer::server
