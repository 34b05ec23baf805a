#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/ordered_map.h"
#include "home/lobby/nav_bar.h"
#include "ui/home/home_panel.h"

namespace racer::home {

// The five tabs of the home, side by side. All but the middle one are created when they are first
// opened.
class HomeTabController : public engine::Component {
 public:
  void Init();
  // Does nothing if the tab is already open. If the tab has no screen, tells the player that it is
  // coming soon.
  void ShowPanel(net::ModuleType module, bool isAnim, std::shared_ptr<ui::MainPanelData> data);
  // Refreshes the open panel.
  void RefreshPanel();
  // Slides the bar in, and opens the current panel again.
  void AnimShowBar();
  // Changes only the bar.
  void ChangeBar(net::ModuleType module, bool isAnim) { navBar->ChangeModule(module, isAnim); }
  bool IsShow(net::ModuleType module) const { return module == currentModuleType; }
  // Returns null if the tab has no screen.
  ui::HomePanelBase* GetPanel(net::ModuleType module);

  // Returns the tab's position from the left.
  static int GetIndex(net::ModuleType module);
  // Returns the tab whose template has that name, or None.
  static net::ModuleType FindModule(std::string_view panelName);

 private:
  ui::HomePanelBase* CreatePanel(int index);
  void Jump(ui::HomePanelBase& panel, ui::HomePanelBase* last);
  void Slide(ui::HomePanelBase& panel, ui::HomePanelBase* last, bool isFromRight);

  engine::Ref<NavBar> navBar;
  std::vector<engine::Ref<engine::SceneObject>> panelRoots;
  engine::Ref<ui::HomePanelBase> mainPanel;
  engine::OrderedMap<net::ModuleType, engine::Ref<ui::HomePanelBase>> panelDic;
  net::ModuleType currentModuleType = net::ModuleType::None;
  engine::Tween panelMoveSeq;

  BOOST_DESCRIBE_CLASS(HomeTabController, (Component), (), (), (navBar, panelRoots, mainPanel))
};

}  // namespace racer::home
