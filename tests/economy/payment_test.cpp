#include "core/dialog/common_msg_dialog.h"
#include "core/dialog/tips_dialog.h"
#include "core/loading/loading_panel.h"
#include "economy/payment/game_payment.h"
#include "economy/payment/payment_handler.h"
#include "economy/payment/store_sheet_dialog.h"
#include "economy/payment/zor_pay.h"
#include "engine/loop/time.h"
#include "engine/ui/pointer_events.h"
#include "support/player_test.h"

namespace racer::economy {
namespace {

// A player who buys in the stand-in store; the test is the game's server.
class PaymentTest : public test::PlayerTest {
 protected:
  PaymentTest() { GamePayment::Instance().OnInit(); }
  ~PaymentTest() override {
    core::Dialog<>::CloseAllDialogs();
    GamePayment::Instance().OnHandleEnd();
  }

  static void Order(const char* sku = "gems_500") {
    PaymentHandler::Instance().GotoPayment({sku, 2102});
  }
  static void Answer(const char* event, int code = 0, const char* orderId = nullptr) {
    pb::GeneralMsgData record;
    record.set_event(event);
    record.set_errcode(code);
    pb::IapCreateResp order;
    if (orderId) order.set_orderid(orderId);
    record.set_data(order.SerializeAsString());
    net::PushMsgController::Instance().HandlePushMsg(record);
  }
  static void TakeOrder(const char* orderId) { Answer("iap.order.create", 0, orderId); }
  static StoreSheetDialog* GetSheet() { return core::FindOpen<StoreSheetDialog>(); }
  static bool IsLocked() {
    return !engine::IsInterfaceInputOn() || core::LoadingPanel::IsShowLoading();
  }
  std::string TakeRequest() {
    const Requests requests = TakeRequests(1);
    return requests.empty() ? "" : requests.front();
  }
};

TEST_F(PaymentTest, APurchaseGoesFromTheOrderToTheReceipt) {
  Order();
  EXPECT_EQ(TakeRequest(), R"(iap.order.create {"goodId":2102})");
  EXPECT_TRUE(IsLocked());
  TakeOrder("17");
  ASSERT_TRUE(GetSheet());
  EXPECT_TRUE(engine::IsInterfaceInputOn());  // for the store
  GetSheet()->Buy();
  const std::string request = TakeRequest();
  EXPECT_TRUE(request.starts_with(R"(iap.order.verify {"orderType":1,"sku":"gems_500","token":)"));
  EXPECT_TRUE(request.ends_with(R"("transactionId":"GPA.17"})"));
  EXPECT_TRUE(IsLocked());
  Answer("iap.order.verify");
  EXPECT_FALSE(IsLocked());
  // Nothing is left to be handed out.
  PaymentHandler::Instance().ReverifyUnconsumedPurchase();
  Order();
  EXPECT_TRUE(TakeRequest().starts_with("iap.order.create"));
  Answer("iap.order.create", 3);
}

TEST_F(PaymentTest, WhateverGoesWrongTheGameGoesOn) {
  const struct {
    const char* what;
    const char* sku;
    std::function<void()> fail;
    const char* request;
  } cases[] = {
      {"refused", "gems_500", [] { Answer("iap.order.create", 5); }, nullptr},
      {"no order id", "gems_500", [] { TakeOrder(""); }, nullptr},
      {"no product", "", [] { TakeOrder("1"); }, R"({"orderId":"1","errNo":"400"})"},
      {"unknown to the store", "sock", [] { TakeOrder("2"); }, R"({"orderId":"2","errNo":"4"})"},
      {"cancelled", "gems_500", [] { TakeOrder("3"), GetSheet()->BackBtnClick(); },
       R"({"orderId":"3","errNo":"1"})"},
      {"closed by a new start", "gems_500",
       [] { TakeOrder("4"), core::Dialog<>::CloseAllDialogs(); }, R"({"orderId":"4","errNo":"1"})"},
      {"failed", "gems_500", [] { TakeOrder("5"), GetSheet()->Fail(); },
       R"({"orderId":"5","errNo":"6"})"},
      {"receipt refused", "gems_500",
       [] {
         TakeOrder("6");
         GetSheet()->Buy();
         Answer("iap.order.verify", 3);
       },
       nullptr}};
  for (const auto& [what, sku, fail, request] : cases) {
    SCOPED_TRACE(what);
    Order(sku);
    EXPECT_TRUE(TakeRequest().starts_with("iap.order.create"));
    fail();
    EXPECT_FALSE(IsLocked());
    EXPECT_FALSE(GetSheet());
    if (request) EXPECT_EQ(TakeRequest(), std::string("iap.payment.fail ") + request);
    RunFrames(2);
  }
}

TEST_F(PaymentTest, AfterALateAnswerThePlayerPaysOnce) {
  Order();
  Run(11.5);
  EXPECT_TRUE(IsLocked());
  Run(1);
  EXPECT_FALSE(IsLocked());
  auto* question = core::FindOpen<core::CommonMsgDialog>();
  ASSERT_TRUE(question);
  question->OnPositiveBtnClick();
  EXPECT_TRUE(IsLocked());
  EXPECT_EQ(TakeRequests(2).size(), 2u);
  TakeOrder("1");
  ASSERT_TRUE(GetSheet());
  GetSheet()->Buy();
  TakeOrder("2");
  EXPECT_FALSE(GetSheet());
  EXPECT_TRUE(TakeRequest().find("GPA.1\"") != std::string::npos);

  // The receipt's answer is late, too; it closes the question.
  Run(13);
  ASSERT_TRUE(core::IsOpen<core::CommonMsgDialog>());
  Answer("iap.order.verify");
  EXPECT_FALSE(core::IsOpen<core::CommonMsgDialog>());
  EXPECT_FALSE(IsLocked());
  Run(13);
  EXPECT_FALSE(core::IsOpen<core::CommonMsgDialog>());
}

TEST_F(PaymentTest, WhoeverLooksAwayMeanwhileLosesNothing) {
  const auto lookAway = [] { engine::Time::AdvanceManualClock(100); };
  Order();
  lookAway();
  TakeOrder("30");
  ASSERT_TRUE(GetSheet());
  GetSheet()->Buy();
  lookAway();
  Answer("iap.order.verify");
  EXPECT_FALSE(IsLocked());
  Run(13);
  EXPECT_FALSE(core::IsOpen<core::CommonMsgDialog>());

  // The answer to his receipt is late, and he waits no longer.
  Order();
  TakeOrder("31");
  GetSheet()->Buy();
  Run(13);
  TakeRequests(4);
  auto* const question = core::FindOpen<core::CommonMsgDialog>();
  ASSERT_TRUE(question);
  question->OnNegativeBtnClick();
  EXPECT_TRUE(TakeRequest().ends_with(R"("transactionId":"GPA.31"})"));
  Answer("iap.order.verify");
  Answer("iap.order.verify", 1);
}

TEST_F(PaymentTest, NobodyWaitsForAnswersThatWereLostWithTheConnection) {
  const auto lose = [&](bool isOver) {
    EXPECT_TRUE(IsLocked());
    PaymentHandler::Instance().GiveUpAnswers();
    EXPECT_FALSE(IsLocked());
    EXPECT_EQ(core::IsOpen<core::TipsDialog>(), isOver);  // then the player hears it
    Run(13);
    EXPECT_FALSE(core::IsOpen<core::CommonMsgDialog>());
  };
  Order();
  lose(true);
  TakeOrder("20");  // it came after all
  EXPECT_FALSE(GetSheet());
  Order();
  TakeOrder("21");
  GetSheet()->Buy();
  lose(false);
  TakeRequests(3);
  // What was paid is there when the connection is back.
  PaymentHandler::Instance().ReverifyUnconsumedPurchase();
  EXPECT_TRUE(TakeRequest().ends_with(R"("transactionId":"GPA.21"})"));
  Answer("iap.order.verify");  // of the first time, after all
  Answer("iap.order.verify", 1);
}

TEST_F(PaymentTest, WhatWasPaidIsReportedUntilItIsHandedOut) {
  const auto report = [] { PaymentHandler::Instance().ReverifyUnconsumedPurchase(); };
  Order();
  TakeOrder("8");
  GetSheet()->BuyUnseen();
  const Requests requests = TakeRequests(3);
  ASSERT_EQ(requests.size(), 3u);
  EXPECT_EQ(requests[1], R"(iap.payment.fail {"orderId":"8","errNo":"6"})");
  EXPECT_TRUE(requests[2].starts_with(R"(iap.order.verify {"orderType":2,)"));
  EXPECT_FALSE(core::IsOpen<core::TipsDialog>());  // he need not try again
  report();
  EXPECT_FALSE(IsLocked());

  // Meanwhile the player buys something else, which has nothing to do with it.
  Order("gems_80");
  Answer("iap.order.verify", 500);
  TakeOrder("9");
  ASSERT_TRUE(GetSheet());
  GetSheet()->Buy();
  EXPECT_TRUE(TakeRequests(2).back().ends_with(R"("transactionId":"GPA.9"})"));
  Answer("iap.order.verify");
  EXPECT_FALSE(IsLocked());

  report();
  EXPECT_TRUE(TakeRequest().ends_with(R"("transactionId":"GPA.8"})"));
  Answer("iap.order.verify", 1);
  report();
  Order();
  EXPECT_TRUE(TakeRequest().starts_with("iap.order.create"));
  Answer("iap.order.create", 3);
}

TEST_F(PaymentTest, ThePhonesSideSpeaksInTexts) {
  ZorPay& store = ZorPay::Instance();
  Order("gems_80");
  TakeOrder("1");
  TakeRequest();
  store.VerifyPurchase("gems_80@token");
  store.VerifyPurchase("other@token@1");
  store.VerifyPurchase("");
  store.VerifyPurchase("gems_80@t@GPA.1@more");
  EXPECT_EQ(
      TakeRequest(),
      R"(iap.order.verify {"orderType":1,"sku":"gems_80","token":"t","transactionId":"GPA.1"})");
  Answer("iap.order.verify");
  Order("gems_80");
  TakeOrder("2");
  store.PaymentFailure("no number");
  EXPECT_EQ(TakeRequests(2).back(), R"(iap.payment.fail {"orderId":"2","errNo":"0"})");

  std::string prices;
  engine::SceneObject& first = engine::SceneObject::Create("first");
  const auto add = [&](const std::string& price) { prices += price + " "; };
  PaymentHandler& payment = PaymentHandler::Instance();
  payment.GetDisplayPrice("", first, add);
  payment.GetDisplayPrice("gems_80", first, add);
  payment.GetDisplayPrice("old", first, add);
  payment.GetDisplayPrice("new", first, add);  // the label shows something else by now
  for (const char* told : {"new", "old@1 €", "new@2 €", "new@3 €"}) store.RefreshPriceText(told);
  EXPECT_EQ(prices, "$ - $0.99 2 € ");
}

}  // namespace
}  // namespace racer::economy
