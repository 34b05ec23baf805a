#include "economy/shop/shop_dialog.h"

#include "economy/shop/shop_panel.h"
#include "progression/analytics/page_open_report.h"

namespace racer::economy {

RACER_COMPONENT(ShopDialog);

void ShopDialog::Open() {
  HomePanelBase::Open();
  progression::PageOpenReport::Report("open_shop");
  shopPanel->Init();
  if (const auto* context = GetContext<home::ShopDialogCtx>()) ScrollTo(context->TabId);
}

void ShopDialog::ScrollTo(std::int32_t tabId) { shopPanel->ScrollTo(tabId); }

}  // namespace racer::economy
