/*
 * Offers a video ad that multiplies the rewards of a race. Setup looks up the ad for the race's
 * competition type and starts loading it if needed; from then on, the ad's callbacks and the
 * player's click drive the button. The reward takes two steps: OnVideoRewarded only sets a flag,
 * and OnVideoClosed reads it to send the request and publish the multipliers.
 */
#include "race/results/complete_ad.h"

#include "core/audio/audio_controller.h"
#include "core/dialog/tips_dialog.h"
#include "core/events/event_bus.h"
#include "core/kits/collection_kit.h"
#include "core/platform/reward_ad.h"
#include "core/services/context.h"
#include "engine/base/find_value.h"
#include "engine/data/localisation.h"
#include "engine/text/text.h"
#include "progression/advert/ad_manager.h"
#include "progression/unlock/unlock_check.h"
#include "ui/widgets/animated_button.h"

namespace racer::race {

RACER_COMPONENT(CompleteAd);

using core::AudioController;
using engine::Bind;

bool CompleteAd::InReady() const { return AdDisplayed() && appRewardAd->IsLoadedWhenShow(); }

void CompleteAd::Setup(CompleteAdVm adVm) {
  // Must run before vm changes, because RemoveListener relies on AdDisplayed, which reads the old
  // vm and the old ad.
  RemoveListener();
  vm = std::move(adVm);
  SetAppAd();
  AddListener();
  LoadAdVideo();
  SetAdView();
}

void CompleteAd::SetAppAd() {
  // Each early return below leaves this null, so AdDisplayed is false and SetAdView hides the
  // button.
  appRewardAd = nullptr;
  auto* const ads = core::Context::FindService<progression::AdManager>();
  if (!ads || !vm.RoomDetail) return;
  if (!progression::UnlockCheck::ModelUnlock(net::ModuleType::BattleFinishAd)) return;
  const auto* const config =
      engine::FindValue(ads->GetAdGame(), vm.RoomDetail->GetCompetitionType());
  if (!config) return;
  adGameConfig = *config;
  isVideoRewarded = false;
  appRewardAd = ads->GetAd(adGameConfig.ViewId);
}

void CompleteAd::AddListener() {
  if (!AdDisplayed()) return;
  appRewardAd->OnVideoLoaded += Bind<&CompleteAd::OnVideoLoaded>(this);
  appRewardAd->OnVideoRewarded += Bind<&CompleteAd::OnVideoRewarded>(this);
  appRewardAd->OnVideoClosed += Bind<&CompleteAd::OnVideoClosed>(this);
}

void CompleteAd::RemoveListener() {
  if (!AdDisplayed()) return;
  appRewardAd->OnVideoLoaded -= Bind<&CompleteAd::OnVideoLoaded>(this);
  appRewardAd->OnVideoRewarded -= Bind<&CompleteAd::OnVideoRewarded>(this);
  appRewardAd->OnVideoClosed -= Bind<&CompleteAd::OnVideoClosed>(this);
}

void CompleteAd::LoadAdVideo() {
  if (AdDisplayed() && !InReady()) appRewardAd->LoadAd();
}

void CompleteAd::SetAdView() {
  adBtn->SetActive(AdDisplayed());
  if (!AdDisplayed()) return;
  const bool isReady = InReady();
  adIcon->SetActive(isReady);
  loading->SetActive(!isReady);
  // The flag serves as the index: 0 for loading, 1 for ready.
  const std::string face = core::CollectionKit::GetElementSafe(adBtnFaces, isReady);
  button->SetFace(face);
  adText->SetFace(face);
  adText->SetText(fmt::format("X{}", adGameConfig.ItemMultiplier));
}

void CompleteAd::OnVideoLoaded() {
  // A video that loads after the reward was earned must not bring the button back.
  if (!isVideoRewarded) SetAdView();
}

void CompleteAd::OnBtnClick() {
  if (!InReady()) {
    core::TipsDialog::ShowDialog(engine::Localise("tip_ads_loading"));
    return AudioController::PlayShotWithLoad(core::AudioConstant::SfxFail);
  }
  if (!isVideoRewarded) {
    adBtn->SetActive(false);
    appRewardAd->ShowAd();
  }
}

void CompleteAd::OnVideoClosed() {
  // Closing the video early earns nothing.
  if (!isVideoRewarded) return;
  adBtn->SetActive(false);
  if (auto* const ads = core::Context::FindService<progression::AdManager>()) {
    // RoomDetail is set here, because SetAppAd finds no ad without it and so no listener is added.
    ads->AdRwdMultiplierReq(vm.RoomDetail->RoomId);
  }
  core::Bus().Publish(progression::AdRewardMultiplierEvent{adGameConfig.ItemMultiplierRwd});
}

}  // namespace racer::race
