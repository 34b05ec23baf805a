/*
 * Renders a price in one of three forms: an app store price, an item icon with an amount, or the
 * text for free goods. The store price arrives through a callback and is also offered to
 * ResourceCostTips.
 */
#include "economy/shop/purchase_cost_view.h"

#include "economy/payment/payment_handler.h"
#include "economy/resources/image_loader.h"
#include "economy/resources/resource_cost_tips.h"
#include "engine/data/localisation.h"
#include "engine/text/text.h"
#include "engine/ui/image.h"

namespace racer::economy {

RACER_COMPONENT(PurchaseCostView);

namespace {

// The variable exists only so that its initialiser runs at program start and registers the
// function.
[[maybe_unused]] const bool isPriceKnown = [] {
  ResourceCostTips::SetSkuPrice = &PurchaseCostView::SetSkuPrice;
  return true;
}();

}  // namespace

void PurchaseCostView::Setup(const GoodsPrice& price) {
  const bool hasItem = price.IsPaidWithItem();
  // Comes before the early return, so a card that is set up again does not keep the icon state of
  // its previous price.
  costImage->GetObject().SetActive(hasItem);
  if (price.IsSkuPurchase()) return SetSkuPrice(*costCount, price.Sku);
  if (hasItem) ImageLoader::SetResIconSprite(*costImage, price.Price.ItemId);
  costCount->SetText(hasItem ? std::to_string(price.Price.ItemCnt)
                             : engine::Localise("label_store_free"));
}

void PurchaseCostView::SetSkuPrice(engine::Text& label, const std::string& sku) {
  // Set before the request, so that a price delivered immediately is not overwritten by the
  // placeholder. The callback holds the label by reference, so the label must exist when it runs.
  label.SetText(PaymentHandler::DefaultDisplayPrice);
  PaymentHandler::Instance().GetDisplayPrice(
      sku, label, [&label](const std::string& price) { label.SetText(price); });
}

}  // namespace racer::economy
