#pragma once

#include <memory>

#include "engine/base/object.h"
#include "net/config/player_records.h"

namespace racer::ui {

// The parameters that a tab of the home is opened with. Each tab with parameters derives its own
// struct.
struct MainPanelData {
  virtual ~MainPanelData() = default;
};

// Parameters of the shop.
struct ShopDialogCtx : MainPanelData {
  std::int32_t TabId = -1;  // the tab within the shop to open; -1: none
};

// The lobby, which can open its tabs (shop, athletes, race, social, events) from anywhere. No code
// needs to show or hide it: it is visible unless a dialog covers it.
//
//   if (const auto home = HomeUI::InsHome()) home->ShopScrollToOrOpen(3);
class HomeUI {
 public:
  virtual ~HomeUI() = default;
  virtual bool OnShowing() const = 0;
  // Whether that tab is open, even if dialogs cover it.
  virtual bool IsAt(net::ModuleType type) const = 0;

  // Closes all dialogs and opens the tab at once.
  virtual void ModuleShowImmediately(net::ModuleType type,
                                     std::shared_ptr<MainPanelData> data = nullptr) = 0;
  // Closes all dialogs and opens a tab of the shop.
  virtual void ShopScrollToOrOpen(std::int32_t tabId) = 0;

  // Returns the lobby, or null outside of the home.
  static engine::Ref<HomeUI> InsHome() { return insHome; }

 protected:
  static inline engine::Ref<HomeUI> insHome;
};

}  // namespace racer::ui
