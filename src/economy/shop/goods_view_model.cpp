/*
 * Converts the server's goods message into the shop's view model and picks the wording for goods
 * that can no longer be bought.
 */
#include "economy/shop/goods_view_model.h"

#include "ui/items/reward_data_ext.h"

namespace racer::economy {

using core::ResMainType;
using ui::RewardDataExt;

// Judges by the main item alone, so a bundle led by a skin counts as owned whatever else it
// contains. The view refers to a string literal and stays valid after the goods are gone.
std::string_view GoodsViewModel::GetPurchasedTerm() const {
  const ResMainType type = GetMainItem().GetMainType();
  const bool isKept = type == ResMainType::Fashion || type == ResMainType::Skin;
  return isKept ? "label_owned" : "ui_sold_out";
}

GoodsViewModel GoodsViewModelExt::ToGoodsViewModel(const pb::GoodsItem& item) {
  GoodsViewModel goods;
  goods.Sku = item.sku();
  goods.Price = RewardDataExt::ToRewardData(item.price());
  goods.GoodsId = item.goodsid();
  goods.StyleId = item.styleid();
  goods.BuyLeft = item.buyleft();
  goods.MaxCnt = item.maxcnt();
  goods.Discount = item.discount();
  goods.LimitType = item.limittype();
  // Needs Sku and Price to be filled in first. An item count of 0 alone does not mean free, since
  // goods sold through the app store may have no item price.
  goods.IsFree = goods.Price.ItemCnt == 0 && !goods.IsSkuPurchase();
  goods.Items = RewardDataExt::ToRewardData(item.items());
  goods.DisplayItems = RewardDataExt::ToRewardData(item.display());
  goods.ExtraRewards = RewardDataExt::ToRewardData(item.extitems());
  goods.HintType = static_cast<GoodsHintType>(item.hinttype());
  return goods;
}

}  // namespace racer::economy
