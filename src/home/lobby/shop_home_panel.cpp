/*
 * Shows the offers only while the shop is unlocked and there is at least one item.
 */
#include "home/lobby/shop_home_panel.h"

#include "progression/unlock/unlock_check.h"

namespace racer::home {

RACER_COMPONENT(ShopHomePanel);

void ShopHomePanel::Refresh() {
  const bool isOpen = progression::UnlockCheck::ModelUnlock(net::ModuleType::Shop);
  content->GetObject().SetActive(isOpen && !shopItemList.empty());
}

}  // namespace racer::home
