/*
 * Tests the object that follows a request to the server until its outcome is known. Begin takes a
 * callback for failure, while Order also sends the request and takes a predicate that tells
 * whether the player's state shows the result. The tests play the server: they push or refuse
 * answers, drop the connection, publish a state or let time run. The callbacks append to received,
 * so a repeated or misordered report shows up as an extra or swapped word.
 */
#include "net/push/awaited_answer.h"

#include "core/dialog/common_msg_dialog.h"
#include "core/dialog/tips_dialog.h"
#include "core/events/event_bus.h"
#include "engine/data/localisation.h"
#include "engine/text/text.h"
#include "engine/ui/canvas_group.h"
#include "net/push/ws_client_events.h"
#include "support/player_test.h"

namespace racer::net {
namespace {

// Records what a screen learns about its request in different sequences of events.
class AwaitedAnswerTest : public test::PlayerTest {
 protected:
  // Begin's callback covers failure alone, so an empty received means that no failure was
  // reported.
  void Ask() {
    received.clear();
    awaited.Begin(screen, WsClientEvents::ShopBuy, [this] { received += "failed "; });
  }
  static void Lose() { WsClient::Instance().EventConnectionLost.Raise(); }
  static void SendState() { core::Bus().Publish(core::EventStateReceived{}); }
  static std::string GetToast() {
    const auto* const toast = core::FindOpen<core::TipsDialog>();
    return toast ? toast->GetComponentInChildren<engine::Text>()->GetText() : "";
  }

