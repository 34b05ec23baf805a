#pragma once

#include "ui/home/home_panel.h"

namespace racer::economy {

class ShopPanel;

// The shop, a tab of the home.
class ShopDialog : public ui::HomePanelBase {
 public:
  void Open() override;
  void ScrollTo(std::int32_t tabId) override;

 private:
  engine::Ref<ShopPanel> shopPanel;
  const void* followed = nullptr;  // the context whose section was last scrolled to
  BOOST_DESCRIBE_CLASS(ShopDialog, (HomePanelBase), (), (), (shopPanel))
};

}  // namespace racer::economy
