/*
 * Switches the home between the panels of its tabs and keeps the bar in step. ShowPanel finds or
 * creates the panel, moves the bar, opens the new panel, closes the old one, and then jumps or
 * slides. Created panels stay in panelDic, and a panel that is not open waits off the screen. Init
 * must come first: it enters the existing main panel, which GetPanel would otherwise create from a
 * template.
 */
#include "home/lobby/home_tab_controller.h"

#include "core/dialog/tips_dialog.h"
#include "core/kits/screen_kit.h"
#include "engine/data/localisation.h"
#include "engine/data/templates.h"
#include "engine/scene/copy.h"

namespace racer::home {

using engine::Tween;
using net::ModuleType;
using ui::HomePanelBase;

RACER_COMPONENT(HomeTabController);

namespace {

struct Tab {
  ModuleType module;
  std::string_view panelName;
};
// The index of an entry also picks its parent in panelRoots and decides the direction of a slide,
// so the order must match both the roots and the bar.
constexpr std::array tabs{
    Tab{ModuleType::Shop, "ShopDialog"}, Tab{ModuleType::AthleteList, "AthleteListDialog"},
    Tab{ModuleType::Pvp, "MainPanel"}, Tab{ModuleType::WholeSocial, "HomeTabSocialDialog"},
    Tab{ModuleType::Activity, "ActivityCenterDialog"}};
constexpr engine::Vector2 FarPos{9999, 9999};

}  // namespace

int HomeTabController::GetIndex(ModuleType module) {
  const auto found =
      std::ranges::find_if(tabs, [&](const Tab& tab) { return tab.module == module; });
  return found == tabs.end() ? 0 : static_cast<int>(found - tabs.begin());
}

ModuleType HomeTabController::FindModule(std::string_view panelName) {
  const auto found =
      std::ranges::find_if(tabs, [&](const Tab& tab) { return tab.panelName == panelName; });
  return found == tabs.end() ? ModuleType::None : found->module;
}

void HomeTabController::Init() {
  panelDic[ModuleType::Pvp] = mainPanel;
  ShowPanel(ModuleType::Pvp, false, nullptr);
}

HomePanelBase* HomeTabController::GetPanel(ModuleType module) {
  const int index = GetIndex(module);
  // GetIndex gives 0 for an unknown module as well as for the first tab, so the entry is compared
  // again. ModuleType::None thus gets no panel.
  if (tabs[index].module != module) return nullptr;
  auto& panel = panelDic[module];
  // A failed creation leaves the entry null, so the next call tries again.
  if (!panel) panel = CreatePanel(index);
  return panel.Get();
}

HomePanelBase* HomeTabController::CreatePanel(int index) {
  const auto* source =
      engine::FindTemplate<HomePanelBase>(fmt::format("Dialogs/{}", tabs[index].panelName));
  if (!source) return nullptr;
  engine::SceneObject& object =
      engine::Instantiate(source->GetObject(), panelRoots.at(index).Get());
  auto* const panel = object.GetComponent<HomePanelBase>();
  panel->GetRect().SetAnchoredPosition(FarPos);
  panel->OnHide();
  return panel;
}

void HomeTabController::ShowPanel(ModuleType module, bool isAnim,
                                  std::shared_ptr<ui::MainPanelData> data) {
  // Ends a slide still in progress before the panels are moved again. As this precedes the check
  // below, asking for the open tab ends it too.
  panelMoveSeq.Kill(true);
  if (module == currentModuleType) return;
  // Looked up before anything changes, so that the bar and the current tab stay as they are if
  // there is no panel.
  HomePanelBase* const panel = GetPanel(module);
  if (!panel) return core::TipsDialog::ShowDialog(engine::Localise("label_coming_soon"));
  ChangeBar(module, isAnim);
  // The current tab changes before the panel opens, so IsShow already answers for the new one
  // meanwhile. On the first call the last tab is None, which has no panel.
  const ModuleType lastModuleType = std::exchange(currentModuleType, module);
  HomePanelBase* const last = GetPanel(lastModuleType);
  panel->ShowWithContext(std::move(data));
  if (last) last->Close();
  if (isAnim) {
    Slide(*panel, last, GetIndex(module) > GetIndex(lastModuleType));
  } else {
    Jump(*panel, last);
  }
}

void HomeTabController::Jump(HomePanelBase& panel, HomePanelBase* last) {
  if (last) {
    last->GetRect().SetAnchoredPosition(FarPos);
    last->OnHide();
  }
  panel.GetRect().SetAnchoredPosition({0, 0});
}

void HomeTabController::Slide(HomePanelBase& panel, HomePanelBase* last, bool isFromRight) {
  constexpr float SlideTime = 1.0f / 3;
  // On a canvas 1000 wide, going from index 2 to 4 starts the new panel at 1000 and sends the old
  // one to -1000.
  const float start = core::ScreenKit::GetCanvasWidth() * (isFromRight ? 1.0f : -1.0f);
  panel.GetRect().SetAnchoredPosition({start, 0});
  panelMoveSeq = engine::Sequence(*this).Append(Tween::AnchoredMoveX(panel, 0, SlideTime));
  if (!last) return;
  // OnHide waits for the end of the slide, since the old panel has to be seen moving out.
  panelMoveSeq.Join(Tween::AnchoredMoveX(*last, -start, SlideTime))
      .OnComplete([last = engine::Ref(last)] { last->OnHide(); });
}

void HomeTabController::RefreshPanel() {
  if (HomePanelBase* const panel = GetPanel(currentModuleType)) panel->Open();
}

void HomeTabController::AnimShowBar() {
  navBar->AnimShowBar();
  RefreshPanel();
  if (HomePanelBase* const panel = GetPanel(currentModuleType)) panel->PlayOpenAnim();
}

}  // namespace racer::home
