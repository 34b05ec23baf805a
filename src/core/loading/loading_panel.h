#pragma once

#include "core/loading/loading.h"
#include "engine/base/singleton.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"

namespace racer::core {

// Covers the screen and blocks touches while a request is running. Calls do not nest: the first
// EndLoading ends it.
class LoadingPanel : public engine::MonoSingleton<LoadingPanel> {
 public:
  static void StartLoading(bool hideBg = false, bool hideProgress = false,
                           core::LoadingUiType type = core::LoadingUiType::LightDot);
  static void EndLoading();
  static bool IsShowLoading() { return isShowLoading; }
  // Returns true if the panel blocks the back key, too. Only dialogs above it receive the key.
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
