/*
 * Switches between pages that lie side by side in a scroll view. A selection, by tab or by code,
 * ends in SelectPageByIndex, which exits the old page, creates the new one and its neighbors if
 * needed, enters the new one, slides to it and marks its tab. The old page stays visible during
 * the slide and is hidden by the new page's PageAnimationEnd. This depends on selectedIndex and
 * previousSelectIndex, which change together in SetSelectedPage, while selectedButton tracks the
 * marked tab separately.
 */
#include "ui/widgets/tab_bar_controller.h"

#include "core/kits/screen_kit.h"
#include "engine/base/find_value.h"
#include "engine/data/templates.h"
#include "engine/input/input.h"
#include "engine/scene/copy.h"
#include "engine/ui/layout.h"
#include "engine/ui/screen_change.h"

namespace racer::ui {

using namespace engine;

RACER_COMPONENT(TabPagedScrollRect);
RACER_COMPONENT(TabBarController);

void TabPageBase::Init(bool enable, std::function<void()> hidePage) {
  GetObject().SetActive(enable);
  hidePageAct = std::move(hidePage);
  InitPage();
}

void TabPagedScrollRect::ScrollToPage(int pageIndex, float animDuration,
                                      std::function<void()> complete) {
  // Maps the index to a position from 0 to 1: with three pages, page 1 is at 0.5. A single page
  // would divide by zero.
  const float target =
      pages > 1 ? static_cast<float>(pageIndex) / static_cast<float>(pages - 1) : 0;
  // Two slides must not move the view at the same time. The new one starts from wherever the old
  // one stopped.
  slide.Kill();
  if (animDuration <= 0) {
    scrollRect->SetHorizontalPosition(target);
    return complete();
  }
  slide = Tween::To(
              *scrollRect, [this] { return scrollRect->GetHorizontalPosition(); },
              [this](float position) { scrollRect->SetHorizontalPosition(position); }, target,
              animDuration)
              .OnComplete(std::move(complete));
}

void TabPagedScrollRect::OnUpdate() {
  if (Input::WasPressed()) scrollRect->StopMovement();
}

void TabBarController::OnCreated() {
  if (pageParams.empty()) return;
  MakeContainers();
  FitContainers();
  engine::ScreenChange() += Bind<&TabBarController::OnScreenChange>(this);
  // The containers need their final widths before the first page is scrolled to.
  RebuildLayout(scrollRect->GetContent());
  const auto found = std::ranges::find_if(
      pageParams, [](const TabPageParam& page) { return page.setAsDefaultPage; });
  // Without a marked default, the first page opens.
  const auto first = found == pageParams.end() ? pageParams.begin() : found;
  SelectPageByIndex(static_cast<int>(first - pageParams.begin()), nullptr, false);
}

void TabBarController::MakeContainers() {
  const int count = static_cast<int>(pageParams.size());
  scrollRect->pages = count;
  tabPages.resize(count);
  for (int i = 0; i < count; ++i) {
    TabPageParam& page = pageParams[i];
    page.PageContainer = &Instantiate(*containerPre, &scrollRect->GetContent().GetObject());
    page.PageContainer->GetObject().SetActive(true);
    page.tabButton->SetOnSelection(i, Bind<&TabBarController::OnTabClick>(this));
    // The type is read from the template, so a page can be found by type before it is created.
    indexByType[page.pageBasePre->Require<TabPageBase>().GetPageType()] = i;
  }
}

// On wide screens the containers keep their designed width.
void TabBarController::FitContainers() {
  const bool isNarrow =
      core::ScreenKit::CalcScreenMatchType() == core::ScreenKit::ScreenMatchType::Width;
  const float width = isNarrow ? core::ScreenKit::GetCanvasWidth() : containerPre->GetWidth();
  for (const TabPageParam& page : pageParams) page.PageContainer->SetWidth(width);
}

void TabBarController::OnScreenChange() {
  FitContainers();
  RebuildLayout(scrollRect->GetContent());
  // The widths have changed, so the selected page is placed again without a slide. After ExitPage
  // no page is selected, and nothing moves.
  TabPageBase* const page = FindPage(selectedIndex);
  if (page) scrollRect->ScrollToPage(selectedIndex, 0, [page] { page->PageAnimationEnd(); });
}

TabPageBase* TabBarController::FindPage(int index) const {
  return index >= 0 && index < std::ssize(tabPages) ? tabPages[index].Get() : nullptr;
}

TabPageBase* TabBarController::GetPage(int pageType) const {
  return FindPage(GetIndexFromType(pageType));
}

bool TabBarController::IsCurrentPage(const TabPageBase& page) const {
  return FindPage(selectedIndex) == &page;
}

AnimTabButton* TabBarController::GetTabButton(int index) const {
  return index >= 0 && index < std::ssize(pageParams) ? pageParams[index].tabButton.Get() : nullptr;
}

int TabBarController::GetIndexFromType(int pageType) const {
  return engine::GetValue(indexByType, pageType, -1);
}

int TabBarController::GetTypeFromIndex(int index) const {
  for (const auto& [type, at] : indexByType) {
    if (at == index) return type;
  }
  return 0;
}

void TabBarController::SelectPageByType(int pageType, ITabPageCtx* ctx, bool animated) {
  SelectPageByIndex(GetIndexFromType(pageType), ctx, animated);
}

void TabBarController::SelectPageByIndex(int pageIndex, ITabPageCtx* ctx, bool animated) {
  // Also covers an unknown type, for which GetIndexFromType returns -1.
  if (pageIndex == selectedIndex || pageIndex < 0 || pageIndex >= std::ssize(tabPages)) return;
  SetSelectedPage(pageIndex);
  // The slide can outlast the page, so the callback holds a Ref and checks it before use.
  const Ref<TabPageBase> page = FindPage(pageIndex);
  page->EnterPage(ctx);
  scrollRect->ScrollToPage(pageIndex, animated ? switchAnimDuration : 0, [page] {
    if (page) page->PageAnimationEnd();
  });
  SelectButton(pageIndex);
}

void TabBarController::SetSelectedPage(int pageIndex) {
  // Hides an earlier page at once if it is still sliding out.
  if (previousSelectIndex != pageIndex) HidePreviousPage();
  // Going from page 0 to page 2 leaves 0 as the previous and 2 as the selected index. MakePage and
  // HidePreviousPage compare with these, so they must be set before the pages are made.
  previousSelectIndex = std::exchange(selectedIndex, pageIndex);
  if (TabPageBase* old = FindPage(previousSelectIndex)) old->ExitPage();
  // For page 2 this makes 2, 1 and 3. Indices out of range and existing pages are skipped.
  for (const int index : {pageIndex, pageIndex - 1, pageIndex + 1}) MakePage(index);
  // A page that was made earlier as a neighbor is still inactive.
  FindPage(pageIndex)->GetObject().SetActive(true);
}

void TabBarController::MakePage(int index) {
  if (index < 0 || index >= std::ssize(tabPages) || tabPages[index]) return;
  const TabPageParam& page = pageParams[index];
  SceneObject& made = Instantiate(*page.pageBasePre, &page.PageContainer->GetObject());
  tabPages[index] = made.GetComponent<TabPageBase>();
  tabPages[index]->Init(index == selectedIndex, [this] { HidePreviousPage(); });
}

void TabBarController::HidePreviousPage() {
  TabPageBase* previous = FindPage(previousSelectIndex);
  if (previous && previousSelectIndex != selectedIndex) previous->GetObject().SetActive(false);
}

void TabBarController::SelectButton(int index) {
  // ExitPage resets selectedIndex but leaves the tab marked, so the same tab can be selected again
  // here.
  if (index == selectedButton) return;
  if (AnimTabButton* old = GetTabButton(selectedButton))
    old->SetSelected(false, switchAnimDuration);
  selectedButton = index;
  GetTabButton(index)->SetSelected(true, switchAnimDuration);
}

void TabBarController::OnTabClick(int index) {
  // A click on the open page's tab does not enter the page again, but only informs and animates
  // the button.
  if (index != selectedIndex) return SelectPageByIndex(index, nullptr, true);
  AnimTabButton* button = GetTabButton(index);
  button->RepeatClick();
  button->ClickAnim();
}

void TabBarController::ExitPage() {
  if (TabPageBase* page = FindPage(selectedIndex)) page->ExitPage();
  // With -1, no page counts as current until EnterPage restores the index or another page is
  // selected.
  lastExitIndex = std::exchange(selectedIndex, -1);
}

void TabBarController::EnterPage() {
  if (lastExitIndex == -1) return;
  selectedIndex = lastExitIndex;
  if (TabPageBase* page = FindPage(selectedIndex)) {
    page->EnterPage(nullptr);
    // There is no slide here that would call this at its end.
    page->PageAnimationEnd();
  }
}

}  // namespace racer::ui
