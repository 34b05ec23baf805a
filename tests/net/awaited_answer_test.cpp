#include "net/push/awaited_answer.h"

#include "core/events/event_bus.h"
#include "engine/ui/canvas_group.h"
#include "net/push/ws_client_events.h"
#include "support/player_test.h"

namespace racer::net {
namespace {

// What a screen hears of its request when one thing after another happens.
class AwaitedAnswerTest : public test::PlayerTest {
 protected:
  void Ask(float seconds = 10) {
    heard.clear();
    awaited.Begin(
        screen, WsClientEvents::ShopBuy, [this] { heard += "failed "; }, seconds);
  }
  static void Lose() { WsClient::Instance().EventNetworkError.Raise("Abnormal"); }
  static void TellState() { core::Bus().Publish(core::EventStateTold{}); }

  engine::Component& screen =
      engine::SceneObject::Create("screen").AddComponent<engine::CanvasGroup>();
  AwaitedAnswer awaited;
  std::string heard;
};

TEST_F(AwaitedAnswerTest, ItEndsOnceWhateverHappens) {
  const struct {
    const char* what;
    std::function<void()> happen;
    const char* heard;
  } cases[] = {
      {"answered", [&] { awaited.End(), Lose(), TellState(), Run(11); }, ""},
      {"refused", [&] { Refuse("shop.item.convert"), Refuse("shop.buy"), Run(11); }, "failed "},
      {"no answer", [&] { Run(11), Refuse("shop.buy"); }, "failed "},
      {"lost", [&] { Lose(), TellState(); }, "failed "},
  };
  for (const auto& [what, happen, expected] : cases) {
    Ask();
    EXPECT_TRUE(awaited.IsUnderWay());
    happen();
    EXPECT_EQ(heard, expected) << what;
    EXPECT_FALSE(awaited.End());
  }
}

TEST_F(AwaitedAnswerTest, AnAnswerThatWasLostIsLookedForOnceTheConnectionIsBack) {
  for (const bool isThere : {true, false}) {
    for (const bool isStateTold : {true, false}) {
      Ask();
      awaited.FindWhenLost([&] { return heard += "looked ", isThere; });
      TellState();
      EXPECT_EQ(heard, "") << "the answer is still to come";
      Lose();
      Run(8);
      Lose();  // another attempt to connect
      Run(8);
      EXPECT_EQ(heard, "");
      isStateTold ? TellState() : Run(3);
      TellState();
      EXPECT_EQ(heard, isThere ? "looked " : "looked failed ");
    }
  }
}

// An order is done when the state says so, whatever else is pushed.
TEST_F(AwaitedAnswerTest, AnOrderHasOneOutcome) {
  bool isSent = true, isDone = false;
  const auto order = [&] {
    heard.clear();
    isDone = false;
    return awaited.Order(
        screen, WsClientEvents::ShopBuy, [&] { return heard += "sent ", isSent; },
        [&] { return isDone; }, [this](bool done) { heard += done ? "done " : "failed "; });
  };
  const struct {
    const char* what;
    std::function<void()> happen;
    const char* heard;
  } cases[] = {
      {"done", [&] { isDone = true, Run(0.1), Refuse("shop.buy"); }, "sent done "},
      {"refused", [&] { Refuse("shop.buy"), isDone = true, Run(0.1); }, "sent failed "},
      {"no answer", [&] { Run(11), Lose(); }, "sent failed "},
      {"lost, but done", [&] { Lose(), isDone = true, TellState(); }, "sent done "},
      {"lost", [&] { Lose(), TellState(), Run(11); }, "sent failed "},
  };
  for (const auto& [what, happen, expected] : cases) {
    EXPECT_TRUE(order());
    Run(0.1);
    EXPECT_FALSE(awaited.Order(screen, WsClientEvents::ShopBuy,
                               [&] { return heard += "twice ", true; }, {}, {}));
    happen();
    EXPECT_EQ(heard, expected) << what;
    EXPECT_FALSE(awaited.IsUnderWay());
  }
  isSent = false;
  EXPECT_FALSE(order());
  EXPECT_EQ(heard, "sent failed ");
}

TEST_F(AwaitedAnswerTest, WhileItsScreenIsHiddenNothingFails) {
  Ask(1);
  screen.GetObject().SetActive(false);
  Run(5);
  EXPECT_EQ(heard, "");
  screen.GetObject().SetActive(true);
  Run(1.1);
  EXPECT_EQ(heard, "failed ");
  Ask(1);
  engine::Destroy(&screen.GetObject());
  Run(2);
  EXPECT_EQ(heard, "");
}

}  // namespace
}  // namespace racer::net
