/*
 * Checks what becomes of a purchase that the simulated store completes while the server refuses it
 * or stays silent. Buy opens the store sheet, makes the server refuse and only then taps the
 * store's button; ReadBox reads and closes the message that follows. The tests then let the server
 * accept again and wait until the number of gems grows. One covers the message about the kept
 * receipt, the other a relaunch in the middle of a purchase.
 */
#include "app/played_game.h"
#include "core/dialog/common_msg_dialog.h"
#include "core/loading/loading_panel.h"
#include "core/services/context.h"
#include "economy/payment/payment_handler.h"
#include "economy/resources/currency_manager.h"
#include "economy/shop/goods_manager.h"
#include "economy/shop/shop_handler.h"
#include "engine/data/localisation.h"
#include "engine/text/text.h"
#include "engine/ui/pointer_events.h"

namespace racer::app {
namespace {

constexpr int PaidGems = 2101;  // id of goods

class RefusedPurchaseTest : public PlayedGameTest {
 protected:
  // Buys gems with the given button of the simulated store, while the server refuses all requests.
  // If `isSilent`, the server does not respond at all.
  void Buy(std::string_view button, bool isSilent = false) {
    economy::ShopHandler::OnPurchaseClick(
        core::Context::Services<economy::GoodsManager>().GetGoodsViewModel(PaidGems));
    // The sheet has to be open before the server starts to refuse, so that only the purchase
    // itself is affected. The refusal lasts beyond this method; the tests end it with
    // SetRefusesAll(false).
    ASSERT_TRUE(Await([] { return core::FindOpenNamed("StoreSheetDialog"); }, 5));
    server->SetRefusesAll(true);
    if (isSilent) server->StopResponding(true);
    RunFor(0.5);
    Tap(button);
  }
  // Returns the text of the message box, and closes it.
  std::string ReadBox(double seconds = 5) {
    // An empty result means that no box opened in time. The tests also use this to prove that a
    // message is not repeated, which takes the full time.
    if (!Await([] { return core::IsOpen<core::CommonMsgDialog>(); }, seconds)) return "";
    const engine::SceneObject& box = core::FindOpenNamed("CommonMsgDialog")->GetObject();
    // The text is read before the tap, which closes the box.
    std::string text = box.Find("message")->GetComponent<engine::Text>()->GetText();
    RunFor(0.5);
    Tap("CommonMsgDialog/positiveBtn");
    return text;
  }
  static int CountGems() { return economy::ResHandler::GetResCnt(core::ResType::GreenGem); }
};

TEST_F(RefusedPurchaseTest, IsReportedOnceAndDeliveredLater) {
  const auto report = [] { economy::PaymentHandler::Instance().ReverifyUnconsumedPurchase(); };
  const int before = CountGems();
  // Asks for the kept purchases again once the server accepts, and waits until the payment handler
  // has finished as well.
  const auto expectGems = [&] {
    server->SetRefusesAll(false);
    report();
    EXPECT_TRUE(Await([&] { return CountGems() > before; }, 5));
    EXPECT_TRUE(Await([] { return !economy::PaymentHandler::Instance().IsUnderWay(); }, 5));
  };
  Buy("StoreSheetDialog/unseenBtn");
  EXPECT_EQ(ReadBox(), engine::Localise("ui_receipt_kept"));
  report();
  EXPECT_EQ(ReadBox(), "") << "must show the message only once";
  EXPECT_EQ(CountGems(), before);

  // The connection drops before the answer. The game shows the message in the lobby.
  server->SetRefusesAll(false);
  Buy("StoreSheetDialog/unseenBtn", true);
  server->Disconnect(0);
  ReadBox();  // offers to reconnect
  // The first box was the offer to reconnect, so this is the second one.
  EXPECT_EQ(ReadBox(), engine::Localise("ui_receipt_kept"));
  report();
  EXPECT_EQ(ReadBox(), "") << "must show the message only once";
  expectGems();
}

TEST_F(RefusedPurchaseTest, PurchaseIsDeliveredOnceServerAccepts) {
  for (const char* button : {"StoreSheetDialog/buyBtn", "StoreSheetDialog/lateBtn"}) {
    SCOPED_TRACE(button);
    // Counted anew for each button, since the pass before has already added gems.
    const int before = CountGems();
    Buy(button, true);
    core::Bus().Publish(core::EventReLaunch{});
    server->SetRefusesAll(false);
    EXPECT_TRUE(Await([&] { return IsHome() && CountGems() > before; }, 30));
    EXPECT_TRUE(engine::IsInterfaceInputOn());
    EXPECT_FALSE(core::LoadingPanel::IsShowLoading());
    // Leaves enough time for a late question about waiting to appear, which would be a failure
    // here.
    RunFor(13);
    EXPECT_FALSE(core::IsOpen<core::CommonMsgDialog>()) << "must not ask whether to keep waiting";
    core::Dialog<>::CloseAllDialogs();
  }
}

}  // namespace
}  // namespace racer::app
