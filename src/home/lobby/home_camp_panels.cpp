/*
 * Applies unlock states to the lobby's buttons and tabs, and connects its red dots to the
 * RedDotManager. SetUp() of the module panel gives the tabs their click callback, and
 * CheckModelUnlock() may run any number of times to bring the locks up to date. The dot panel
 * pairs each path with a scene object and leaves showing the dots to the manager.
 */
#include "home/lobby/home_camp_panels.h"

#include "core/services/context.h"
#include "engine/text/text.h"
#include "home/lobby/nav_bar.h"
#include "progression/unlock/unlock_check.h"
#include "ui/toolkit/red_dot_const.h"
#include "ui/toolkit/red_dot_manager.h"

namespace racer::home {

using net::ModuleType;
using progression::UnlockCheck;
using ui::RedDotConst;

RACER_COMPONENT(HomeCampModulePanel);
RACER_COMPONENT(HomeCampRedDotPanel);

void HomeCampModulePanel::SetUp(const std::function<void(ModuleType type, bool animated)>& click) {
  // Each tab stores its own copy of the function, so the caller's may be temporary. What it
  // captures must outlive the tabs.
  for (const auto& item : navBar->GetItems()) item->click = click;
}

void HomeCampModulePanel::CheckModelUnlock() {
  careerRoadObj->SetActive(UnlockCheck::ModelUnlock(ModuleType::CareerRoad));
  taskObj->SetActive(UnlockCheck::ModelUnlock(ModuleType::TaskEntry));
  for (const auto& item : navBar->GetItems()) {
    // Lock() takes the opposite of the unlock state.
    item->Lock(!UnlockCheck::ModelUnlock(item->GetModuleType()));
  }
}

void HomeCampRedDotPanel::SetUp() {
  auto* const dots = core::Context::FindService<ui::RedDotManager>();
  if (!dots) return;
  const std::pair<const char*, engine::SceneObject*> places[] = {
      {RedDotConst::HomeSetting, settingRedDot.Get()},
      {RedDotConst::HomeAthletes, athleteRedDot.Get()},
      {RedDotConst::HomeTasks, taskRedDot.Get()},
      {RedDotConst::HomeShop, shopRedDot.Get()},
      {RedDotConst::HomeSocial, socialRedDot.Get()},
      {RedDotConst::MailEntry, mailRedDot.Get()},
      {RedDotConst::HomeEvents, eventsRedDot.Get()}};
  for (const auto& [path, dot] : places) {
    // A dot that is not assigned in the scene is skipped, and the others are still connected.
    if (!dot) continue;
    // The shop's dot has no number. Its count is how often an item has become affordable, not how
    // many items are.
    const bool isCounted = std::string_view(path) != RedDotConst::HomeShop;
    // For example, the tasks' dot passes on its text child, while the shop's dot passes null.
    auto* const number = isCounted ? dot->GetComponentInChildren<engine::Text>(true) : nullptr;
    dots->SetRedDotNodeCallback(path, {}, dot, number);
  }
}

void HomeCampRedDotPanel::CheckModelUnlock() {
  // Only ever hides the dot. Once the feature is unlocked, the dot is left as it is.
  if (!UnlockCheck::ModelUnlock(ModuleType::HomeLevelRedPoint)) settingRedDot->SetActive(false);
}

}  // namespace racer::home
