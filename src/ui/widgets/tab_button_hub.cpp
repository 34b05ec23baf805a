/*
 * Switches a row of tabs and the contents that belong to them. The hub tells each tab and each
 * content whether its position is the selected index. A tab then swaps its texts, background and
 * height, and a content changes the alpha and touch blocking of its canvas group. A tab looks up
 * the hub among its parents for its background style.
 */
#include "ui/widgets/tab_button_hub.h"

#include "engine/data/templates.h"

namespace racer::ui {

using namespace engine;

RACER_COMPONENT(TabButton);
RACER_COMPONENT(TabContent);
RACER_COMPONENT(TabButtonHub);

void TabButton::Select(float height, int index) { Show(true, height, index); }
void TabButton::Unselect(float height, int index) { Show(false, height, index); }

void TabButton::Show(bool isSelected, float height, int index) {
  if (selectText) {
    selectText->SetAlpha(isSelected ? 1 : 0);
    if (defaultText) defaultText->SetAlpha(isSelected ? 0 : 1);
  }
  const auto* hub = GetComponentInParent<TabButtonHub>();
  if (hub && bgImage) bgImage->SetStyle(hub->GetButtonBg(isSelected, index));
  ResetSize(height);
}

void TabContent::Select() {
  onSelect.Raise();
  SetShown(true);
}

void TabContent::Unselect() {
  onUnSelect.Raise();
  SetShown(false);
}

void TabContent::SetShown(bool isShown) {
  if (!canvasGroup) canvasGroup = GetComponent<CanvasGroup>();
  if (!canvasGroup) return;
  canvasGroup->SetAlpha(isShown ? 1 : 0);
  canvasGroup->blocksTouches = isShown;
}

void TabButtonHub::Init() {
  if (tabs.empty()) {
    for (const SceneObject* child : GetObject().GetChildren()) {
      if (auto* tab = child->GetComponent<TabButton>()) tabs.emplace_back(tab);
    }
  }
  for (const Ref<TabButton>& tab : tabs) tab->Init();
  for (const Ref<TabContent>& content : contents) content->Init();
}

void TabButtonHub::Select(int index) {
  for (int i = 0; i < std::ssize(tabs); ++i) {
    if (i == index) {
      tabs[i]->Select(heightSelected, index);
    } else {
      tabs[i]->Unselect(heightDefault, index);
    }
  }
  for (int i = 0; i < std::ssize(contents); ++i) {
    if (i == index) {
      contents[i]->Select();
      // Set only when a content has this index, so Exit finds an element there as long as contents
      // does not shrink.
      selectedIndex = index;
    } else {
      contents[i]->Unselect();
    }
  }
}

void TabButtonHub::Exit() {
  if (selectedIndex >= 0) contents[selectedIndex]->Unselect();
}

const std::string& TabButtonHub::GetButtonBg(bool isSelected, int) const {
  // at() throws if there is no such entry, so a tab with a bgImage needs entry 0, and entry 1 once
  // it is selected.
  return buttonSprites.at(isSelected ? 1 : 0);
}

}  // namespace racer::ui
