/*
 * Follows requests sent through ReliableRequests until they are acknowledged or refused. Open ones
 * are sent again, in their old order, when a state arrives after a lost connection. A refusal
 * names only the event, so it rolls back the oldest request that still waits.
 */
#include "net/push/reliable_requests.h"

#include "core/events/event_bus.h"
#include "net/push/ws_client_events.h"
#include "support/player_test.h"

namespace racer::net {
namespace {

using ReliableRequestsTest = test::PlayerTest;

TEST_F(ReliableRequestsTest, RefusalGoesToOldestPendingRequest) {
  ReliableRequests results;
  std::string refused;
  const auto send = [&](int game) {
    pb::HomeGameFinishReq report;
    report.set_gameid(game);
    results.Send(WsClientEvents::HubGameFinish, report,
                 {.rollBack = [&refused, game] { refused += std::to_string(game); }});
  };
  const auto acknowledge = [] {
    // The range runs from 1 to a fresh number, so it covers the requests sent before.
    WsClient::Instance().EventAcknowledged.Raise(1, WsClient::Instance().RequestAck());
  };
  send(1);
  send(2);
  core::Bus().Publish(core::EventStateReceived{});
  EXPECT_EQ(TakeRequests(2).size(), 2u) << "must not resend while the connection is up";
  Refuse("home.game.finish");
  acknowledge();
  Refuse("home.game.finish");
  EXPECT_EQ(refused, "12") << "the refusal may be late";
  send(3);
  acknowledge();
  // Request 2 could still be refused right after its acknowledgement; 20 seconds later, request 3
  // no longer can.
  Run(20);
  Refuse("home.game.finish");
  EXPECT_EQ(refused, "12") << "must ignore a refusal of an acknowledged request";
}

// The order matters: of two changes to the same chat, the last one counts.
TEST_F(ReliableRequestsTest, ResentRequestsKeepTheirOrder) {
  ReliableRequests results;
  int received = 0;
  const auto send = [&](int game) {
    pb::HomeGameFinishReq report;
    report.set_gameid(game);
    return results.Send(WsClientEvents::HubGameFinish, report,
                        {.onSent = [&received] { ++received; }});
  };
  send(1);
  // Takes the first sending of request 1 away, so that the two requests taken below are its
  // repetition and the queued request 2.
  TakeRequests(1);
  WsClient::Instance().EventConnectionLost.Raise();
  EXPECT_TRUE(send(2));
  EXPECT_EQ(received, 2) << "must count as sent while it is queued";
  core::Bus().Publish(core::EventStateReceived{});
  const auto sent = TakeRequests(2);
  ASSERT_EQ(sent.size(), 2u);
  EXPECT_LT(sent[0], sent[1]);
  EXPECT_EQ(received, 2);
}

}  // namespace
}  // namespace racer::net
