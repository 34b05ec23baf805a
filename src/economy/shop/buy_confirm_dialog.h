/*
 * Declares a dialog that shows a text and a list of costs, and reports confirmation through its
 * context.
 */
#pragma once

#include "core/dialog/dialog.h"
#include "economy/shop/shop_screens.h"

namespace racer::economy {
class ResourceCostTips;
}
namespace racer::engine {
class Text;
}

namespace racer::economy {

class BuyConfirmDialog : public core::Dialog<BuyConfirmDialogContext> {
 public:
  void Show() override;
  void ConfirmButtonClick();

 private:
  engine::Ref<engine::Text> tipText;
  engine::Ref<economy::ResourceCostTips> resourceCostTips;

  // Describes the members by name for reflection, so renaming one means changing this list too.
  BOOST_DESCRIBE_CLASS(BuyConfirmDialog, (Dialog<BuyConfirmDialogContext>), (ConfirmButtonClick),
                       (), (tipText, resourceCostTips))
};

}  // namespace racer::economy
