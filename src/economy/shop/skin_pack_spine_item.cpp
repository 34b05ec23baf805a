/*
 * Fills a shop card for a skin pack: the id of the goods' main item picks the title, the banner
 * and the animated figure, and a click hands the card's view model to a dialog.
 */
#include "economy/shop/skin_pack_spine_item.h"

#include "economy/resources/reward_display_item.h"
#include "economy/shop/shop_screens.h"
#include "engine/data/assets.h"
#include "engine/data/localisation.h"
#include "engine/text/text.h"
#include "engine/ui/image.h"
#include "engine/ui/shape.h"

namespace racer::economy {

RACER_COMPONENT(SkinPackSpineItem);

std::string SkinPackSpineItem::GetTitle(const GoodsViewModel& goods) const {
  return engine::Localise(fmt::format("label_newbeast_skin_{}", goods.GetMainItem().ItemId));
}

void SkinPackSpineItem::Init(const Goods& goods) {
  ShopGoodsBundleGift::Init(goods);
  const std::int32_t skin = goods->GetMainItem().ItemId;
  titleText->SetText(GetTitle(*goods));
  const std::string picture = fmt::format("SkinPack_Banner_{}", skin);
  // Skin 12 needs a sprite named SkinPack_Banner_12. Without it, or without bg, this step is
  // skipped and the current image stays.
  if (bg && engine::HasAsset<engine::Sprite>(picture)) {
    bg->SetSprite(engine::FindAsset<engine::Sprite>(picture));
  }
  display.Show(fmt::format("Spine/{}", skin), *spineAnimContent);
  timeLeft.Start(*refreshTime, "shop_skin_pack_cd", WindowRefreshTime);
}

void SkinPackSpineItem::OnButtonClick() {
  core::Open<ShopSkinPackDialog>(GoodsViewModelContext{{}, ViewModel, WindowRefreshTime});
}

}  // namespace racer::economy
