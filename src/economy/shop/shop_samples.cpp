#include "core/dialog/samples.h"
#include "core/kits/time_kit.h"
#include "core/services/context.h"
#include "economy/shop/quick_purchase_handler.h"
#include "economy/shop/shop_manager.h"
#include "economy/shop/shop_screens.h"
#include "engine/data/localisation.h"
#include "ui/home/home_ui.h"

namespace racer::economy {
namespace {

using core::RewardData;

// Makes goods as the server would send them.
Goods MakeGoods(std::int32_t id, std::string sku, std::vector<RewardData> items, RewardData price,
                std::int32_t discount = 0, std::int32_t buyLeft = 1) {
  auto goods = std::make_shared<GoodsViewModel>();
  goods->GoodsId = id;
  goods->StyleId = "item";
  goods->Sku = std::move(sku);
  goods->Price = price;
  goods->Items = goods->DisplayItems = std::move(items);
  goods->Discount = discount;
  goods->BuyLeft = buyLeft;
  return goods;
}

std::int64_t InDays(int days) { return core::TimeKit::GetServerTime() + days * 86400 - 10000; }

WindowViewModelsContext MakeWindow(std::string style, const std::vector<Goods>& all) {
  WindowViewModelsContext context;
  context.WindowViewModel = {.WindowId = 900, .StyleId = std::move(style), .RefreshTs = InDays(4)};
  auto& sold = core::Context::Services<GoodsManager>().ViewModelDict;
  for (const Goods& goods : all) {
    sold[goods->GoodsId] = goods;
    context.WindowViewModel.GoodsIds.push_back(goods->GoodsId);
  }
  return context;
}

void Confirm(RewardData item, RewardData price, bool hasBanner = false) {
  ShopConfirmCtx ctx;
  ctx.RewardData = item;
  ctx.GoodsPrice.Price = price;
  ctx.ShowExBanner = hasBanner;
  core::Open<ShopConfirmDialog>(std::move(ctx));
}

void ShowShop(std::int32_t tabId) {
  if (const auto home = ui::HomeUI::InsHome()) home->ShopScrollToOrOpen(tabId);
}

const std::vector<Goods>& GetEventGoods() {
  static const std::vector<Goods> goods = {MakeGoods(9001, "", {{83120, 1}}, {201, 5000}),
                                           MakeGoods(9002, "", {{1301, 10}}, {901, 480}),
                                           MakeGoods(9003, "", {{101, 2000}}, {901, 90}, 0, 0),
                                           MakeGoods(9004, "gems_500", {{901, 500}}, {901, 0})};
  return goods;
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
  core::Open<ShopSkinPackDialog>(GoodsViewModelContext{
      {}, MakeGoods(9010, "pack_skin_1", {{8020832, 1}, {901, 120}}, {901, 0}, 50), InDays(6)});
}
RACER_SAMPLE(ShopNewBeastAnimalDialog) {
  core::Open<ShopNewBeastAnimalDialog>(GoodsViewModelContext{
      {},
      MakeGoods(9011, "gems_1200", {{1002, 1}, {901, 300}, {101, 800}}, {901, 0}, 40),
      InDays(6)});
}
RACER_SAMPLE(ShopDiscountGiftDialog) {
  core::Open<ShopDiscountGiftDialog>(MakeWindow(
      "home_discount_1",
      {MakeGoods(9012, "pack_starter", {{901, 80}, {1301, 3}, {101, 300}}, {901, 0}, 80)}));
}
RACER_SAMPLE(ShopSpringDialog) {
  core::Open<ShopSpringDialog>(MakeWindow("home_spring", GetEventGoods()));
}
RACER_SAMPLE(ShopValentinesDialog) {
  core::Open<ShopValentinesDialog>(MakeWindow("home_valentines", GetEventGoods()));
}
RACER_SAMPLE(ShopDoubleAnimal102_1002Dialog) {
  core::OpenNamed(
      "ShopDoubleAnimal102_1002Dialog",
      MakeWindow("home_double_animal", {MakeGoods(9020, "gems_1200", {{102, 1}}, {901, 0}),
                                        MakeGoods(9021, "gems_1200", {{1002, 1}}, {901, 0})}));
}

RACER_SAMPLE(BuyConfirmDialog) {
  core::Open<BuyConfirmDialog>(BuyConfirmDialogContext{
      {}, engine::Localise("ui_create_clan"), {{901, 20}, {201, 90'000}}, {}});
}

}  // namespace racer::economy
