/*
 * Runs the capsule machine screen from the click on a draw button to the last reward. A click
 * hides the buttons and starts the machine, while the result arrives separately through the
 * capture service's listener. It goes into the panel's reward list and is dispensed, after which
 * the panel hides itself and opens one detail dialog after another. The list stays filled until
 * the last one is confirmed or skipped, so a non-empty list means that a presentation is under
 * way, and several methods branch on that.
 */
#include "athletes/capture/capture_gacha_dialog.h"

#include "athletes/capture/athlete_capture.h"
#include "athletes/capture/capture_gacha_3d_content.h"
#include "athletes/widgets/capture_btn.h"
#include "core/events/event_bus.h"
#include "core/kits/collection_kit.h"
#include "core/services/context.h"
#include "economy/resources/res_3d_render.h"
#include "economy/resources/resources_screens.h"
#include "engine/data/templates.h"
#include "engine/scene/copy.h"
#include "net/analytics/page_open_report.h"

namespace racer::athletes {

using engine::Bind;
using engine::Tween;

RACER_COMPONENT(CaptureGachaPanel);
RACER_COMPONENT(CaptureGachaDialog);
RACER_TEMPLATE_CHECK(CaptureGachaPanel,
                     [](const CaptureGachaPanel& panel) { return panel.FindMissingWrapping(); });

namespace {

AthleteCapture& GetCapture() { return core::Context::Services<AthleteCapture>(); }

}  // namespace

std::string CaptureGachaPanel::FindMissingWrapping() const {
  // Stops at the first missing name, so a list with two gaps reports only the earlier one.
  for (const std::string& name : wrappingList) {
    if (!engine::FindTemplate<economy::Res3DWrapping>(name)) return "there is no wrapping " + name;
  }
  return {};
}

void CaptureGachaPanel::OnCreated() {
  GetCapture().Listener.OnCaptureRandomComplete +=
      Bind<&CaptureGachaPanel::OnCaptureComplete>(this);
}

void CaptureGachaPanel::OnDestroyed() {
  showAnim.Kill();
  // Setup creates capture3D, so it is still null if the panel is destroyed before that.
  if (capture3D) engine::Destroy(&capture3D->GetObject());
}

void CaptureGachaPanel::Setup() {
  SetClickView(false);  // first, because the setup starts the guide, which points at a button
  captureBtnContent->Setup(CaptureByRandom::Config().ClawCostCfg,
                           [this](const net::CaptureCostCfg& costCfg) { OnCaptureClick(costCfg); });
  capture3D = engine::Instantiate(*capture3DPre).GetComponent<CaptureGacha3DContent>();
  capture3D->Setup([this] {
    if (!rewards.empty()) return;  // a late result is being shown
    SetClickView(true);
    PlayEnterAnim();
  });
}

void CaptureGachaPanel::SetClickView(bool isShown) {
  resGroup->SetActive(isShown);
  backBtn->GetObject().SetActive(isShown);
  captureBtnContent->GetObject().SetActive(isShown);
}

void CaptureGachaPanel::PlayEnterAnim() {
  constexpr float Time = 0.33f, Overshoot = 0.8f;
  // Must be read before the next line moves the button out by its own width, because the tween
  // brings it back to this position.
  const float rest = backBtn->GetAnchoredPosition().x;
  backBtn->SetAnchoredX(-backBtn->GetSize().x);
  showAnim = engine::Sequence(*this).Append(Tween::AnchoredMoveX(*backBtn, rest, Time));
  for (const auto& button : captureBtnContent->GetButtons()) {
    button->content->GetTransform().SetLocalScale(0);
    showAnim.Join(
        Tween::Scale(*button->content, 1, Time).SetEase(engine::Ease::OutBack, Overshoot));
  }
}

void CaptureGachaPanel::OnCaptureClick(const net::CaptureCostCfg& costCfg) {
  if (!CaptureByRandom::CheckCost(costCfg)) return;
  const auto onStopWaiting = [this] { OnCaptureFailed(); };
  // Both checks come before any change to the view, so a draw that is refused leaves the buttons
  // in place.
  if (!GetCapture().CaptureByRandom.Capture(costCfg.ClawType, *this, onStopWaiting)) return;
  SetClickView(false);
  capture3D->MachineFeeding();
}

void CaptureGachaPanel::OnCaptureFailed() {
  capture3D->MachineReset([this] { SetClickView(true); });
}

// May be called late, after the player was told that there is no answer.
void CaptureGachaPanel::OnCaptureComplete(const Rewards& resp) {
  // Must be read before the insert, which may fill the list. During a presentation the new rewards
  // only join the end, and the chain of dialogs reaches them by itself.
  const bool isBusy = !rewards.empty();
  rewards.insert(rewards.end(), resp.begin(), resp.end());
  if (isBusy) return;
  SetClickView(false);
  capture3D->MachineDispensed(rewards, [this] {
    ShowCaptureResult();
    SetClickView(true);
  });
}

void CaptureGachaPanel::ShowCaptureResult() {
  SetPanelActive(false);
  TryShowReward(0);
}

void CaptureGachaPanel::TryShowReward(std::size_t index) {
  // Each confirmation calls this with the next index. With three rewards, 0 to 2 open dialogs and
  // 3 clears the list and brings the panel back. An empty result ends at index 0.
  if (index >= rewards.size()) {
    rewards.clear();
    return SetPanelActive(true);
  }
  // Rewards that arrive after this start at this index. If ten are listed and two more come in, a
  // skip goes on with index 10.
  listCount = rewards.size();
  economy::ResDetailCtx ctx;
  ctx.RewardData = rewards[index];
  ctx.RewardDataList = rewards;
  ctx.WrappingPrefab =
      core::CollectionKit::GetElementSafe(wrappingList, CaptureByRandom::GetRarity(ctx.RewardData));
  ctx.ShowSkip = true;
  ctx.OnConfirmAction = [panel = engine::Ref(this), index] {
    // The panel may be gone by the time the player confirms.
    if (panel) panel->TryShowReward(index + 1);
  };
  core::Open<economy::ResDetailDialog>(std::move(ctx));
}

void CaptureGachaPanel::OnSkipped() {
  if (!rewards.empty()) TryShowReward(listCount);
}

void CaptureGachaDialog::Show() {
  Dialog::Show();
  net::PageOpenReport::Report(net::PageOpenEvent::Gacha);
  capturePanel->Setup();
  core::Bus().Subscribe<economy::EventShowRewardList>(
      Bind<&CaptureGachaDialog::OnShowRewardList>(this));
}

void CaptureGachaDialog::ShowRate() { core::OpenOnce<CaptureGachaRateDialog>(); }

void CaptureGachaDialog::OnShowRewardList(const economy::EventShowRewardList& event) {
  // The flag is about this dialog, not the list: false deactivates it, and true brings it back and
  // then counts the listed rewards as shown.
  if (!event.IsActive) return InactiveDialog();
  ActiveDialog();
  capturePanel->OnSkipped();
}

}  // namespace racer::athletes
