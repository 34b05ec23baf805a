#pragma once

#include "economy/shop/goods_view_model.h"
#include "progression/tasks/task_data.h"

namespace racer::athletes {

// Where the player can get a thing to wear: as the prize of a task, else in the shop, else on
// another screen. Made anew for each question, since its sources change.
struct DressUpSource {
  progression::TaskPtr TaskSource;                   // null: no task brings it
  economy::Goods ShopSource;                         // null: it is not for sale
  const pb::ItemResSource* GeneralSource = nullptr;  // null: the server does not tell

  explicit DressUpSource(std::int32_t itemId);

  // Things that nobody is to know of stay out of the wardrobe.
  bool IsDisplayed() const { return GeneralSource && GeneralSource->display() != 0; }
  bool LeadsElsewhere() const { return GeneralSource && GeneralSource->redirecttype() != 0; }
  bool CanClaim() const;
  int GetDiscount() const { return ShopSource ? ShopSource->Discount : 0; }  // percent

  // Claims, buys, or leads there.
  void Go() const;
};

}  // namespace racer::athletes
