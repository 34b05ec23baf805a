/*
 * Checks that SureRequests repeats its requests when a state is told, until they were heard, and
 * that each refusal takes back the oldest one left.
 */
#include "net/push/sure_requests.h"

#include "core/events/event_bus.h"
#include "net/push/ws_client_events.h"
#include "support/player_test.h"

namespace racer::net {
namespace {

using SureRequestsTest = test::PlayerTest;

TEST_F(SureRequestsTest, WhatNobodyAnswersIsSentUntilItWasHeard) {
  SureRequests results;
  std::string refused;
  const auto send = [&](int game) {
    pb::HomeGameFinishReq report;
    report.set_gameid(game);
    results.Send(WsClientEvents::HubGameFinish, report,
                 {.takeBack = [&refused, game] { refused += std::to_string(game); }});
  };
  const auto tellState = [] { core::Bus().Publish(core::EventStateTold{}); };
  const auto tellHeard = [] {
    WsClient::Instance().EventHeard.Raise(1, WsClient::Instance().AskWhetherHeard());
  };
  send(1);
  send(2);
  tellState();
  // These are the two requests as first sent and the same two again, since neither had been heard
  // when the state came.
  EXPECT_EQ(TakeRequests(4).size(), 4u);
  Refuse("home.game.finish");
  tellHeard();
  Refuse("home.game.finish");
  EXPECT_EQ(refused, "12") << "a refusal may be late";
  send(3);
  tellHeard();
  tellState();
  send(4);
  // Request 3 was heard before the state came and is not repeated, so these are 3 and 4.
  const Requests told = TakeRequests(2);
  ASSERT_EQ(told.size(), 2u);
  EXPECT_NE(told[1].find(R"("gameId":4)"), std::string::npos) << told[1];
}

}  // namespace
}  // namespace racer::net
