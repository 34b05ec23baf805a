#pragma once

#include "economy/shop/goods_view_model.h"
#include "progression/tasks/task_data.h"

namespace racer::athletes {

// Where the player can get a skin or fashion item: from a task, else in the shop, else on another
// screen. Create a new one for each query, because the sources change.
struct DressUpSource {
  progression::TaskPtr TaskSource;                   // null if no task rewards it
  economy::Goods ShopSource;                         // null if it is not for sale
  const pb::ItemResSource* GeneralSource = nullptr;  // null if the server has sent none

  explicit DressUpSource(std::int32_t itemId);

  // Hidden items do not appear in the wardrobe.
  bool IsDisplayed() const { return GeneralSource && GeneralSource->display() != 0; }
  bool LeadsElsewhere() const { return GeneralSource && GeneralSource->redirecttype() != 0; }
  bool CanClaim() const;
  int GetDiscount() const { return ShopSource ? ShopSource->Discount : 0; }  // percent

  // Claims or buys the item, or opens the screen where the player can get it.
  void Go() const;
};

}  // namespace racer::athletes
