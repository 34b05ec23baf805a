#include "athletes/boutique/skin_shop_item.h"

#include "athletes/boutique/boutique_screens.h"
#include "core/events/event_bus.h"
#include "economy/shop/shop_manager.h"
#include "engine/text/text.h"
#include "engine/ui/image.h"
#include "engine/ui/shape.h"

namespace racer::athletes {

RACER_COMPONENT(SkinShopItem);

void SkinShopItem::OnButtonClick() {
  core::Bus().Publish(economy::EventShopClose{});
  core::Open<BoutiqueDialog>(BoutiqueCtx{});
}

}  // namespace racer::athletes
