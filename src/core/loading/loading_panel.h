#pragma once

#include "core/loading/loading.h"
#include "engine/base/singleton.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"

namespace racer::core {

// Covers the screen and keeps touches out while a request is under way. Calls don't nest: one end
// ends it.
class LoadingPanel : public engine::MonoSingleton<LoadingPanel> {
 public:
  static void StartLoading(bool hideBg = false, bool hideProgress = false,
                           core::LoadingUiType type = core::LoadingUiType::LightDot);
  static void EndLoading();
  static bool IsShowLoading() { return isShowLoading; }
  // True when it keeps the back key out, too: only dialogs above it hear that.
  static bool HandleBackEvent();

  void SetBgVisible(bool hideBg);
  void HideProgress(bool hide);

  void OnDisabled() override { isShowLoading = false; }

 private:
  static inline bool isShowLoading = false;

  engine::Ref<engine::Canvas> canvas;
  engine::Ref<engine::Graphic> background;
  engine::Ref<core::Loading> loadingObj;
  float backgroundAlpha = 0.8f;

  BOOST_DESCRIBE_CLASS(LoadingPanel, (Component), (), (),
                       (canvas, background, loadingObj, backgroundAlpha))
};

}  // namespace racer::core