  engine::Component& screen =
      engine::SceneObject::Create("screen").AddComponent<engine::CanvasGroup>();
  AwaitedAnswer awaited;
  std::string received;
};

TEST_F(AwaitedAnswerTest, ReportsExactlyOneOutcome) {
  // The comma operators run each sequence from left to right. In "no answer", 11 seconds exceed
  // the time limit, and the refusal that follows must not add a second "failed ".
  const struct {
    const char* what;
    std::function<void()> happen;
    const char* received;
  } cases[] = {
      {"answered", [&] { awaited.End(), Lose(), SendState(), Run(11); }, ""},
      {"refused", [&] { Refuse("shop.item.convert"), Refuse("shop.buy"), Run(11); }, "failed "},
      {"no answer", [&] { Run(11), Refuse("shop.buy"); }, "failed "},
      {"lost", [&] { Lose(), SendState(); }, "failed "},
  };
  for (const auto& [what, happen, expected] : cases) {
    Ask();
    EXPECT_TRUE(awaited.IsUnderWay());
    happen();
    EXPECT_EQ(received, expected) << what;
    // End returns whether a request was still open, so it must be false once an outcome is known.
    EXPECT_FALSE(awaited.End());
  }
}

TEST_F(AwaitedAnswerTest, LooksForLostAnswerAfterReconnect) {
  for (const bool isThere : {true, false}) {
    Ask();
    // The comma operator appends "looked " first and then returns isThere.
    awaited.FindAfterReconnect([&] { return received += "looked ", isThere; });
    SendState();
    EXPECT_EQ(received, "") << "must wait for the answer";
    // The two waits add up to 16 seconds, more than the 11 that fail a request in other tests, yet
    // nothing may be reported before the state arrives.
    Lose();
    Run(8);
    Lose();  // a reconnect fails
    Run(8);
    EXPECT_EQ(received, "");
    SendState();
    // The first state has settled the request, so this one must neither look nor report again.
    SendState();
    EXPECT_EQ(received, isThere ? "looked " : "looked failed ");
  }
}

TEST_F(AwaitedAnswerTest, ThrowingCallbackDoesNotStopOthers) {
  AwaitedAnswer other;
  // This request begins before the fixture's own, and both fail on the same lost connection. The
  // exception must end up in TakeFailures while the other callback still runs.
  other.Begin(screen, WsClientEvents::ShopBuy, [] { throw std::runtime_error("broken"); });
  Ask();
  Lose();
  EXPECT_EQ(received, "failed ");
  EXPECT_EQ(TakeFailures().size(), 1u);
}

// After a dropped connection, the server may resend only part of the state.
TEST_F(AwaitedAnswerTest, UnknownOutcomeBlocksSecondPayment) {
  using Price = AwaitedAnswer::Price;
  for (const Price price : {Price::Free, Price::Paid}) {
    AwaitedAnswer order(price);
    // The predicate stays false, so no state can show this order as done.
    order.Order(
        WsClientEvents::ShopBuy, [] { return true; }, [] { return false; });
    Lose();
    // An incomplete state ends a free order, but a paid one stays under way because its result may
    // be in the part that was not sent.
    core::Bus().Publish(core::EventStateReceived{.isComplete = false});
    // Read before WarnIfUnderWay is called, because that call can show the same toast.
    EXPECT_EQ(GetToast(), price == Price::Paid ? engine::Localise("tip_no_answer_yet") : "");
    EXPECT_EQ(order.WarnIfUnderWay(), price == Price::Paid);
    EXPECT_EQ(core::IsOpen<core::CommonMsgDialog>(), price == Price::Paid)
        << "must offer a relaunch only after a payment";
    // The default event ends the paid order too, although its predicate is still false.
    SendState();
    EXPECT_FALSE(order.IsUnderWay());
  }
}

TEST_F(AwaitedAnswerTest, AnswerMayHaveOtherEventThanRequest) {
  // The predicate is false throughout, so "done " can come from the pushed answer alone.
  const auto order = [this] {
    received.clear();
    awaited.Order(
        screen, WsClientEvents::AthRenameReq, [] { return true; }, [] { return false; },
        [this](bool done) { received += done ? "done " : "failed "; });
  };
  order();
  Refuse("game.athlete.rename");
  EXPECT_EQ(received, "failed ");
  order();
  Push("game.athlete.rename", "{}");
  Run(1);
  EXPECT_EQ(received, "done ") << "must not depend on the athlete's current name";
}

// An order is done when the player's state shows it.
TEST_F(AwaitedAnswerTest, OrderReportsOneOutcome) {
  bool isSent = true, isDone = false;
  // Resets both variables so that each case starts from an order that no state shows yet.
  const auto order = [&] {
    received.clear();
    isDone = false;
    return awaited.Order(
        screen, WsClientEvents::ShopBuy, [&] { return received += "sent ", isSent; },
        [&] { return isDone; }, [this](bool done) { received += done ? "done " : "failed "; });
  };
  // Unlike a request started with Begin, an order outlives the time limit: after 25 seconds it can
  // still be done or refused. After a lost connection, the next state decides by the predicate.
  const struct {
    const char* what;
    std::function<void()> happen;
    const char* received;
  } cases[] = {
      {"done", [&] { isDone = true, Run(0.1), Refuse("shop.buy"); }, "sent done "},
      {"refused", [&] { Refuse("shop.buy"), isDone = true, Run(0.1); }, "sent failed "},
      {"late", [&] { Run(25), isDone = true, Run(0.1); }, "sent done "},
      {"late and refused", [&] { Run(25), Refuse("shop.buy"); }, "sent failed "},
      {"played on another device",
       [&] { WsClient::Instance().EventConnectionLost.Raise(), SendState(); }, "sent failed "},
      {"late and lost", [&] { Run(11), Lose(), SendState(); }, "sent failed "},
      {"lost, but done", [&] { Lose(), isDone = true, SendState(); }, "sent done "},
      {"lost", [&] { Lose(), SendState(), Run(11); }, "sent failed "},
  };
  for (const auto& [what, happen, expected] : cases) {
    EXPECT_TRUE(order());
    Run(0.1);
    // A second order must be turned down before its send function runs, or "twice " would appear
    // in received.
    EXPECT_FALSE(awaited.Order(screen, WsClientEvents::ShopBuy,
                               [&] { return received += "twice ", true; }, {}, {}));
    happen();
    EXPECT_EQ(received, expected) << what;
    EXPECT_FALSE(awaited.IsUnderWay());
  }
  // If sending fails, Order returns false and still reports the failure through the callback.
  isSent = false;
  EXPECT_FALSE(order());
  EXPECT_EQ(received, "sent failed ");
}

// From a list, the player can order several items before the server answers.
TEST_F(AwaitedAnswerTest, AnswerGoesToOldestOrderOfItsEvent) {
  AwaitedAnswer orders[3];
  // The index of the order whose result the state shows; -1 stands for none.
  int shown = -1;
  const auto order = [&](int which) {
    orders[which].Order(
        WsClientEvents::FriendResponse, [] { return true; }, [&, which] { return shown == which; },
        [this, which](bool isDone) { received += isDone ? std::to_string(which) : "failed "; });
  };
  order(0);
  Push("friend.response", "{}");
  Run(1);
  // Order 2 is the oldest here, so three equal answers must complete 2, 1 and 0 in turn. The
  // leading 0 in the expected texts comes from the order before.
  for (const int which : {2, 1, 0}) order(which);
  for (const char* expected : {"02", "021", "0210"}) {
    Push("friend.response", "{}");
    Run(1);
    EXPECT_EQ(received, expected);
  }
  order(1);
  order(2);
  // The state completes order 1 first. The answer that follows still belongs to it and must not be
  // credited to order 2.
  shown = 1;
  Run(0.1);
  Push("friend.response", "{}");
  Run(1);
  EXPECT_EQ(received, "02101") << "the state arrived before the answer";
  shown = -1;
  // Order 2 is now older than the new order 1, so the refusal hits 2 and the next answer completes
  // 1.
  order(1);
  Refuse("friend.response");
  Run(1);
  EXPECT_EQ(received, "02101failed ") << "the other order is still pending";
  Push("friend.response", "{}");
  Run(1);
  EXPECT_EQ(received, "02101failed 1");
}

// A server may send only the new state, without an answer to the order.
TEST_F(AwaitedAnswerTest, RefusalSkipsCompletedOrders) {
  for (const bool isSeen : {true, false}) {
    received.clear();
    AwaitedAnswer orders[2];
    bool isDone = false;
    for (const int which : {0, 1}) {
      orders[which].Order(
          WsClientEvents::TaskClaim, [] { return true; },
          [&, which] { return which == 0 && isDone; },
          [&, which](bool isGiven) {
            received += fmt::format("{}{} ", which, isGiven ? "+" : "-");
          });
    }
    isDone = true;
    // Without this frame, order 0 is done but not yet reported when the refusal comes. The refusal
    // must still pass over it to order 1, which gives "1- 0+ ".
    if (isSeen) Run(0.1);
    Refuse("task.claim");
    Run(0.1);
    EXPECT_EQ(received, isSeen ? "0+ 1- " : "1- 0+ ");
  }
}

// An order that no state shows is resent after each reconnect until it is done.
TEST_F(AwaitedAnswerTest, OrderCanBeResentAfterReconnect) {
  bool isDone = false;
  const auto send = [&] { return received += "sent ", true; };
  awaited.Order(
      screen, WsClientEvents::GroupJoin, send, [&] { return isDone; },
      [this](bool done) { received += done ? "done " : "failed "; });
  awaited.ResendAfterReconnect(send);
  // One send by Order and one for each of the two reconnects make three; the 11 seconds after them
  // must not fail the order.
  for (int i = 0; i < 2; ++i) Lose(), SendState();
  Run(11);
  EXPECT_EQ(received, "sent sent sent ");
  isDone = true;
  Run(0.1);
  EXPECT_EQ(received, "sent sent sent done ");
}

// The connection's owner may delay the request for the state, such as during a race.
TEST_F(AwaitedAnswerTest, UnansweredOrdersRequestTheStateOnce) {
  int asked = 0;
  bool isBusy = true;
  struct Owner : engine::Tracked {
    std::function<void()> hear;
    void OnStateNeeded(const core::EventStateNeeded&) { hear(); }
  } owner;
  // While busy, the owner ignores the request for the state, so it must be repeated later. Once
  // free, it counts the request and drops the connection, as if to reconnect.
  owner.hear = [&] {
    if (!isBusy) ++asked, Lose();
  };
  core::Bus().Subscribe(engine::Bind<&Owner::OnStateNeeded>(&owner));
  AwaitedAnswer others[2];
  for (AwaitedAnswer& other : others) {
    other.Order(
        WsClientEvents::TaskClaim, [] { return true; }, [] { return false; },
        [this](bool) { received += "failed "; });
  }
  others[1].ResendAfterReconnect([] { return true; });
  Run(60);
  EXPECT_EQ(received, "") << "must wait until the race is over";
  isBusy = false;
  Run(2);
  SendState();
  // Long enough for the order with a resend to fail as well, without a second request for the
  // state.
  Run(60);
  EXPECT_EQ(received, "failed failed ");
  EXPECT_EQ(asked, 1);
}

TEST_F(AwaitedAnswerTest, LateAnswerBlocksNextOrderButNotScreen) {
  Ask();
  EXPECT_TRUE(awaited.IsExpected() && awaited.WarnIfUnderWay());
  // Within the time limit, WarnIfUnderWay returns true but shows no toast.
  EXPECT_FALSE(core::IsOpen<core::TipsDialog>());
  Run(11);
  EXPECT_EQ(received, "failed ");
  EXPECT_FALSE(awaited.IsExpected());
  engine::Destroy(&screen.GetObject());
  Run(20);
  // Closes an earlier toast so that GetToast can read only one shown by the next call.
  core::Close<core::TipsDialog>();
  EXPECT_TRUE(awaited.WarnIfUnderWay());
  EXPECT_EQ(GetToast(), engine::Localise("tip_no_answer_yet"));
  // The failure was reported long ago, but the request stays open until its answer arrives, and
  // End still returns true.
  EXPECT_TRUE(awaited.End());
  EXPECT_FALSE(awaited.WarnIfUnderWay());
}

TEST_F(AwaitedAnswerTest, DoesNotTimeOutWhileScreenIsHidden) {
  Ask();
  screen.GetObject().SetActive(false);
  // Hidden time does not count: 50 seconds pass without a failure, and 11 visible ones then bring
  // it.
  Run(50);
  EXPECT_EQ(received, "");
  screen.GetObject().SetActive(true);
  Run(11);
  EXPECT_EQ(received, "failed ");
  Ask();
  // The callback belongs to the screen, so it must not run once the screen is destroyed.
  engine::Destroy(&screen.GetObject());
  Run(11);
  EXPECT_EQ(received, "");
}

TEST_F(AwaitedAnswerTest, OrderStaysDoneUntilScreenIsShown) {
  bool isDone = true;
  awaited.Order(
      screen, WsClientEvents::ShopBuy, [] { return true; }, [&] { return isDone; },
      [this](bool done) { received += done ? "done " : "failed "; });
  screen.GetObject().SetActive(false);
  // The order is seen as done during this frame, but the report waits for the screen. The outcome
  // is kept, so the predicate turning false later does not change it.
  Run(0.1);
  EXPECT_EQ(received, "");
  isDone = false;  // the player undoes it meanwhile
  screen.GetObject().SetActive(true);
  Run(0.1);
  EXPECT_EQ(received, "done ");
}

}  // namespace
}  // namespace racer::net
