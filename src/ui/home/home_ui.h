#pragma once

#include <memory>

#include "engine/base/object.h"
#include "net/config/player_records.h"

namespace racer::ui {

// What a tab of the home is told when it opens; each tab that is told something derives its own.
struct MainPanelData {
  virtual ~MainPanelData() = default;
};

// For the shop.
struct ShopDialogCtx : MainPanelData {
  std::int32_t TabId = -1;  // of the shop's own tab to begin with; -1: none
};

// The lobby's interface: it leads to the tabs (shop, athletes, race, social, events) from wherever
// the player is. Nobody hides or shows it: it is there when no dialog stands that covers it.
//
//   if (const auto home = HomeUI::InsHome()) home->ShopScrollToOrOpen(3);
class HomeUI {
 public:
  virtual ~HomeUI() = default;
  virtual bool OnShowing() const = 0;
  // Which tab is open, also below dialogs.
  virtual bool IsAt(net::ModuleType type) const = 0;

  // Goes to a tab at once; all dialogs close.
  virtual void ModuleShowImmediately(net::ModuleType type,
                                     std::shared_ptr<MainPanelData> data = nullptr) = 0;
  // The same for a tab of the shop.
  virtual void ShopScrollToOrOpen(std::int32_t tabId) = 0;

  // The lobby on the screen; none elsewhere.
  static engine::Ref<HomeUI> InsHome() { return insHome; }

 protected:
  static inline engine::Ref<HomeUI> insHome;
};

}  // namespace racer::ui
