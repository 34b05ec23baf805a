#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/ordered_map.h"
#include "home/lobby/nav_bar.h"
#include "ui/home/home_panel.h"

namespace racer::home {

// The five tabs of the home side by side. All but the middle one are made when the player first
// comes to them.
class HomeTabController : public engine::Component {
 public:
  void Init();
  // Nothing happens when it is the open one. One whose screen does not exist is announced.
  void ShowPanel(net::ModuleType module, bool isAnim, std::shared_ptr<ui::MainPanelData> data);
  // The open panel shows what is new.
  void OpenAgain();
  // The bar and the open panel come in again.
  void AnimShowBar();
  // The bar alone.
  void ChangeBar(net::ModuleType module, bool isAnim) { navBar->ChangeModule(module, isAnim); }
  bool IsShow(net::ModuleType module) const { return module == currentModuleType; }
  // Null when there is no such screen.
  ui::HomePanelBase* GetPanel(net::ModuleType module);

  // The place from the left.
  static int GetIndex(net::ModuleType module);
  // The tab whose template has that name; None when there is none.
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
