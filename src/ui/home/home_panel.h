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

// Base class of the full-screen tabs of the home. The template is named after the class and is in
// Dialogs/. Its root has the component but no canvas, and the navigation bar covers its lower edge.
// The lobby creates each tab once and opens it whenever the player selects it:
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

  // Called whenever the player comes to the tab, also from a screen that has hidden the home.
  virtual void Open();
  virtual void PlayOpenAnim() {}
  // Called when the player has selected another tab, while this one slides out.
  virtual void Close() {}
  // Called when the tab is out of sight.
  virtual void OnHide();
  // Scrolls to one of the tab's own sections while it is already open.
  virtual void ScrollTo(std::int32_t) {}

  void OnCreated() override;

 protected:
  // Returns the data that it was last opened with, or null if there was none of that type.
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

// The middle tab, in front of the living room. Its parts slide in whenever the lobby is shown.
class HomePanel : public HomePanelBase {
 public:
  void PlayOpenAnim() override;
  void OnHide() override;

 private:
  std::vector<engine::Ref<ui::DotAnimationPro>> uiAnims;

  BOOST_DESCRIBE_CLASS(HomePanel, (HomePanelBase), (), (), (uiAnims))
};

}  // namespace racer::ui
