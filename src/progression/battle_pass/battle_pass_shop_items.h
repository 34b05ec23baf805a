#pragma once

#include "economy/shop/skin_pack_spine_item.h"
#include "progression/battle_pass/bp_style_asset.h"
#include "ui/images/template_image.h"

namespace racer::progression {

struct EventBattlePassUpdate;

// Shows the shop card that the current season's style specifies.
class BattlePassShopItem : public economy::ShopGoodsItemBase {
 public:
  std::string GetTitle(const economy::GoodsViewModel& goods) const override;

  using ShopGoodsItemBase::Init;
  void Init(const economy::Goods& goods) override;
  void Refresh() override {}
  void OnCreated() override;

 private:
  void OnPass(const EventBattlePassUpdate& update);

  std::int32_t season = 0;  // shown on the card
  engine::Ref<engine::SceneObject> content;
  engine::Ref<economy::ShopGoodsItemBase> card;
  BOOST_DESCRIBE_CLASS(BattlePassShopItem, (ShopGoodsItemBase), (), (), (content))
};

// The shop card of the season pass: its rewards and the time left. A click opens the offer, or the
// pass itself if the player has bought it.
class BattlePassShopItemBase : public economy::ShopGoodsItemBase {
 public:
  using ShopGoodsItemBase::Init;
  void Init(const economy::Goods& goods) override;
  void OnButtonClick() override;

 private:
  void ShowSeason(const BpStyleAsset& style);

  engine::Ref<economy::RewardDisplayItem> subRewardItem;
  engine::Ref<engine::SceneObject> subRewardContent;
  engine::Ref<engine::Text> refreshTime;
  engine::Ref<engine::SceneObject> bg, titleParent;  // hold the season's images; bg may be missing
  ui::TemplateImage picture, title;
  std::optional<ui::InstantiatePool<economy::RewardDisplayItem>> subRewardPool;
  economy::CountdownLabel timeLeft;

  BOOST_DESCRIBE_CLASS(BattlePassShopItemBase, (ShopGoodsItemBase), (), (),
                       (subRewardItem, subRewardContent, refreshTime, bg, titleParent))
};

// A season pass card that also displays the season's main reward.
class BattlePassShopSpineItem : public BattlePassShopItemBase {
 public:
  using ShopGoodsItemBase::Init;
  void Init(const economy::Goods& goods) override;

 private:
  engine::Ref<engine::SceneObject> spineAnimContent, bannerBottom;
  ui::TemplateImage display, front;
  BOOST_DESCRIBE_CLASS(BattlePassShopSpineItem, (BattlePassShopItemBase), (), (),
                       (spineAnimContent, bannerBottom))
};

}  // namespace racer::progression
