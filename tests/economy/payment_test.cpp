/*
 * Follows a purchase from the order over the store's sheet to the receipt that the server
 * verifies, and through the ways in which this can go wrong. The tests speak for the server
 * through Answer and for the buyer through StoreSheetDialog, then check requests, messages and
 * whether the game is locked. The payment objects are singletons, so an order or receipt that is
 * still open influences the next step. Many tests therefore end with answers that settle what they
 * began.
 */
#include "core/dialog/common_msg_dialog.h"
#include "core/dialog/tips_dialog.h"
#include "core/loading/loading_panel.h"
#include "economy/payment/game_payment.h"
#include "economy/payment/payment_handler.h"
#include "economy/payment/store_sheet_dialog.h"
#include "economy/payment/zor_pay.h"
#include "engine/data/localisation.h"
#include "engine/loop/time.h"
#include "engine/text/text.h"
#include "engine/ui/pointer_events.h"
#include "support/player_test.h"

namespace racer::economy {
namespace {

// A player who buys in the simulated store. The test acts as the game's server.
class PaymentTest : public test::PlayerTest {
 protected:
  PaymentTest() { GamePayment::Instance().OnInit(); }
  ~PaymentTest() override {
    // Dialogs go first: closing the store's sheet counts as a canceled payment, which has to be
    // handled before the payment code is shut down.
    core::Dialog<>::CloseAllDialogs();
    GamePayment::Instance().OnHandleEnd();
  }

  static void Order(const char* sku = "gems_500") {
    // The sku names the product in the store, while 2102 is the id that the order request carries.
    PaymentHandler::Instance().GotoPayment({sku, 2102});
  }
  // Delivers an answer through the entry point for pushes. Code 0 means success. An answer has no
  // field for the receipt it belongs to, so the game has to work that out itself.
  static void Answer(const char* event, int code = 0, const char* orderId = nullptr) {
    pb::GeneralMsgData push;
    push.set_event(event);
    push.set_errcode(code);
    pb::IapCreateResp order;
    if (orderId) order.set_orderid(orderId);
    push.set_data(order.SerializeAsString());
    net::PushMsgController::Instance().HandlePushMsg(push);
  }
  static void TakeOrder(const char* orderId) { Answer("iap.order.create", 0, orderId); }
  static StoreSheetDialog* GetSheet() { return core::FindOpen<StoreSheetDialog>(); }
  static bool IsLocked() {
    // Either is enough to keep the player from tapping: input that is off, or the loading panel on
    // top.
    return !engine::IsInterfaceInputOn() || core::LoadingPanel::IsShowLoading();
  }
  std::string TakeRequest() {
    const Requests requests = TakeRequests(1);
    // If no request was sent, the empty text makes the caller's comparison fail, instead of
    // front() reading from an empty list.
    return requests.empty() ? "" : requests.front();
  }
  // Makes the game look for purchases that are paid but not yet delivered, as it does after a
  // reconnect.
  static void Report() { PaymentHandler::Instance().ReverifyUnconsumedPurchase(); }
  // Returns the messages on the screen, and closes them.
  static std::string TakeMessages() {
    std::string news;
    for (const auto& [dialog, text] :
         {std::pair("TipsDialog", "label"), std::pair("CommonMsgDialog", "message")}) {
      // Joins the texts of both dialogs, so a second message that is open by mistake spoils the
      // comparison too.
      const auto* const open = core::FindOpenNamed(dialog);
      if (open) news += open->GetObject().Find(text)->GetComponent<engine::Text>()->GetText();
    }
    core::Close<core::TipsDialog>();
    core::Close<core::CommonMsgDialog>();
    return news;
  }
  // Returns the messages that the game shows later, in the lobby.
  static std::string TakeLateMessages() {
    GamePayment::Instance().ShowLateRefusals();
    return TakeMessages();
  }

