/*
 * Puts the season pass into the shop. BattlePassShopItem is a holder: it looks up the card
 * template named by the season's style, instantiates it and hands it the goods, the purchase
 * callback and the index. BattlePassShopItemBase and its spine variant are cards that fill in
 * rewards, title and countdown. When a pass update brings another season, the holder runs Init
 * again with the goods it kept.
 */
#include "progression/battle_pass/battle_pass_shop_items.h"

#include "core/events/event_bus.h"
#include "core/services/context.h"
#include "economy/resources/reward_display_item.h"
#include "economy/shop/shop_handler.h"
#include "engine/data/localisation.h"
#include "engine/scene/copy.h"
#include "engine/text/text.h"
#include "engine/ui/image.h"
#include "engine/ui/shape.h"
#include "progression/battle_pass/battle_pass_manager.h"

namespace racer::progression {

using core::Context;
using economy::Goods;
using economy::ShopGoodsItemBase;

RACER_COMPONENT(BattlePassShopItem);
RACER_COMPONENT(BattlePassShopItemBase);
RACER_COMPONENT(BattlePassShopSpineItem);

void BattlePassShopItem::OnCreated() {
  ShopGoodsItemBase::OnCreated();
  core::Bus().Subscribe(engine::Bind<&BattlePassShopItem::OnPass>(this));
}

std::string BattlePassShopItem::GetTitle(const economy::GoodsViewModel& goods) const {
  const auto* const season = Context::Services<BattlePassManager>().GetConfig();
  return season ? engine::Localise(season->TitleKey) : ShopGoodsItemBase::GetTitle(goods);
}

void BattlePassShopItem::OnPass(const EventBattlePassUpdate& update) {
  // Before the first Init there are no goods to show. Updates within the season on the card are
  // ignored, so they don't rebuild it.
  if (ViewModel && season != update.NowBp->Sid) Init(ViewModel);
}

void BattlePassShopItem::Init(const Goods& goods) {
  ViewModel = goods;
  season = Context::Services<BattlePassManager>().GetNowBp()->Sid;
  const std::string& style =
      Context::Services<BattlePassManager>().GetNowBpStyleCfg().ShopGoodItemStyle;
  const ShopGoodsItemBase* const source = economy::ShopHandler::TryGetGoodsItem(style);
  // Instantiate adds "(Clone)" to the template's name, so the name tells whether the present card
  // came from this template. If so, it is kept and only given the new goods.
  const bool isSame = card && source && card->GetName() == source->GetName() + "(Clone)";
  if (!isSame) {
    if (card) engine::Destroy(&card->GetObject());
    // Without a template, or if the goods' own StyleId is already this style, the holder stays
    // empty and is hidden below.
    card =
        source && style != goods->StyleId ? &engine::Instantiate(*source, content.Get()) : nullptr;
  }
  GetObject().SetActive(static_cast<bool>(card));
  if (!card) return;
  // Set before Init, so that the value is in place when the card's Init runs.
  card->WindowRefreshTime = WindowRefreshTime;
  card->Init(goods, onPurchaseClick, Index);
}

void BattlePassShopItemBase::Init(const Goods& goods) {
  ShopGoodsItemBase::Init(goods);
  const auto& items = goods->DisplayItems;
  if (!subRewardPool) subRewardPool.emplace(subRewardItem);
  // Item 0 gets no cell, so four items give three cells, for items 1 to 3. The size is cast before
  // the subtraction because an unsigned 0 - 1 would wrap; an empty list gives 0 cells.
  const int count = std::max(static_cast<int>(items.size()) - 1, 0);
  const auto cells = subRewardPool->InstantiateAll(count, *subRewardContent);
  const BpStyleAsset& style = Context::Services<BattlePassManager>().GetNowBpStyleCfg();
  for (std::size_t i = 0; i < cells.size(); ++i) {
    cells[i]->Setup(items[i + 1]);
    cells[i]->ApplyFace(style.SubRewardBg);
  }
  ShowSeason(style);
}

// The title goes in before the text is looked up, because the search covers the children of
// titleParent. Without a season config the text is left as it is and the countdown gets an end
// time of 0.
void BattlePassShopItemBase::ShowSeason(const BpStyleAsset& style) {
  if (bg) picture.Show(style.ShopBanner, *bg);
  title.Show(style.TitleObject, *titleParent);
  const auto* const season = Context::Services<BattlePassManager>().GetConfig();
  const engine::Ref titleText = titleParent->GetComponentInChildren<engine::Text>();
  if (season) titleText->SetText(engine::Localise(season->TitleKey));
  timeLeft.Start(*refreshTime, "shop_bp_cd", season ? season->endTime : 0);
}

void BattlePassShopItemBase::OnButtonClick() {
  const auto& pass = Context::Services<BattlePassManager>();
  pass.GetNowBp()->IsPaid() ? pass.ShowPass() : pass.ShowOffer();
}

void BattlePassShopSpineItem::Init(const Goods& goods) {
  BattlePassShopItemBase::Init(goods);
  // The main item's id selects the template: item 1203 would load "Spine/1203".
  display.Show(fmt::format("Spine/{}", goods->GetMainItem().ItemId), *spineAnimContent);
  front.Show(Context::Services<BattlePassManager>().GetNowBpStyleCfg().ShopBannerBottom,
             *bannerBottom);
}

}  // namespace racer::progression
