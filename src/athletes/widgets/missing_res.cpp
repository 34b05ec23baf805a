/*
 * Passes the missing item and its count to the shop's quick purchase.
 */
#include "athletes/widgets/missing_res.h"

#include "economy/shop/quick_purchase_handler.h"

namespace racer::athletes {

void OfferMissingRes(const core::RewardData& lack) {
  economy::QuickPurchaseHandler::HandlerResLack(lack);
}

}  // namespace racer::athletes
