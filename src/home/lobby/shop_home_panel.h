#pragma once

#include "economy/shop/shop_panel.h"
#include "ui/home/home_layout.h"

namespace racer::home {

// Offers at the side of the home, shown once the shop is unlocked. Template: shop/home_offers.
class ShopHomePanel : public economy::ShopPanelBase, public ui::HomeLayoutBase {
 public:
  void Refresh() override;

 protected:
  void OnTabsShown() override { Refresh(); }

 private:
  BOOST_DESCRIBE_CLASS(ShopHomePanel, (ShopPanelBase), (), (), ())
};

}  // namespace racer::home