  const std::string failed = engine::Localise("unknown_error");
  // Shown when the server refuses the receipt of the purchase that is under way.
  const std::string returned = engine::Localise("ui_receipt_refused");
  // Shown when it refuses a receipt that the store reported afterwards.
  const std::string kept = engine::Localise("ui_receipt_kept");
};

TEST_F(PaymentTest, PurchaseRunsFromOrderToReceipt) {
  Order();
  // Exactly one request is expected. The order names the good and not the sku.
  EXPECT_EQ(TakeRequest(), R"(iap.order.create {"goodId":2102})");
  EXPECT_TRUE(IsLocked());
  TakeOrder("17");
  ASSERT_TRUE(GetSheet());
  EXPECT_TRUE(engine::IsInterfaceInputOn());  // so that the player can use the store
  GetSheet()->Buy();
  const std::string request = TakeRequest();
  // Type 1 marks the receipt of a purchase that has just been made; type 2, in later tests, one
  // that was reported again.
  EXPECT_TRUE(request.starts_with(R"(iap.order.verify {"orderType":1,"sku":"gems_500","token":)"));
  // The simulated store derives the transaction from the order: 17 becomes GPA.17.
  EXPECT_TRUE(request.ends_with(R"("transactionId":"GPA.17"})"));
  EXPECT_TRUE(IsLocked());
  Answer("iap.order.verify");
  EXPECT_FALSE(IsLocked());
  // No purchase is left to be delivered.
  PaymentHandler::Instance().ReverifyUnconsumedPurchase();
  Order();
  // Had the check for open purchases sent a receipt, it would stand before this order.
  EXPECT_TRUE(TakeRequest().starts_with("iap.order.create"));
  // Refuses the order, so that none stays open.
  Answer("iap.order.create", 3);
}

TEST_F(PaymentTest, FailuresAreReportedAndUnlockTheGame) {
  const struct {
    const char* what;
    const char* sku;
    std::function<void()> fail;
    // The empty text stands for silence: a player who closes the sheet needs no message.
    std::string news;
    // What the server is told about the failure. Null where the server itself has refused or sent
    // no order id.
    const char* request;
  } cases[] = {
      {"refused", "gems_500", [] { Answer("iap.order.create", 5); }, failed, nullptr},
      {"no order id", "gems_500", [] { TakeOrder(""); }, failed, nullptr},
      {"no product", "", [] { TakeOrder("1"); }, failed, R"({"orderId":"1","errNo":"400"})"},
      {"unknown to the store", "sock", [] { TakeOrder("2"); }, failed,
       R"({"orderId":"2","errNo":"4"})"},
      {"canceled", "gems_500", [] { TakeOrder("3"), GetSheet()->BackBtnClick(); }, "",
       R"({"orderId":"3","errNo":"1"})"},
      {"closed by a relaunch", "gems_500",
       [] { TakeOrder("4"), core::Dialog<>::CloseAllDialogs(); }, "",
       R"({"orderId":"4","errNo":"1"})"},
      {"failed", "gems_500", [] { TakeOrder("5"), GetSheet()->Fail(); }, failed,
       R"({"orderId":"5","errNo":"6"})"},
      {"receipt refused", "gems_500",
       [] {
         // The payment succeeds here and just the check of the receipt fails, hence the other
         // message.
         TakeOrder("6");
         GetSheet()->Buy();
         Answer("iap.order.verify", 3);
       },
       returned, nullptr}};
  for (const auto& [what, sku, fail, news, request] : cases) {
    SCOPED_TRACE(what);
    Order(sku);
    EXPECT_TRUE(TakeRequest().starts_with("iap.order.create"));
    fail();
    // A failure in the store is shown about 2 seconds late, because a receipt may still follow it.
    Run(2.1);
    EXPECT_EQ(TakeMessages(), news);
    EXPECT_FALSE(IsLocked());
    EXPECT_FALSE(GetSheet());
    if (request) EXPECT_EQ(TakeRequest(), std::string("iap.payment.fail ") + request);
    RunFrames(2);
  }
}

TEST_F(PaymentTest, LateAnswerDoesNotChargeTwice) {
  // The last round repeats the first, to show that a refused repeat leaves nothing behind.
  for (const int code : {0, 5, 0}) {  // the answer to the repeated order
    Order();
    // The game waits about 12 seconds for an answer: after 11.5 it is still locked, after 12.5 it
    // asks the player.
    Run(11.5);
    EXPECT_TRUE(IsLocked());
    Run(1);
    EXPECT_FALSE(IsLocked());
    auto* question = core::FindOpen<core::CommonMsgDialog>();
    ASSERT_TRUE(question);
    question->OnPositiveBtnClick();
    EXPECT_TRUE(IsLocked());
    // The first order and its repetition. The server may answer both.
    EXPECT_EQ(TakeRequests(2).size(), 2u);
    TakeOrder("1");
    ASSERT_TRUE(GetSheet());
    GetSheet()->Buy();
    // The answer to the repetition comes after the player has paid for order 1. It must neither
    // open a second sheet nor show an error, whatever its code is.
    Answer("iap.order.create", code, "2");
    EXPECT_FALSE(GetSheet());
    EXPECT_EQ(TakeMessages(), "");
    EXPECT_TRUE(TakeRequest().find("GPA.1\"") != std::string::npos);

    // The answer to the receipt is late, too. It closes the dialog that asks whether to keep
    // waiting.
    Run(13);
    ASSERT_TRUE(core::IsOpen<core::CommonMsgDialog>());
    Answer("iap.order.verify");
    EXPECT_FALSE(core::IsOpen<core::CommonMsgDialog>());
    EXPECT_FALSE(IsLocked());
    // The answer must also have stopped the timer, or the question would return now.
    Run(13);
    EXPECT_FALSE(core::IsOpen<core::CommonMsgDialog>());
  }
}

TEST_F(PaymentTest, AbandonedOrderIsNotReportedAsLost) {
  const auto failToOrder = [&] {
    Order();
    Run(13);
    // The player gives up, so the purchase is no longer under way although the server may still
    // answer.
    core::FindOpen<core::CommonMsgDialog>()->OnNegativeBtnClick();
    EXPECT_FALSE(PaymentHandler::Instance().IsUnderWay());
  };
  failToOrder();
  Reconnect();
  // Contrast this with an order that is lost while the player waits for it: that one is reported.
  EXPECT_EQ(TakeMessages(), "");
  failToOrder();
  // No other order was made since, so the late answer can still be used.
  TakeOrder("40");  // the player can still buy
  ASSERT_TRUE(GetSheet());
  EXPECT_TRUE(PaymentHandler::Instance().IsUnderWay());
  GetSheet()->Fail();
  // The lock lasts as long as the failure is held back, in case a receipt still arrives.
  EXPECT_TRUE(IsLocked());
  Run(2.1);
  EXPECT_FALSE(IsLocked());
  EXPECT_EQ(TakeMessages(), failed);
}

TEST_F(PaymentTest, PurchaseSurvivesPause) {
  // Jumps the clock by 100 seconds without playing, like a game in the background. This is more
  // than the limit for an answer, but must not count as waiting.
  const auto lookAway = [] { engine::Time::AdvanceManualClock(100); };
  Order();
  lookAway();
  TakeOrder("30");
  ASSERT_TRUE(GetSheet());
  GetSheet()->Buy();
  lookAway();
  Answer("iap.order.verify");
  EXPECT_FALSE(IsLocked());
  // The answer has ended the waiting, so the limit can pass without a question.
  Run(13);
  EXPECT_FALSE(core::IsOpen<core::CommonMsgDialog>());

  // The answer to the receipt is late, and the player no longer waits for it.
  Order();
  TakeOrder("31");
  GetSheet()->Buy();
  Run(13);
  // An order and a receipt for each of the two purchases.
  TakeRequests(4);
  auto* const question = core::FindOpen<core::CommonMsgDialog>();
  ASSERT_TRUE(question);
  question->OnNegativeBtnClick();
  // Giving up on the answer does not give up the paid purchase: the receipt is sent once more.
  EXPECT_TRUE(TakeRequest().ends_with(R"("transactionId":"GPA.31"})"));
  Answer("iap.order.verify");
  // The receipt was sent twice, so it is answered twice.
  Answer("iap.order.verify", 1);
}

TEST_F(PaymentTest, DroppedConnectionEndsWaiting) {
  // `isOver` tells whether the purchase is lost with the connection. An order is, but a paid
  // receipt can be sent again, so the player gets no message about it.
  const auto lose = [&](bool isOver) {
    EXPECT_TRUE(IsLocked());
    PaymentHandler::Instance().AbandonPendingRequests();
    EXPECT_FALSE(IsLocked());
    EXPECT_EQ(core::IsOpen<core::TipsDialog>(), isOver);  // only a lost order is reported
    // The timer must end with the waiting, so no question may follow.
    Run(13);
    EXPECT_FALSE(core::IsOpen<core::CommonMsgDialog>());
  };
  Order();
  lose(true);
  TakeOrder("20");  // the lost order has arrived after all
  // The player was told that this order is lost, so it must not open the store any more.
  EXPECT_FALSE(GetSheet());
  Order();
  TakeOrder("21");
  GetSheet()->Buy();
  lose(false);
  // Two orders and one receipt.
  TakeRequests(3);
  // After a reconnect, the game sends the receipt again.
  PaymentHandler::Instance().ReverifyUnconsumedPurchase();
  EXPECT_TRUE(TakeRequest().ends_with(R"("transactionId":"GPA.21"})"));
  Answer("iap.order.verify");  // late answer to the first receipt
  Answer("iap.order.verify", 1);
}

TEST_F(PaymentTest, PaidPurchaseIsVerifiedDespiteStoreFailure) {
  Order();
  TakeOrder("8");
  // The store takes the payment but reports a failure. The game sends first the failure and then
  // the receipt that it finds.
  GetSheet()->BuyUnseen();
  const Requests requests = TakeRequests(3);
  ASSERT_EQ(requests.size(), 3u);
  EXPECT_EQ(requests[1], R"(iap.payment.fail {"orderId":"8","errNo":"6"})");
  EXPECT_TRUE(requests[2].starts_with(R"(iap.order.verify {"orderType":2,)"));
  // Longer than the 2 seconds for which a failure is held back. The open receipt stops the message
  // and keeps the lock.
  Run(3);
  EXPECT_TRUE(IsLocked()) << "must stay locked, or the player could pay twice";
  Answer("iap.order.verify");
  EXPECT_FALSE(IsLocked());
  EXPECT_EQ(TakeMessages(), "");

  // On phones, the store reports the receipt a moment later.
  const auto reportLate = [] { ZorPay::Instance().VerifyUnconsumedPurchase("gems_500@t@GPA.9"); };
  const auto fail = [&](const char* orderId) {
    Order();
    TakeOrder(orderId);
    ZorPay::Instance().PaymentFailure("6");
    // Reported twice, and the sheet is closed as well, yet the server hears of one failure: the
    // two requests are the order and this report.
    ZorPay::Instance().PaymentFailure("6");
    core::Close<StoreSheetDialog>();
    EXPECT_EQ(TakeRequests(2).back().substr(0, 16), "iap.payment.fail");
    // Still within the delay, so there is no message yet.
    Run(1);
    EXPECT_EQ(TakeMessages(), "");
  };
  fail("9");
  reportLate();
  EXPECT_TRUE(TakeRequest().ends_with(R"("transactionId":"GPA.9"})"));
  Answer("iap.order.verify", 3);
  EXPECT_FALSE(IsLocked());
  // The receipt arrived in time and took the place of the store's failure, so the player reads
  // about the receipt alone.
  EXPECT_EQ(TakeMessages(), kept);

  // The late receipt belongs to order 9. It must not count for order 10, which was not paid.
  fail("10");
  reportLate();
  EXPECT_TRUE(TakeRequest().ends_with(R"("transactionId":"GPA.9"})"));
  Answer("iap.order.verify", 3);
  // With the 1 second above, this passes the limit of 2, and the failure of order 10 is shown on
  // its own.
  Run(1.1);
  EXPECT_FALSE(IsLocked());
  EXPECT_EQ(TakeMessages(), failed);
  // The refusal of receipt 9 was already shown, so it is not repeated in the lobby.
  EXPECT_EQ(TakeLateMessages(), "");
}

// A refusal that the player no longer waits for is reported in the lobby, once for each receipt.
TEST_F(PaymentTest, LateRefusalIsShownOnceInLobby) {
  const struct {
    const char* what;
    std::function<void()> pay;
    // How many requests `pay` leaves, with the order. A plain purchase adds one receipt. After a
    // failure in the store, the report comes on top, and a player who stops waiting causes a
    // second receipt.
    int requests;
  } cases[] = {
      {"connection dropped", [] { GetSheet()->Buy(), Reconnect(); }, 2},
      {"connection dropped after a failure", [] { GetSheet()->BuyUnseen(), Reconnect(); }, 3},
      {"player stopped waiting",
       [this] {
         GetSheet()->Buy();
         Run(13);
         core::FindOpen<core::CommonMsgDialog>()->OnNegativeBtnClick();
         Reconnect();
       },
       3}};
  int order = 50;
  for (const auto& [what, pay, requests] : cases) {
    SCOPED_TRACE(what);
    Order();
    // The orders are 51, 52 and 53. New ids matter because a refusal is remembered for each
    // receipt.
    TakeOrder(std::to_string(++order).c_str());
    pay();
    EXPECT_FALSE(IsLocked());
    TakeRequests(requests);
    // The first refusal is shown in the lobby, the second one of the same receipt is not.
    for (const std::string& topic : {kept, std::string()}) {
      Report();
      EXPECT_TRUE(TakeRequest().starts_with(R"(iap.order.verify {"orderType":2,)"));
      Answer("iap.order.verify", 3);
      // Nothing may appear at once, as the player is not waiting for this answer.
      EXPECT_EQ(TakeMessages(), "");
      EXPECT_EQ(TakeLateMessages(), topic);
    }
    Report();
    TakeRequest();
    // Delivers the receipt, so that it does not turn up in the next case.
    Answer("iap.order.verify");
    EXPECT_EQ(TakeLateMessages(), "");
  }
}

TEST_F(PaymentTest, ReceiptIsResentUntilDelivered) {
  Order();
  TakeOrder("8");
  GetSheet()->BuyUnseen();
  Reconnect();
  TakeRequests(3);
  Report();
  // The receipt is already on its way, so the second report must not send it again.
  Report();
  EXPECT_TRUE(TakeRequest().ends_with(R"("transactionId":"GPA.8"})"));
  // A receipt that is sent again in the background does not keep the player from playing.
  EXPECT_FALSE(IsLocked());

  // In the meantime, the player buys something else. The two purchases must not affect each other.
  Order("gems_80");
  // Belongs to receipt 8, although the order for the other purchase is waiting. It must neither
  // fail that order nor drop the receipt.
  Answer("iap.order.verify", 500);
  TakeOrder("9");
  ASSERT_TRUE(GetSheet());
  GetSheet()->Buy();
  EXPECT_TRUE(TakeRequests(2).back().ends_with(R"("transactionId":"GPA.9"})"));
  Answer("iap.order.verify");
  EXPECT_FALSE(IsLocked());

  // The server never answers this receipt, only the receipt of the next purchase.
  Report();
  TakeRequest();
  Run(13);
  Order("gems_80");
  TakeOrder("10");
  GetSheet()->Buy();
  EXPECT_TRUE(TakeRequests(2).back().ends_with(R"("transactionId":"GPA.10"})"));
  // Two receipts are open and the answer does not say which one it means, so the game settles
  // neither and keeps waiting until it asks the player.
  Answer("iap.order.verify");
  Run(13);
  core::FindOpen<core::CommonMsgDialog>()->OnPositiveBtnClick();
  EXPECT_TRUE(TakeRequest().ends_with(R"("transactionId":"GPA.10"})"));
  // Receipt 10 was sent again and is now settled by this answer, which also unlocks the game.
  Answer("iap.order.verify", 1);
  EXPECT_FALSE(IsLocked());

  Report();
  // Receipt 8 has survived the purchases in between.
  EXPECT_TRUE(TakeRequest().ends_with(R"("transactionId":"GPA.8"})"));
  Answer("iap.order.verify", 1);
  Answer("iap.order.verify", 1);
  // Finds nothing more to send, so the next request is the new order.
  Report();
  Order();
  EXPECT_TRUE(TakeRequest().starts_with("iap.order.create"));
  Answer("iap.order.create", 3);
}

TEST_F(PaymentTest, ParsesStoreCallbacks) {
  ZorPay& store = ZorPay::Instance();
  Order("gems_80");
  TakeOrder("1");
  TakeRequest();
  // A callback has the form sku@token@transaction. The ones with two parts, with another sku than
  // the ordered one and without text are ignored.
  store.VerifyPurchase("gems_80@token");
  store.VerifyPurchase("other@token@1");
  store.VerifyPurchase("");
  // A fourth part does no harm: the first three are used.
  store.VerifyPurchase("gems_80@t@GPA.1@more");
  EXPECT_EQ(
      TakeRequest(),
      R"(iap.order.verify {"orderType":1,"sku":"gems_80","token":"t","transactionId":"GPA.1"})");
  Answer("iap.order.verify");
  Order("gems_80");
  TakeOrder("2");
  store.PaymentFailure("no number");
  // An error text that is not a number is reported as 0.
  EXPECT_EQ(TakeRequests(2).back(), R"(iap.payment.fail {"orderId":"2","errNo":"0"})");

  std::string prices;
  engine::SceneObject& first = engine::SceneObject::Create("first");
  const auto add = [&](const std::string& price) { prices += price + " "; };
  PaymentHandler& payment = PaymentHandler::Instance();
  payment.GetDisplayPrice("", first, add);
  payment.GetDisplayPrice("gems_80", first, add);
  // This price is not known yet, so the label has to wait for the store. The next call replaces
  // the request, because a label waits for one product at a time.
  payment.GetDisplayPrice("old", first, add);
  payment.GetDisplayPrice("new", first, add);  // the label now shows other goods
  for (const char* text : {"new", "old@1 €", "new@2 €", "new@3 €"}) store.RefreshPriceText(text);
  // An empty sku gives "$ -", and a known price comes at once. Of the four texts from the store,
  // the first has no price, the second is for goods the label no longer shows, and the last comes
  // when the label has its price already.
  EXPECT_EQ(prices, "$ - $0.99 2 € ");
}

}  // namespace
}  // namespace racer::economy
