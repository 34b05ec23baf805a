/*
 * Registers samples that open the shop and its dialogs with fixed goods and prices. The offer
 * samples build their contexts by hand and so pass by the sale check that a click on the home
 * makes. The goods themselves still come from GoodsManager, so the IDs used here have to be known
 * to it.
 */
#include "core/dialog/samples.h"
#include "core/kits/time_kit.h"
#include "core/services/context.h"
#include "economy/shop/quick_purchase_handler.h"
#include "economy/shop/shop_manager.h"
#include "economy/shop/shop_screens.h"
#include "engine/data/localisation.h"
#include "net/push/receive_push.h"
#include "ui/home/home_ui.h"

namespace racer::economy {
namespace {

using core::RewardData;

Goods FindGoods(std::int32_t id) {
  return core::Context::Services<GoodsManager>().GetGoodsViewModel(id);
}

// Ends 10000 seconds short of full days, so that a countdown has uneven parts. InDays(4) is 335600
// seconds ahead: 3 days, 21 hours, 13 minutes and 20 seconds.
std::int64_t InDays(int days) { return core::TimeKit::GetServerTime() + days * 86400 - 10000; }

// An offer of goods that the server sells, whether or not it is their time.
WindowViewModelsContext MakeOffer(std::string style, std::vector<std::int32_t> goodsIds) {
  WindowViewModelsContext context;
  // GetTabId() takes the last two digits of the window ID, so 900 gives tab 0.
  context.WindowViewModel = {.WindowId = 900,
                             .StyleId = std::move(style),
                             .RefreshTs = InDays(4),
                             .GoodsIds = std::move(goodsIds)};
  return context;
}

// Leaves OnConfirmAction empty, so the dialog is given nothing to run on confirmation.
void Confirm(RewardData item, RewardData price, bool hasBanner = false) {
  ShopConfirmCtx ctx;
  ctx.RewardData = item;
  ctx.GoodsPrice.Price = price;
  ctx.ShowExBanner = hasBanner;
  core::Open<ShopConfirmDialog>(std::move(ctx));
}

void ShowShop(std::int32_t tabId) {
  // Does nothing while there is no home.
  if (const auto home = ui::HomeUI::InsHome()) home->ShopScrollToOrOpen(tabId);
}

}  // namespace

RACER_SAMPLE(ShopDialog) { ShowShop(-1); }
RACER_SAMPLE(ShopDialog, Gems) { ShowShop(2); }
RACER_SAMPLE(ShopDialog, Fashion) { ShowShop(5); }

RACER_SAMPLE(ShopConfirmDialog) { Confirm({1301, 1}, {201, 1500}); }
RACER_SAMPLE(ShopConfirmDialog, TooLittle) { Confirm({1301, 10}, {901, 54000}); }
RACER_SAMPLE(ShopConfirmDialog, Free) { Confirm({101, 60}, {901, 0}); }
RACER_SAMPLE(ShopConfirmDialog, Athlete) { Confirm({2202, 1}, {901, 900}); }
RACER_SAMPLE(ShopConfirmDialog, Packs) { Confirm({201, 2000}, {901, 40}, true); }

RACER_SAMPLE(QuickPurSingleDialog) { QuickPurchaseHandler::TryShowQuickSingle({901, 250}); }
RACER_SAMPLE(QuickPurCollectionDialog) { QuickPurchaseHandler::TryShowQuickCollection({901, 250}); }
RACER_SAMPLE(QuickPurCollectionDialog, Few) {
  QuickPurchaseHandler::TryShowQuickCollection({1301, 3});
}

RACER_SAMPLE(ShopSkinPackDialog) {
  // The first {} initialises the base class core::DialogContext, which precedes the members in an
  // aggregate.
  core::Open<ShopSkinPackDialog>(GoodsViewModelContext{{}, FindGoods(7101), InDays(6)});
}
RACER_SAMPLE(ShopNewBeastAnimalDialog) {
  core::Open<ShopNewBeastAnimalDialog>(GoodsViewModelContext{{}, FindGoods(6201)});
}
RACER_SAMPLE(ShopDiscountGiftDialog) {
  core::Open<ShopDiscountGiftDialog>(MakeOffer("home_discount_1", {6101}));
}
RACER_SAMPLE(ShopSpringDialog) {
  core::Open<ShopSpringDialog>(MakeOffer("home_spring", {7401, 7402, 7403, 7404}));
}
RACER_SAMPLE(ShopValentinesDialog) {
  core::Open<ShopValentinesDialog>(MakeOffer("home_valentines", {7301, 7302, 7303, 7304}));
  // Sent after the dialog is opened, so that the change reaches an offer on display. It sells out
  // 7302, the second of four, and leaves the others as they are.
  net::ReceivePush("game.goods.change", R"({"goodsId": 7302, "buyLeft": 0})");
}
RACER_SAMPLE(ShopDoubleAnimal102_1002Dialog) {
  core::OpenNamed("ShopDoubleAnimal102_1002Dialog", MakeOffer("home_double_animal", {7201, 7202}));
}

RACER_SAMPLE(BuyConfirmDialog) {
  // The last {} is an empty ConfirmAction.
  core::Open<BuyConfirmDialog>(BuyConfirmDialogContext{
      {}, engine::Localise("ui_create_clan"), {{901, 20}, {201, 90'000}}, {}});
}

}  // namespace racer::economy
