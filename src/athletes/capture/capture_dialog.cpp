/*
 * Controls the claw over visible animals. Setup() shows the luck and creates the 3D scene; after
 * that the panel reacts to the events of AthleteCapture. Steering is enabled only when the claw
 * has appeared. A caught athlete is shown in a dialog that covers for the hidden panel until the
 * player confirms.
 */
#include "athletes/capture/capture_dialog.h"

#include "core/dialog/tips_dialog.h"
#include "core/services/context.h"
#include "economy/resources/resources_screens.h"
#include "engine/data/localisation.h"
#include "engine/text/text.h"
#include "ui/widgets/wrapped_slider.h"

namespace racer::athletes {

using engine::Bind;

RACER_COMPONENT(CapturePanel);
RACER_COMPONENT(CaptureDialog);

namespace {

AthleteCapture& GetCapture() { return core::Context::Services<AthleteCapture>(); }

// Returns a copy, or an empty pool if there is none, so callers need no check.
CapturePoolData GetPool() {
  return GetCapture().CaptureByFixed.CapturePoolData.value_or(CapturePoolData());
}

std::vector<CaptureData> GetWaitingCreateList(const CapturePoolData& pool) {
  std::vector<CaptureData> list;
  std::ranges::copy_if(pool.AnimalList, std::back_inserter(list),
                       std::mem_fn(&CaptureData::CanCatch));
  return list;
}

void ShowComingSoon() { core::TipsDialog::ShowDialog(engine::Localise("label_coming_soon")); }

}  // namespace

void CapturePanel::OnCreated() {
  CaptureListener& listener = GetCapture().Listener;
  listener.OnCaptureFixedPoolReset += Bind<&CapturePanel::OnPoolReset>(this);
  listener.OnCaptureFixedCostComplete += Bind<&CapturePanel::OnCostComplete>(this);
  listener.OnCaptureFixedComplete += Bind<&CapturePanel::OnCaptureComplete>(this);
}

void CapturePanel::Setup() {
  ShowLuck();
  // The scene keeps this callback and runs it again after each pool reset.
  CreateContent(GetWaitingCreateList(GetPool()), [this] { couldTouch = true; });
}

void CapturePanel::ShowLuck() {
  const CapturePoolData pool = GetPool();
  luckySlider->GetObject().SetActive(pool.MaxLuckyValue > 0);
  // Also prevents a division by zero below.
  if (pool.MaxLuckyValue <= 0) return;
  // A luck of 30 out of 120 gives 0.25. The bar stops at 1 if the value exceeds the maximum, but
  // the text shows the real numbers.
  luckySlider->SetValue(std::clamp(
      static_cast<float>(pool.CurLuckyValue) / static_cast<float>(pool.MaxLuckyValue), 0.0f, 1.0f));
  luckySlider->progressText->SetText(fmt::format("{}/{}", pool.CurLuckyValue, pool.MaxLuckyValue));
}

void CapturePanel::OnCaptureClick() { ShowComingSoon(); }
void CapturePanel::OnResetPoolClick() { ShowComingSoon(); }

void CapturePanel::OnPoolReset(const CapturePoolData& pool) {
  ShowLuck();
  // Steering stays off while the animals are replaced. The callback from Setup() enables it again.
  couldTouch = false;
  capture3D->CreateAnimal(GetWaitingCreateList(pool));
}

void CapturePanel::OnCostComplete(bool isPaid) {
  if (isPaid) capture3D->Capture(nullptr, [] {});
}

void CapturePanel::OnCaptureComplete(const roster::AthleteInfo* athlete) {
  ShowLuck();
  athlete ? ShowCaptureResult(*athlete) : capture3D->GiveUpCapture();
}

void CapturePanel::ShowCaptureResult(const roster::AthleteInfo& athlete) {
  economy::ResDetailCtx ctx;
  ctx.RewardData = {athlete.Id, 1};
  // The panel may be destroyed while the dialog is open, so the action holds a reference that it
  // can check.
  ctx.OnConfirmAction = [panel = engine::Ref(this)] {
    if (!panel) return;
    panel->SetPanelActive(true);
    // Reads the pool at the time of confirmation, so animals that were caught in the meantime go
    // too.
    panel->capture3D->GetCreator().RecycleCapturedAnim(GetPool());
    panel->capture3D->GiveUpCapture();
  };
  SetPanelActive(false);
  core::OpenOnce<economy::ResDetailDialog>(std::move(ctx));
}

void CaptureDialog::Show() {
  Dialog::Show();
  capturePanel->Setup();
}

}  // namespace racer::athletes
