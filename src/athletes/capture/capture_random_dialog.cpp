/*
 * Runs the capture screen that draws a single athlete. Setup passes random athletes to
 * CreateContent and shows the buttons when that calls back. A click hides them and requests the
 * draw, and the result comes through the capture service's listener, plays the capture and opens a
 * detail dialog. OnCapture tells the surrounding dialog when to hide its way back.
 */
#include "athletes/capture/capture_random_dialog.h"

#include "athletes/capture/athlete_capture.h"
#include "athletes/widgets/capture_btn.h"
#include "core/kits/collection_kit.h"
#include "core/services/context.h"
#include "economy/resources/resources_screens.h"
#include "roster/athletes/athlete.h"

namespace racer::athletes {

RACER_COMPONENT(CaptureRandomPanel);
RACER_COMPONENT(CaptureRandomDialog);

namespace {

AthleteCapture& GetCapture() { return core::Context::Services<AthleteCapture>(); }

std::vector<CaptureData> GetWaitingCreateList() {
  constexpr int Count = 20;
  std::vector<CaptureData> list(Count);
  for (CaptureData& data : list) {
    // Each pick is independent, so an athlete may appear several times.
    data.BasicInfo.ModelId =
        core::CollectionKit::GetRandomValue(CaptureByRandom::Config().AnimalList);
  }
  return list;
}

}  // namespace

void CaptureRandomPanel::OnCreated() {
  GetCapture().Listener.OnCaptureRandomComplete +=
      engine::Bind<&CaptureRandomPanel::OnCaptureComplete>(this);
}

void CaptureRandomPanel::Setup() {
  // Keeps only the first button, which draws a single athlete.
  std::vector<net::CaptureCostCfg> costs = CaptureByRandom::Config().ClawCostCfg;
  // The minimum keeps an empty list empty, whereas a plain resize to 1 would add a blank entry.
  costs.resize(std::min<std::size_t>(costs.size(), 1));
  captureBtn->Setup(costs, [this](const net::CaptureCostCfg& costCfg) { OnCaptureClick(costCfg); });
  SetClickView(false);
  CreateContent(GetWaitingCreateList(), [this] { SetClickView(true); });
}

void CaptureRandomPanel::SetClickView(bool isShown) {
  couldTouch = isShown;
  resGroup->SetActive(isShown);
  captureBtn->GetObject().SetActive(isShown);
}

void CaptureRandomPanel::OnCaptureClick(const net::CaptureCostCfg& costCfg) {
  if (!CaptureByRandom::CheckCost(costCfg)) return;
  const auto onStopWaiting = [this] { OnCaptureFailed(); };
  if (!GetCapture().CaptureByRandom.Capture(costCfg.ClawType, *this, onStopWaiting)) return;
  SetClickView(false);
  OnCapture(true);
}

void CaptureRandomPanel::OnCaptureFailed() {
  SetClickView(true);
  OnCapture(false);
}

void CaptureRandomPanel::OnCaptureComplete(const Rewards& resp) {
  // Hides the buttons again, because OnCaptureFailed may have brought them back before the result
  // came.
  SetClickView(false);
  // Stays null for an empty result or an athlete that is not found, and Capture is then called
  // with a null pointer.
  const auto won =
      resp.empty() ? nullptr : core::Context::Services<roster::Athlete>().Find(resp.front().ItemId);
  // Captures the rewards by value, because the callback may run after the referenced list is gone.
  capture3D->Capture(won ? &won->BasicInfo : nullptr, [this, resp] {
    if (!resp.empty()) ShowCaptureResult(resp.front());
    SetClickView(true);
    OnCapture(false);
  });
}

void CaptureRandomPanel::ShowCaptureResult(const core::RewardData& reward) {
  economy::ResDetailCtx ctx;
  ctx.RewardData = reward;
  ctx.OnConfirmAction = [panel = engine::Ref(this)] {
    // The dialog can outlive the panel.
    if (!panel) return;
    panel->SetPanelActive(true);
    panel->capture3D->GiveUpCapture();
  };
  SetPanelActive(false);
  core::Open<economy::ResDetailDialog>(std::move(ctx));
}

void CaptureRandomDialog::Show() {
  Dialog::Show();
  // Set before Setup, because the panel calls it without checking whether it is set.
  capturePanel->OnCapture = [this](bool isCapturing) { backObj->SetActive(!isCapturing); };
  capturePanel->Setup();
}

}  // namespace racer::athletes
