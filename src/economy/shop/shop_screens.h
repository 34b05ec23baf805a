#pragma once

#include <functional>
#include <string>
#include <vector>

#include "core/dialog/open.h"
#include "economy/shop/goods_view_model.h"
#include "economy/shop/shop_view_models.h"

// The shop itself is a tab of the home: HomeUI::InsHome()->ShopScrollToOrOpen(tabId). Whoever buys
// a goods calls ShopHandler::OnPurchaseClick, and whoever lacks something asks
// QuickPurchaseHandler::HandlerResLack; they open the dialogs that are needed.
namespace racer::economy {

// The last look before something is paid with what the player has.
class ShopConfirmDialog;
struct ShopConfirmCtx : core::DialogContext {
  std::string StyleId;  // of the goods
  core::RewardData RewardData;
  economy::GoodsPrice GoodsPrice;
  std::function<void()> OnConfirmAction;
  bool ShowExBanner = false;  // with the packs of the store below it
};

// Too little of something, and the one goods that helps best.
class QuickPurSingleDialog;
struct QuickPurSingleCtx : core::DialogContext {
  std::string TitleText, SubTitleText;
  Goods GoodsViewModel;
  std::function<void(const Goods&)> OnClickPurchase;
  std::function<void()> OnClickCollection;  // more of them
};

// Too little of something, and everything that brings it.
class QuickPurCollectionDialog;
struct QuickPurCollectionCtx : core::DialogContext {
  std::string TitleText, SubTitleText;
  std::vector<Goods> GoodsViewModels;
  std::function<void(const Goods&)> OnClickPurchase;
};

// Special offers with a picture of their own: a new athlete, and a new look.
class ShopNewBeastAnimalDialog;
class ShopSkinPackDialog;
struct GoodsViewModelContext : core::DialogContext {
  Goods ViewModel;
  std::int64_t WindowRefreshTime = 0;  // when the offer ends, in server seconds
};

// Offers that fill a window of the shop. Open them with OpenOnce.
class ShopDiscountGiftDialog;
class ShopSpringDialog;
class ShopValentinesDialog;
struct WindowViewModelsContext : core::DialogContext {
  economy::WindowViewModel WindowViewModel;
};
// Each pack of two athletes has a dialog of its own: ShopHandler::ShowDoubleAnimalDialog finds it.
class ShopDoubleAnimalDialog;

// Asks before something is paid.
class BuyConfirmDialog;
struct BuyConfirmDialogContext : core::DialogContext {
  std::string TipText;
  std::vector<core::RewardData> CostList;
  std::function<void()> ConfirmAction;
};

}  // namespace racer::economy
