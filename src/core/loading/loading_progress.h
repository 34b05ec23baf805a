#pragma once

#include <cstdint>
#include <string>

#include "engine/tween/tween.h"

namespace racer::core {

// A source of progress and texts for the loading bar.
struct ILoadingHandler : engine::Tracked {
  bool InLoading = false;
  float Progress = 0;  // 0 to 1
  std::string MainText, SubText;
};

// The progress of launches, logins and scene changes. Their duration is unknown, so the bar first
// runs to a random point and then follows the reported progress.
class NormalLoading : public ILoadingHandler {
 public:
  // A loading that is already running continues, unless forcePlay restarts the bar.
  void ShowNormalLoading(bool forcePlay);
  // Runs more slowly than ShowNormalLoading. If the text is empty, the default text is shown.
  void ShowNormalAutoLoading(const std::string& mainText, bool forcePlay);
  // Moves the bar to `value` percent of the way from the random point to the end. Ignored after
  // EndNormalLoading.
  void AddNormalProgress(int value);
  // Fills the bar within `time` seconds. Then the loading is over.
  void EndNormalLoading(float time);

 private:
  void UpdateNormalLoading(float progress, float time, engine::Ease ease = engine::Ease::Linear);
  void Start(const std::string& text, int firstPoint);

  int initVirtualValue = 0;  // the random point to which the bar runs first, in percent
  bool isEnding = false;
  engine::Tween loadingTweener;
};

// The measured progress of checking, downloading and preparing assets.
class AssetLoading : public ILoadingHandler {
 public:
  void ShowAssetLoading(float progress);
  void EndAssetLoading();
  // Sizes in bytes, speed in bytes per second; maxSize is never 0.
  void ShowDownloadVersionsProgress(std::int64_t curSize, std::int64_t maxSize);
  void ShowPreloadProgress(std::int64_t curSize, std::int64_t maxSize, std::int64_t speed);
};

}  // namespace racer::core
