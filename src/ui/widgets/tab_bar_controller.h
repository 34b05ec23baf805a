#pragma once

#include <map>

#include "engine/widgets/scroll_view.h"
#include "ui/widgets/anim_tab_button.h"

namespace racer::ui {

// The parameters that a screen passes to a page when it opens it.
class ITabPageCtx {
 public:
  virtual ~ITabPageCtx() = default;
};

// A page of a TabBarController.
class TabPageBase : public engine::Component {
 public:
  // Initializes the page. `enable` is true only for the page that is being opened.
  void Init(bool enable, std::function<void()> hidePage);

  virtual int GetPageType() const = 0;
  virtual void InitPage() = 0;
  virtual void EnterPage(ITabPageCtx* ctx) = 0;
  virtual void ExitPage() = 0;
  // Called when the page has slid in. Hides the previous page.
  virtual void PageAnimationEnd() { hidePageAct(); }

 private:
  std::function<void()> hidePageAct;

  BOOST_DESCRIBE_CLASS(TabPageBase, (engine::Component), (), (), ())
};

struct TabPageParam {
  engine::Ref<AnimTabButton> tabButton;
  engine::Ref<engine::SceneObject> pageBasePre;  // the template of a TabPageBase
  bool setAsDefaultPage = false;
  engine::Ref<engine::RectTransform> PageContainer;  // created by the TabBarController

  BOOST_DESCRIBE_CLASS(TabPageParam, (), (tabButton, pageBasePre, setAsDefaultPage), (), ())
};

// A scroll view that has pages side by side and can slide to a page.
class TabPagedScrollRect : public engine::Component {
 public:
  engine::Ref<engine::ScrollView> scrollRect;
  int pages = 1;

  engine::RectTransform& GetContent() const { return *scrollRect->content; }
  void ScrollToPage(int pageIndex, float animDuration, std::function<void()> complete);

  // A touch stops inertial scrolling, but not the slide to a page.
  void OnUpdate() override;

 private:
  engine::Tween slide;
  BOOST_DESCRIBE_CLASS(TabPagedScrollRect, (engine::Component), (scrollRect, pages), (), ())
};

// A tab bar that slides between pages. A page is created when its tab or a neighboring one is
// selected for the first time, and then kept.
class TabBarController : public engine::Component {
 public:
  std::vector<TabPageParam> pageParams;
  engine::Ref<engine::RectTransform> containerPre;  // template for the container of a page
  engine::Ref<TabPagedScrollRect> scrollRect;
  float switchAnimDuration = 0.25f;

  void SelectPageByType(int pageType, ITabPageCtx* ctx, bool animated);
  void SelectPageByIndex(int pageIndex, ITabPageCtx* ctx, bool animated);
  // For screens that hide the tab bar and show it again, with the same page.
  void ExitPage();
  void EnterPage();

  int GetSelectedIndex() const { return selectedIndex; }
  bool IsCurrentPage(const TabPageBase& page) const;
  TabPageBase* GetPage(int pageType) const;  // null if unknown or not created yet
  AnimTabButton* GetTabButton(int index) const;
  int GetIndexFromType(int pageType) const;  // -1 if unknown
  int GetTypeFromIndex(int index) const;     // 0 if out of range

  void OnCreated() override;

 private:
  void MakeContainers();
  void FitContainers();
  void OnScreenChange();
  void SetSelectedPage(int pageIndex);
  void MakePage(int index);
  void HidePreviousPage();
  void SelectButton(int index);
  void OnTabClick(int index);
  TabPageBase* FindPage(int index) const;

  std::vector<engine::Ref<TabPageBase>> tabPages;
  std::map<int, int> indexByType;
  int selectedIndex = -1, lastExitIndex = -1, previousSelectIndex = -1, selectedButton = -1;

  BOOST_DESCRIBE_CLASS(TabBarController, (engine::Component),
                       (pageParams, containerPre, scrollRect, switchAnimDuration), (), ())
};

}  // namespace racer::ui
