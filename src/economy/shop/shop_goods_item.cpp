/*
 * Fills a goods card and keeps it current. A window passes goods, purchase action and index to
 * Init, which stores them and then calls the virtual Init that fills the parts; Follow does so
 * again when the goods have changed. ViewModel is the shared state that Refresh, the red dot and
 * the click handlers read, so it is set first. Templates may lack parts, which is why the parts
 * are tested before use. A click runs the stored action, except in the subclasses that replace it.
 */
#include "economy/shop/shop_goods_item.h"

#include "core/events/event_bus.h"
#include "core/services/context.h"
#include "economy/resources/reward_widgets.h"
#include "economy/shop/shop_handler.h"
#include "economy/shop/shop_manager.h"
#include "economy/shop/shop_screens.h"
#include "engine/data/assets.h"
#include "engine/data/localisation.h"
#include "engine/scene/rect_transform.h"
#include "engine/text/text.h"
#include "engine/tween/tween.h"
#include "engine/ui/image.h"
#include "engine/ui/shape.h"
#include "ui/images/image_util.h"
#include "ui/toolkit/red_dot_manager.h"

namespace racer::economy {

using core::ResMainType;
using core::RewardData;
using ui::ResDisplayHandler;

RACER_COMPONENT(ShopGoodsItemBase);
RACER_COMPONENT(ShopDoubleAnimalItem);
RACER_COMPONENT(ShopGoodsNewBeatAnimal);

namespace {

// The icon is placed lower if it has no number below it.
float GetIconHeight(ResMainType type) {
  constexpr float hadNumHeight = 50, noNumHeight = 42;
  const bool isSingle =
      type == ResMainType::Box || type == ResMainType::Fashion || type == ResMainType::Skin;
  return isSingle ? noNumHeight : hadNumHeight;
}

}  // namespace

void ShopGoodsItemBase::OnCreated() {
  // Subscribed here and not in Init, which runs again for each change of the goods and would add
  // further subscriptions.
  if (redDot) core::Bus().Subscribe(engine::Bind<&ShopGoodsItemBase::OnHintChange>(this));
}

void ShopGoodsItemBase::Init(const Goods& goods, PurchaseAction action, std::int32_t index) {
  // Must be set before Init(goods), because the icon depends on the index.
  Index = index;
  onPurchaseClick = std::move(action);
  Init(goods);
}

void ShopGoodsItemBase::Init(const Goods& goods) {
  ViewModel = goods;
  Refresh();
  const RewardData item = goods->GetMainItem();
  SetRewardIcon(item);
  if (well) well->SetFill(ResDisplayHandler::GetRarityStyle(item.ItemId));
  if (rewardCount) {
    rewardCount->SetText(ResDisplayHandler::GetRewardCountText(item, countDisplayMode));
  }
  if (rewardName) rewardName->SetText(ResDisplayHandler::GetNameText(item.ItemId));
  // The limit gives way to a discount: it shows only for goods without one that can still be
  // bought. With 2 of 5 left the text is "2/5".
  if (limitObj) limitObj->SetActive(goods->BuyLeft >= 1 && goods->Discount == 0);
  if (limitText) limitText->SetText(fmt::format("{}/{}", goods->BuyLeft, goods->MaxCnt));
  SetupRedDot();
}

// Uses the argument and the card's own parts but not ViewModel, which is not set on a template. A
// pack name replaces both count and item name.
std::string ShopGoodsItemBase::GetTitle(const GoodsViewModel& goods) const {
  if (packName) return engine::Localise(packName->GetTerm());
  const RewardData item = goods.GetMainItem();
  const std::string name = ResDisplayHandler::GetNameText(item.ItemId);
  const std::string count =
      rewardCount ? ResDisplayHandler::GetRewardCountText(item, countDisplayMode) : std::string();
  return count.empty() ? name : count + " " + name;
}

void ShopGoodsItemBase::Follow(const Goods& goods) {
  // Compared before Init, which replaces the old model. A drop from 3 left to 2 counts as a
  // purchase. The card must have been initialized earlier.
  const bool isBought = goods->BuyLeft < ViewModel->BuyLeft;
  Init(goods);
  if (!isBought) return;
  // Ends the card's running tweens first, so that quick purchases do not pile one punch on
  // another.
  engine::Tween::KillAll(*this, true);
  engine::Tween::PunchScale(*this, engine::Vector3(0.06f), 0.35f, 4);
  // Init has just updated this view, so it is active only if the goods are now sold out.
  if (!purchasedView || !purchasedView->IsActive()) return;
  purchasedView->GetTransform().SetLocalScale(1.3f);
  engine::Tween::Scale(*purchasedView, 1, 0.25f).SetEase(engine::Ease::OutBack);
}

engine::Sprite& ShopGoodsItemBase::GetIcon(const RewardData& reward, std::int32_t index) const {
  const std::string name = ResDisplayHandler::IconAddress(reward.ItemId);
  // Heap names count from 1: index 2 with the name "gem" gives "gem_3". The plain icon is used if
  // the card has no advancing heaps, the reward is a single item or there is no such sprite.
  const std::string heap = fmt::format("{}_{}", name, index + 1);
  const bool hasHeap =
      advanceReward && reward.ItemCnt > 1 && engine::HasAsset<engine::Sprite>(heap);
  return ui::ImageUtil::GetAssetIcon(hasHeap ? heap : name);
}

void ShopGoodsItemBase::SetRewardIcon(const RewardData& reward) {
  // Without an item id the image keeps its present sprite and position.
  if (!rewardImage || !reward.ItemId) return;
  rewardImage->SetSprite(&GetIcon(reward, Index));
  rewardImage->GetRect().SetAnchoredY(GetIconHeight(reward.GetMainType()));
}

void ShopGoodsItemBase::SetupDiscount() {
  if (discountObj) discountObj->SetActive(ViewModel->Discount >= 1 && !IsSaleOff());
  if (discountText) discountText->SetText(fmt::format("{}%", ViewModel->Discount));
}

void ShopGoodsItemBase::SetupExtraReward() {
  const bool hasExtra = !ViewModel->ExtraRewards.empty() && !IsSaleOff();
  if (extraRewardObj) extraRewardObj->SetActive(hasExtra);
  // The check for extras also protects front(), which must not be called on an empty list. Only
  // the first extra's count is shown.
  if (extraRewardText && hasExtra) {
    extraRewardText->SetText(std::to_string(ViewModel->ExtraRewards.front().ItemCnt));
  }
}

void ShopGoodsItemBase::Refresh() {
  SetupDiscount();
  SetupExtraReward();
  if (costView) {
    costView->Setup(*ViewModel);
    // The price is hidden only if a purchased view can take its place. Sold-out goods on a
    // template without that view keep their price.
    costView->GetObject().SetActive(!IsSaleOff());
  }
  if (purchasedView) purchasedView->SetActive(IsSaleOff());
  if (purchasedText) purchasedText->SetTerm(ViewModel->GetPurchasedTerm());
}

// Sets the dot of this card only. Other cards with these goods set their own dots.
void ShopGoodsItemBase::SetupRedDot() {
  if (!redDot) return;
  const auto* const shop = core::Context::FindService<ShopManager>();
  const auto* const redDots = core::Context::FindService<ui::RedDotManager>();
  // A dot needs goods that hint at an affordable price, and both services. Otherwise the path
  // stays empty and the dot is switched off.
  const bool canLight = ViewModel->HintType == GoodsHintType::EnoughCost && shop && redDots;
  const std::string path = canLight ? shop->GetRedDotPath(ViewModel->GoodsId) : std::string();
  // The path can be non-empty only if redDots was found, so testing it first keeps a null pointer
  // from being used.
  redDot->SetActive(!path.empty() && redDots->GetDotNum(path) > 0);
}

void ShopGoodsItemBase::OnHintChange(const EventGoodsHitChange& hint) {
  // Hints for other goods arrive here too, and one may come before the first Init, when there is
  // no ViewModel yet.
  if (ViewModel && ViewModel->GoodsId == hint.GoodsId) SetupRedDot();
}

void ShopGoodsItemBase::OnButtonClick() {
  if (onPurchaseClick) onPurchaseClick(ViewModel);
}

void ShopDoubleAnimalItem::Init(const Goods& goods) {
  ShopGoodsItemBase::Init(goods);
  if (stars) stars->CreateInitStar(goods->GetMainItem().ItemId);
}

// Goes straight to the shop handler, so an action passed to Init is not used.
void ShopDoubleAnimalItem::OnButtonClick() { ShopHandler::OnPurchaseClick(ViewModel); }

// Starts no purchase itself: the goods are handed to the dialog, and the stored action is not
// called.
void ShopGoodsNewBeatAnimal::OnButtonClick() {
  core::Open<ShopNewBeastAnimalDialog>(GoodsViewModelContext{{}, ViewModel});
}

}  // namespace racer::economy
