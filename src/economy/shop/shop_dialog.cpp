#include "economy/shop/shop_dialog.h"

#include "economy/shop/shop_panel.h"
#include "net/analytics/page_open_report.h"

namespace racer::economy {

RACER_COMPONENT(ShopDialog);

void ShopDialog::Open() {
  HomePanelBase::Open();
  net::PageOpenReport::Report(net::PageOpenEvent::Shop);
  shopPanel->Init();
  // Only scrolls for a new context, so that a player who returns from another screen keeps the
  // scroll position.
  const auto* const context = GetContext<ui::ShopDialogCtx>();
  if (std::exchange(followed, context) != context && context) ScrollTo(context->TabId);
}

void ShopDialog::ScrollTo(std::int32_t tabId) { shopPanel->ScrollTo(tabId); }

}  // namespace racer::economy
