/*
 * Shows the offers at the side of the home and opens the matching dialog on a click. The shared
 * Init() stores the window, loads its goods, sets the visibility and starts the countdown. Derived
 * versions call it first, because their discount and picture are read from what it stored. A click
 * checks the sale state again and then goes to the virtual Open(), where the offer chooses its
 * dialog and context.
 */
#include "economy/shop/shop_window_home_packs.h"

#include "core/services/context.h"
#include "economy/shop/shop_handler.h"
#include "economy/shop/shop_manager.h"
#include "economy/shop/shop_screens.h"
#include "engine/base/find_value.h"
#include "engine/data/localisation.h"
#include "engine/text/text.h"
#include "ui/items/res_display_handler.h"

namespace racer::economy {

RACER_COMPONENT(ShopWindowItemHomeValentines);
RACER_COMPONENT(ShopWindowItemHomeSpring);
RACER_COMPONENT(ShopWindowItemHomeDiscountGift);
RACER_COMPONENT(ShopWindowHomeNewBeastAnimal);
RACER_COMPONENT(ShopWindowHomeSkinPack);
RACER_COMPONENT(ShopWindowHomeDoubleAnimal);

// Does not call the Init() of ShopWindowItemBase, so no goods cards are made and the purchase
// action is not used. Buying is left to the dialog.
void ShopWindowItemHomeValentines::Init(const WindowViewModel& window, const PurchaseAction&) {
  StyleId = window.StyleId;
  windowViewModel = window;
  ShowWhileOnSale();
  if (!refreshTime) return;
  // The style and window ID keep the keys of different offers apart, for example
  // ShopWindowItemHome_home_spring_900.
  timeLeft.Start(*refreshTime, fmt::format("ShopWindowItemHome_{}_{}", StyleId, window.WindowId),
                 window.RefreshTs, engine::Localise("label_league_finished"));
}

void ShopWindowItemHomeValentines::ShowWhileOnSale() {
  // Loaded again on every refresh, so that a later click passes on the current goods.
  goodsViewModels = GetGoodsViewModels(windowViewModel);
  const auto& shop = core::Context::Services<ShopManager>();
  GetObject().SetActive(shop.GetSaleState(windowViewModel.GoodsIds) == SaleState::OnSale);
}

Goods ShopWindowItemHomeValentines::GetFirstGoods() const {
  // Never an empty pointer for an empty list, so the Init() methods can read the discount and main
  // item without a check.
  return goodsViewModels.empty() ? std::make_shared<GoodsViewModel>() : goodsViewModels.front();
}

void ShopWindowItemHomeValentines::ShowDisplay(const std::string& key) {
  if (!spineContent) return;
  // Item 2202, for example, uses the template Spine/home_2202.
  const bool hasOwn = display.Show("Spine/home_" + key, *spineContent);
  if (plainPicture) plainPicture->SetActive(!hasOwn);
}

void ShopWindowItemHomeValentines::ShowDiscount() {
  const std::int32_t off = GetFirstGoods()->Discount;
  if (discount) discount->SetActive(off > 0);
  if (discountText) discountText->SetText(fmt::format("{}%", off));
}

// The offer may have ended while the lobby could not refresh, for example because a finger was
// down.
void ShopWindowItemHomeValentines::OnButtonClick() {
  if (ShopHandler::CheckOnSale(windowViewModel.GoodsIds)) Open();
}

void ShopWindowItemHomeValentines::Open() {
  core::OpenOnce<ShopValentinesDialog>(WindowViewModelsContext{{}, windowViewModel});
}

void ShopWindowItemHomeSpring::Open() {
  core::OpenOnce<ShopSpringDialog>(WindowViewModelsContext{{}, windowViewModel});
}

void ShopWindowItemHomeDiscountGift::Open() {
  core::OpenOnce<ShopDiscountGiftDialog>(WindowViewModelsContext{{}, windowViewModel});
}

void ShopWindowHomeNewBeastAnimal::Init(const WindowViewModel& window,
                                        const PurchaseAction& onPurchase) {
  ShopWindowItemHomeValentines::Init(window, onPurchase);
  ShowDiscount();
  const std::int32_t athlete = GetFirstGoods()->GetMainItem().ItemId;
  ShowDisplay(athlete);
  if (const auto* const item = ui::ResDisplayHandler::GetAssetsModel(athlete))
    label->SetTerm(item->Name);
}

void ShopWindowHomeNewBeastAnimal::Open() {
  // Stops here because GetFirstGoods() would put an empty model into the dialog.
  if (goodsViewModels.empty()) return;
  core::Open<ShopNewBeastAnimalDialog>(GoodsViewModelContext{{}, GetFirstGoods()});
}

void ShopWindowHomeSkinPack::Init(const WindowViewModel& window, const PurchaseAction& onPurchase) {
  ShopWindowItemHomeValentines::Init(window, onPurchase);
  ShowDiscount();
  const std::int32_t item = GetFirstGoods()->GetMainItem().ItemId;
  ShowDisplay(item);
  const auto* const color = engine::FindValue(colorData, item);
  // Sets the default color too, because a reused view may still have the color of an earlier skin.
  if (refreshTime) refreshTime->SetColor(color ? *color : defaultColor);
}

void ShopWindowHomeSkinPack::Open() {
  if (goodsViewModels.empty()) return;
  core::Open<ShopSkinPackDialog>(
      GoodsViewModelContext{{}, GetFirstGoods(), windowViewModel.RefreshTs});
}

void ShopWindowHomeDoubleAnimal::Init(const WindowViewModel& window,
                                      const PurchaseAction& onPurchase) {
  ShopWindowItemHomeValentines::Init(window, onPurchase);
  ShowDiscount();
  // The picture shows a pair, so its key comes from the whole window and not from the first goods'
  // main item.
  ShowDisplay(ShopHandler::GetDoubleAnimalKey(window));
}

void ShopWindowHomeDoubleAnimal::Open() { ShopHandler::ShowDoubleAnimalDialog(windowViewModel); }

}  // namespace racer::economy
