/*
 * Decides what to offer a player who lacks an item. HandlerResLack tries a quick purchase and
 * falls back to the tip about the item's source. Green gems lead to a single suggestion; other
 * items lead to the list of configured goods or, if there are none, to an exchange for another
 * item. Confirming an exchange that the player cannot afford starts the same search again for the
 * missing part of the cost.
 */
#include "economy/shop/quick_purchase_handler.h"

#include "core/services/context.h"
#include "economy/resources/currency_manager.h"
#include "economy/resources/source_manager.h"
#include "economy/shop/goods_manager.h"
#include "economy/shop/shop_handler.h"
#include "economy/shop/shop_screens.h"
#include "engine/base/find_value.h"
#include "engine/data/localisation.h"
#include "net/config/boot_config_manager.h"
#include "ui/items/res_display_handler.h"

namespace racer::economy {

using core::ResType;
using core::RewardData;
using engine::Localise;

namespace {

// A template because the contexts of both dialogs have the same title fields. The count in lack is
// the shortfall, not the full price.
template <class Context>
void FillTitles(Context& ctx, const RewardData& lack) {
  const std::string name = ui::ResDisplayHandler::GetNameText(lack.ItemId);
  ctx.TitleText = Localise("label_not_resource", name);
  ctx.SubTitleText = Localise("label_purchase_more_resource", lack.ItemCnt, name);
}

}  // namespace

const net::ResourceCfgBundle& QuickPurchaseHandler::GetShopCfg() {
  // Dereferences the configuration directly, so it must be loaded before a quick purchase is
  // tried.
  return *net::BootConfigManager::Resource;
}

void QuickPurchaseHandler::HandlerResLack(const RewardData& lack) {
  if (!TryQuickPurchase(lack)) ResSourceHandler::ResNotEnoughTip(lack.GetResType());
}

bool QuickPurchaseHandler::TryQuickPurchase(const RewardData& lack) {
  // Nothing is missing, so nothing is offered. The rounding in TryShowItemConvert also relies on a
  // count of at least 1.
  if (lack.ItemCnt < 1) return false;
  if (lack.GetResType() == ResType::GreenGem) return TryShowQuickSingle(lack);
  return TryShowQuickCollection(lack) || TryShowItemConvert(lack);
}

// Keeps the order of the configuration. Ids without goods and sold-out goods are left out, so an
// empty result means that there is nothing to offer.
std::vector<Goods> QuickPurchaseHandler::GetAllGoods(std::int32_t itemId) {
  std::vector<Goods> all;
  const auto* const offered = engine::FindValue(GetShopCfg().QuickPurchase, itemId);
  const auto* const manager = core::Context::FindService<GoodsManager>();
  if (!offered || !manager) return all;
  for (const std::int32_t goodsId : *offered) {
    Goods goods = manager->GetGoodsViewModel(goodsId);
    if (goods && !goods->IsSoldOut()) all.push_back(std::move(goods));
  }
  return all;
}

// Picks the smallest pack that covers the shortfall, or else the largest one. With packs of 50,
// 100 and 200, a lack of 120 gives 200, and a lack of 500 also gives 200.
Goods QuickPurchaseHandler::GetClosestLack(const RewardData& lack) {
  std::vector<Goods> all = GetAllGoods(lack.ItemId);
  if (all.empty()) return nullptr;
  const auto count = [](const Goods& goods) { return goods->GetMainItem().ItemCnt; };
  std::ranges::stable_sort(all,
                           [&](const Goods& a, const Goods& b) { return count(a) < count(b); });
  const auto enough =
      std::ranges::find_if(all, [&](const Goods& goods) { return count(goods) >= lack.ItemCnt; });
  return enough == all.end() ? all.back() : *enough;
}

bool QuickPurchaseHandler::TryShowQuickSingle(const RewardData& lack) {
  QuickPurSingleCtx ctx;
  ctx.GoodsViewModel = GetClosestLack(lack);
  if (!ctx.GoodsViewModel) return false;
  FillTitles(ctx, lack);
  ctx.OnClickPurchase = &ShopHandler::OnPurchaseClick;
  // Captures lack by value, since the click comes after this call has returned.
  ctx.OnClickCollection = [lack] { TryShowQuickCollection(lack); };
  core::Open<QuickPurSingleDialog>(std::move(ctx));
  return true;
}

bool QuickPurchaseHandler::TryShowQuickCollection(const RewardData& lack) {
  QuickPurCollectionCtx ctx;
  ctx.GoodsViewModels = GetAllGoods(lack.ItemId);
  if (ctx.GoodsViewModels.empty()) return false;
  FillTitles(ctx, lack);
  ctx.OnClickPurchase = &ShopHandler::OnPurchaseClick;
  core::Open<QuickPurCollectionDialog>(std::move(ctx));
  return true;
}

bool QuickPurchaseHandler::TryShowItemConvert(const RewardData& lack) {
  const auto* const row = engine::FindValue(GetShopCfg().ItemConvert, lack.ItemId);
  // A rate below 1 would make the division below fail or give a meaningless amount.
  if (!row || row->ItemCnt < 1) return false;
  const net::ItemConvertData& rate = *row;
  // Rounds up to whole exchange units. For a lack of 25 at 10 per unit, 24 / 10 + 1 gives 3 units,
  // so the player gains 30 and pays three times CostCnt.
  const std::int32_t units = (lack.ItemCnt - 1) / rate.ItemCnt + 1;
  const RewardData gain{lack.ItemId, units * rate.ItemCnt};
  const RewardData cost{rate.CostId, units * rate.CostCnt};
  ShopConfirmCtx ctx;
  ctx.RewardData = gain;
  ctx.GoodsPrice.Price = cost;
  ctx.OnConfirmAction = [gain, cost] { ItemConvertClick(gain, cost); };
  ctx.ShowExBanner = true;
  core::Open<ShopConfirmDialog>(std::move(ctx));
  return true;
}

// Here lack is the rounded-up gain from the dialog, not the original shortfall.
void QuickPurchaseHandler::ItemConvertClick(const RewardData& lack, const RewardData& cost) {
  // Read at the click, because the balance may have changed while the dialog was open.
  const std::int32_t balance = ResHandler::GetResCnt(cost.ItemId);
  if (balance >= cost.ItemCnt) {
    return ShopHandler::DoItemConvert(lack.ItemId, lack.ItemCnt, cost.ItemId);
  }
  // Asks only for the difference: with a cost of 15 and a balance of 9, the search is for 6.
  TryQuickPurchase({cost.ItemId, cost.ItemCnt - balance});
}

}  // namespace racer::economy
