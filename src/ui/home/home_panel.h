#pragma once

#include <memory>
#include <vector>

#include "engine/scene/rect_transform.h"
#include "ui/home/home_ui.h"

namespace racer::engine {
class CanvasGroup;
}
namespace racer::ui {
class DotAnimationPro;
}

namespace racer::ui {

// One of the full-screen tabs of the home. Its template is Dialogs/ and the name of its class, with
// the component on the outermost object and without a canvas; the navigation bar stands over its
// foot. The lobby makes it once and opens it whenever its tab is chosen:
//
//   class ActivityCenterDialog : public ui::HomePanelBase {
//    public:
//     void Open() override {
//       HomePanelBase::Open();
//       ShowActivities();
//     }
//    …
//     BOOST_DESCRIBE_CLASS(ActivityCenterDialog, (HomePanelBase), (), (), (centerPanel))
//   };
//
// ./play --picture ActivityCenterDialog opens its tab. A sample does the same with
// HomeUI::InsHome()->ModuleShowImmediately(net::ModuleType::Activity).
class HomePanelBase : public engine::Component {
 public:
  void ShowWithContext(std::shared_ptr<MainPanelData> context);

  // Each time that the player comes to the tab, also back from a screen that hid the home.
  virtual void Open();
  virtual void PlayOpenAnim() {}
  // The player has chosen another tab; this one still slides out.
  virtual void Close() {}
  // It is out of sight.
  virtual void OnHide();
  // To a part of it, while it is open already: its own tabs.
  virtual void ScrollTo(std::int32_t) {}

  void OnCreated() override;

 protected:
  // What it was opened with last; null when that was nothing, or something else.
  template <class T>
  const T* GetContext() const {
    return dynamic_cast<const T*>(Context.get());
  }

 private:
  void SetShown(bool isShown);

  std::shared_ptr<MainPanelData> Context;
  engine::Ref<engine::CanvasGroup> canvasGroup;

  BOOST_DESCRIBE_CLASS(HomePanelBase, (Component), (), (), ())
};

// The middle tab, over the living room. Its parts come in whenever the lobby is shown again.
class HomePanel : public HomePanelBase {
 public:
  void PlayOpenAnim() override;
  void OnHide() override;

 private:
  std::vector<engine::Ref<ui::DotAnimationPro>> uiAnims;

  BOOST_DESCRIBE_CLASS(HomePanel, (HomePanelBase), (), (), (uiAnims))
};

}  // namespace racer::ui
