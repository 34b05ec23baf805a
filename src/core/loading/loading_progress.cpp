/*
 * Drives the loading bar from two sources. NormalLoading moves Progress by tweens, one at a time,
 * and counts as loading until the final tween completes; AssetLoading writes measured values
 * directly. In both, InLoading decides whether progress is accepted, so a show call must come
 * before progress is reported.
 */
#include "core/loading/loading_progress.h"

#include "engine/data/asset_package.h"
#include "engine/data/localisation.h"
#include "engine/math/random.h"

namespace racer::core {

using engine::Localise;
using engine::Random;

void NormalLoading::Start(const std::string& text, int firstPoint) {
  InLoading = true;
  isEnding = false;
  MainText = text.empty() ? Localise("label_loading") : text;
  initVirtualValue = firstPoint;
}

void NormalLoading::ShowNormalLoading(bool forcePlay) {
  if (InLoading && !forcePlay) return;
  if (forcePlay) Progress = 0;
  const int current = static_cast<int>(Progress * 100);
  // The lower bound follows the bar, so a start at 50 percent picks its target from 50 up.
  Start({}, forcePlay ? Random::Shared().Range(30, 45)
                      : Random::Shared().Range(std::max(45, current), 61));
  UpdateNormalLoading(static_cast<float>(initVirtualValue) / 100, 1);
}

void NormalLoading::ShowNormalAutoLoading(const std::string& mainText, bool forcePlay) {
  if (InLoading && !forcePlay) return;
  Progress = 0;
  Start(mainText, Random::Shared().Range(50, 70));
  UpdateNormalLoading(static_cast<float>(initVirtualValue) / 100, 2, engine::Ease::InSine);
}

void NormalLoading::AddNormalProgress(int value) {
  if (!InLoading || isEnding) return;
  // With a first point of 50, value 40 gives 50 + 40 * 50 / 100 = 70 percent. 64 bits keep the
  // product from overflowing, and the clamp handles values outside 0 to 100.
  const std::int64_t percent =
      initVirtualValue + std::int64_t{value} * (100 - initVirtualValue) / 100;
  UpdateNormalLoading(static_cast<float>(std::clamp<std::int64_t>(percent, 0, 100)) / 100, 0.5f);
}

void NormalLoading::EndNormalLoading(float time) {
  if (!InLoading) return;
  // Blocks AddNormalProgress, whose new tween would replace the final one.
  isEnding = true;
  UpdateNormalLoading(1, time);
  // Attached after UpdateNormalLoading, because that call replaces the tween.
  loadingTweener.OnComplete([this] {
    InLoading = false;
    Progress = 0;
  });
}

void NormalLoading::UpdateNormalLoading(float progress, float time, engine::Ease ease) {
  // Stops the old tween, or both would write Progress.
  loadingTweener.Kill();
  loadingTweener =
      engine::Tween::To(
          *this, [this] { return Progress; }, [this](float p) { Progress = p; }, progress, time)
          .SetEase(ease);
}

void AssetLoading::ShowAssetLoading(float progress) {
  if (InLoading) return;
  InLoading = true;
  MainText = Localise("asset_load_check");
  Progress = progress;
}

void AssetLoading::EndAssetLoading() {
  if (!InLoading) return;
  InLoading = false;
  Progress = 1;
}

void AssetLoading::ShowDownloadVersionsProgress(std::int64_t curSize, std::int64_t maxSize) {
  if (!InLoading) return;
  MainText = Localise("asset_load_progress");
  // Converts before dividing, since whole numbers would give 0 until the end.
  Progress = static_cast<float>(curSize) / static_cast<float>(maxSize);
}

void AssetLoading::ShowPreloadProgress(std::int64_t curSize, std::int64_t maxSize,
                                       std::int64_t speed) {
  if (!InLoading) return;
  // Sets MainText afresh, so the percentage is not appended to the previous one.
  ShowDownloadVersionsProgress(curSize, maxSize);
  MainText = engine::Format("{0} {1:P2}", MainText, Progress);
  SubText = curSize == maxSize ? std::string()
                               : engine::GetSizeText(curSize) + "/" + engine::GetSizeText(maxSize) +
                                     "    " + engine::GetSizeText(speed) + "/s";
}

}  // namespace racer::core
