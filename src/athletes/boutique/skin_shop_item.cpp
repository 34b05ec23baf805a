/*
 * Takes the player from the shop to the boutique on a click.
 */
#include "athletes/boutique/skin_shop_item.h"

#include "athletes/boutique/boutique_screens.h"
#include "core/events/event_bus.h"
#include "economy/shop/shop_manager.h"
#include "engine/text/text.h"
#include "engine/ui/image.h"
#include "engine/ui/shape.h"
#include "progression/unlock/unlock_check.h"

namespace racer::athletes {

RACER_COMPONENT(SkinShopItem);

void SkinShopItem::OnButtonClick() {
  // Without access to the module, the click ends here and the shop stays open.
  if (!progression::UnlockCheck::MayEnter(net::ModuleType::Boutique)) return;
  core::Bus().Publish(economy::EventShopClose{});
  core::Open<BoutiqueDialog>(BoutiqueCtx{});
}

}  // namespace racer::athletes
