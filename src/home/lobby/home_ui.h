#pragma once

#include <memory>

#include "engine/base/object.h"
#include "net/config/player_records.h"

namespace racer::home {

// What a tab of the home is told when it opens; each tab that is told something derives its own.
struct MainPanelData {
  virtual ~MainPanelData() = default;
};

// For the shop.
struct ShopDialogCtx : MainPanelData {
  std::int32_t TabId = -1;  // of the shop's own tab to begin with; -1: none
};

// The lobby's interface, for all that stands in front of the lobby: it hides it when it appears and
// shows it when it leaves. It also leads to the tabs: shop, athletes, race, social, events.
//
//   if (const auto home = HomeUI::InsHome()) home->HideUI(true);
class HomeUI {
 public:
  virtual ~HomeUI() = default;
  virtual bool OnShowing() const = 0;
  // Showing it refreshes all of it, and what waits for the player there begins.
  virtual void HideUI(bool hide) = 0;

  // Goes to a tab at once. Nothing happens when it is open already.
  virtual void ModuleShowImmediately(net::ModuleType type,
                                     std::shared_ptr<MainPanelData> data = nullptr) = 0;
  // Goes to a tab of the shop, from wherever the player is.
  virtual void ShopScrollToOrOpen(std::int32_t tabId) = 0;
  // The open tab and the navigation bar come in again.
  virtual void ShowAnim() = 0;

  // The lobby on the screen; none elsewhere.
  static engine::Ref<HomeUI> InsHome() { return insHome; }

 protected:
  static inline engine::Ref<HomeUI> insHome;
};

}  // namespace racer::home
