/*
 * Fills the purchase confirmation from its context: the look of the goods' style, the reward, the
 * price and an optional banner with further offers. Animals use stars and a name of their own, and
 * other rewards use name, description, count and rarity, so Show switches one set of widgets off
 * and fills the other. The banner is made visible or hidden before the dialog appears, but gets
 * its content only in OnShowComplete.
 */
#include "economy/shop/shop_confirm_dialog.h"

#include "economy/resources/image_loader.h"
#include "economy/resources/resource_cost_tips.h"
#include "economy/resources/reward_widgets.h"
#include "economy/shop/shop_ex_banner.h"
#include "engine/data/localised_text.h"
#include "engine/text/text.h"
#include "engine/ui/image.h"
#include "engine/ui/shape.h"
#include "roster/model/asset_rarity_view.h"
#include "ui/widgets/animated_button.h"

namespace racer::economy {

using ui::ResDisplayHandler;

RACER_COMPONENT(ShopConfirmDialog);

void ShopConfirmDialog::Show() {
  const bool isAnimal = dialogContext.RewardData.GetMainType() == core::ResMainType::Animal;
  // Decided before Dialog::Show, so that the layout is settled when the dialog appears. HasOffers
  // is not asked if the context wants no banner.
  exBanner->GetObject().SetActive(dialogContext.ShowExBanner && exBanner->HasOffers());
  Dialog::Show();
  ui::AnimatedButton::IgnoreEarlyTaps();
  for (const auto& text : {rewardCount, rewardDesc, rewardName}) {
    text->GetObject().SetActive(!isAnimal);
  }
  assetRarity->GetObject().SetActive(!isAnimal);
  stars->GetObject().SetActive(isAnimal);
  animalName->GetObject().SetActive(isAnimal);
  ShowStyle();
  ImageLoader::SetResIconSprite(*rewardIcon, dialogContext.RewardData.ItemId);
  picture->SetFill(ResDisplayHandler::GetRarityStyle(dialogContext.RewardData.ItemId));
  isAnimal ? ShowAnimal() : ShowReward();
  resourceCostTips->Setup(dialogContext.GoodsPrice);
  // Depends on the kind of price alone: one that is not paid with an item gets the "ui_for_you"
  // title.
  const bool isGift = !dialogContext.GoodsPrice.IsPaidWithItem();
  title->SetTerm(isGift ? "ui_for_you" : "label_purchase");
}

void ShopConfirmDialog::ShowStyle() {
  const auto found = std::ranges::find_if(styles, [&](const ShopConfirmStyle& style) {
    return style.StyleId == dialogContext.StyleId;
  });
  // An unknown style falls back on the first entry, so `styles` must not be empty.
  const ShopConfirmStyle& style = found == styles.end() ? styles.front() : *found;
  panelImg->SetFill(style.BgFill);
  closeImg->Require<ui::AnimatedButton>().SetFace(style.CloseFace);
  rewardDesc->SetColor(style.TextColor);
}

void ShopConfirmDialog::ShowReward() {
  const core::RewardData& reward = dialogContext.RewardData;
  rewardName->SetText(ResDisplayHandler::GetNameText(reward.ItemId));
  rewardDesc->SetText(ResDisplayHandler::GetDescText(reward.ItemId));
  rewardCount->SetText(ResDisplayHandler::GetRewardCountText(reward, ui::CountDisplayMode::Mul));
  assetRarity->Setup(reward.ItemId);
}

void ShopConfirmDialog::ShowAnimal() {
  const std::int32_t itemId = dialogContext.RewardData.ItemId;
  stars->CreateInitStar(itemId);
  animalName->SetText(ResDisplayHandler::GetNameText(itemId));
}

void ShopConfirmDialog::OnShowComplete() {
  // A purchase made through the banner closes this dialog without running the confirm action.
  if (dialogContext.ShowExBanner) exBanner->SetUp([this] { Close(); });
}

void ShopConfirmDialog::OnConfirmClick() {
  // The action is taken out of the context first, so that it does not depend on the dialog's state
  // after Close. It runs last and may therefore open another screen.
  const auto confirm = std::move(dialogContext.OnConfirmAction);
  Close();
  if (confirm) confirm();
}

}  // namespace racer::economy
