#pragma once

#include "core/loading/loading_progress.h"
#include "engine/base/singleton.h"

namespace racer::engine {
class Slider;
class Text;
}  // namespace racer::engine

namespace racer::core {

// The content of the splash screen, with the loading bar. Its object is active while NormalLoading
// or AssetLoading is in progress. If both are, the bar shows AssetLoading.
class PlatformLoading : public engine::Component {
 public:
  core::NormalLoading NormalLoading;
  core::AssetLoading AssetLoading;

  void CheckActive();
  void UpdateLoading();
  void OnUpdate() override;

 private:
  engine::Ref<engine::Slider> loadingBar;
  engine::Ref<engine::Text> loadingText, subLoadingText;

  BOOST_DESCRIBE_CLASS(PlatformLoading, (Component), (), (),
                       (loadingBar, loadingText, subLoadingText))
};

// The screen that is shown while the game starts, logs in, downloads and changes scenes.
class PlatformSplash : public engine::MonoSingleton<PlatformSplash> {
 public:
  void ShowNormalLoading(bool forcePlay);
  void ShowNormalAutoLoading(const std::string& mainText, bool forcePlay);
  void EndNormalLoading();
  void AddNormalProgress(int value);

  void ShowAssetLoading();
  void EndAssetLoading();
  // Sizes in bytes, speed in bytes per second.
  void ShowDownloadVersionsProgress(std::int64_t curSize, std::int64_t maxSize);
  void ShowPreloadProgress(std::int64_t curSize, std::int64_t maxSize, std::int64_t speed);

  void OnCreated() override;

 private:
  void SetSplashBg();
  void Refresh();

  engine::Ref<PlatformLoading> loading;
  engine::Ref<engine::SceneObject> normalBg, padBg;  // for phones, and for wider screens

  BOOST_DESCRIBE_CLASS(PlatformSplash, (Component), (), (), (loading, normalBg, padBg))
};

}  // namespace racer::core
