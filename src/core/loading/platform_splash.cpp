/*
 * Connects the two loading handlers to the splash screen's bar and texts. PlatformSplash passes
 * requests on to NormalLoading or AssetLoading. The three calls that start a loading then use
 * Refresh, so the screen is right at once. Calls that report progress or end a loading change only
 * the handler, and PlatformLoading picks that up in OnUpdate.
 */
#include "core/loading/platform_splash.h"

#include "core/kits/dizoz_ivi.h"
#include "core/kits/screen_kit.h"
#include "engine/text/text.h"
#include "engine/ui/screen_change.h"
#include "engine/widgets/slider.h"

namespace racer::core {

RACER_COMPONENT(PlatformLoading);
RACER_COMPONENT(PlatformSplash);

void PlatformLoading::CheckActive() {
  DizozIvi::SetActiveVirtual(this, NormalLoading.InLoading || AssetLoading.InLoading);
}

void PlatformLoading::UpdateLoading() {
  // The cast gives the conditional operator a common type, as the two handlers are different
  // classes. If neither is in progress, NormalLoading is read.
  const ILoadingHandler& shown =
      AssetLoading.InLoading ? static_cast<ILoadingHandler&>(AssetLoading) : NormalLoading;
  loadingBar->SetValue(shown.Progress);
  loadingText->SetText(shown.MainText);
  subLoadingText->SetText(shown.SubText);
  subLoadingText->GetObject().SetActive(!shown.SubText.empty());
}

void PlatformLoading::OnUpdate() {
  CheckActive();
  UpdateLoading();
}

void PlatformSplash::OnCreated() {
  MonoSingleton::OnCreated();
  // The event reports only later changes, so SetSplashBg is also called once by hand for the
  // current screen.
  engine::ScreenChange() += engine::Bind<&PlatformSplash::SetSplashBg>(this);
  SetSplashBg();
  loading->CheckActive();
}

void PlatformSplash::SetSplashBg() {
  const bool isWide = ScreenKit::CalcScreenMatchType() == ScreenKit::ScreenMatchType::Height;
  // The two conditions are opposites, so one background is on and the other off after each call.
  DizozIvi::SetActiveVirtual(padBg, isWide);
  DizozIvi::SetActiveVirtual(normalBg, !isWide);
}

void PlatformSplash::Refresh() {
  loading->CheckActive();
  loading->UpdateLoading();
}

void PlatformSplash::ShowNormalLoading(bool forcePlay) {
  loading->NormalLoading.ShowNormalLoading(forcePlay);
  Refresh();
}

void PlatformSplash::ShowNormalAutoLoading(const std::string& mainText, bool forcePlay) {
  loading->NormalLoading.ShowNormalAutoLoading(mainText, forcePlay);
  Refresh();
}

// Everything has loaded, so the rest of the bar fills quickly.
void PlatformSplash::EndNormalLoading() { loading->NormalLoading.EndNormalLoading(0.1f); }

void PlatformSplash::AddNormalProgress(int value) {
  loading->NormalLoading.AddNormalProgress(value);
}

void PlatformSplash::ShowAssetLoading() {
  // Hands over where the normal bar stands, because UpdateLoading prefers AssetLoading once that
  // is in progress.
  loading->AssetLoading.ShowAssetLoading(loading->NormalLoading.Progress);
  Refresh();
}

void PlatformSplash::EndAssetLoading() { loading->AssetLoading.EndAssetLoading(); }

void PlatformSplash::ShowDownloadVersionsProgress(std::int64_t curSize, std::int64_t maxSize) {
  loading->AssetLoading.ShowDownloadVersionsProgress(curSize, maxSize);
}

void PlatformSplash::ShowPreloadProgress(std::int64_t curSize, std::int64_t maxSize,
                                         std::int64_t speed) {
  loading->AssetLoading.ShowPreloadProgress(curSize, maxSize, speed);
}

}  // namespace racer::core
