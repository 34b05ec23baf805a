#pragma once

#include <functional>
#include <string>
#include <vector>

#include "core/dialog/open.h"
#include "economy/shop/goods_view_model.h"
#include "economy/shop/shop_view_models.h"

// The shop itself is a tab of the home: HomeUI::InsHome()->ShopScrollToOrOpen(tabId). To buy goods,
// call ShopHandler::OnPurchaseClick. If the player lacks an item, call
// QuickPurchaseHandler::HandlerResLack. Both open the dialogs that they need.
namespace racer::economy {

// Asks for confirmation before a purchase with game items.
class ShopConfirmDialog;
struct ShopConfirmCtx : core::DialogContext {
  std::string StyleId;  // the style of the goods, which selects the look of the dialog
  core::RewardData RewardData;
  economy::GoodsPrice GoodsPrice;
  std::function<void()> OnConfirmAction;
  bool ShowExBanner = false;  // also shows packs from the app store
};

// Shown when the player lacks an item. Offers the best matching goods.
class QuickPurSingleDialog;
struct QuickPurSingleCtx : core::DialogContext {
  std::string TitleText, SubTitleText;
  Goods GoodsViewModel;
  std::function<void(const Goods&)> OnClickPurchase;
  std::function<void()> OnClickCollection;  // shows all matching goods
};

// Shown when the player lacks an item. Offers all goods that contain it.
class QuickPurCollectionDialog;
struct QuickPurCollectionCtx : core::DialogContext {
  std::string TitleText, SubTitleText;
  std::vector<Goods> GoodsViewModels;
  std::function<void(const Goods&)> OnClickPurchase;
};

// Special offers of a new athlete and a new skin.
class ShopNewBeastAnimalDialog;
class ShopSkinPackDialog;
struct GoodsViewModelContext : core::DialogContext {
  Goods ViewModel;
  std::int64_t WindowRefreshTime = 0;  // when the offer ends, in server seconds
};

// Special offers with the goods of a shop window. Open them with OpenOnce.
class ShopDiscountGiftDialog;
class ShopSpringDialog;
class ShopValentinesDialog;
struct WindowViewModelsContext : core::DialogContext {
  economy::WindowViewModel WindowViewModel;
};
// Each pack of two athletes has its own dialog. Open it with ShopHandler::ShowDoubleAnimalDialog.
class ShopDoubleAnimalDialog;

// Asks the player to confirm a cost.
class BuyConfirmDialog;
struct BuyConfirmDialogContext : core::DialogContext {
  std::string TipText;
  std::vector<core::RewardData> CostList;
  std::function<void()> ConfirmAction;
};

}  // namespace racer::economy
