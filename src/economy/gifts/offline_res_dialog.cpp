/*
 * Fills the gift box dialog from OfflineRes and sends the claim. SetView() redraws everything and
 * runs when the dialog is shown, after each sync and when the countdown ends, so it has to cope
 * with being called repeatedly. The dialog does not wait for the answer to a claim: it closes, and
 * the next sync updates the other views.
 */
#include "economy/gifts/offline_res_dialog.h"

#include "core/audio/audio_controller.h"
#include "core/events/event_bus.h"
#include "core/kits/time_kit.h"
#include "core/services/context.h"
#include "economy/gifts/offline_res.h"
#include "economy/resources/reward_display_item.h"
#include "engine/data/localisation.h"
#include "engine/text/text.h"
#include "ui/bubbles/bubble_controller.h"
#include "ui/toolkit/count_down_center.h"
#include "ui/widgets/animated_button.h"

namespace racer::economy {

using core::AudioConstant;
using core::AudioController;
using engine::Bind;
using engine::Localise;
using ui::CountDownCenter;

RACER_COMPONENT(OfflineResPanelTip);
RACER_COMPONENT(OfflineResDialog);

namespace {

// Not the key in OfflineRes, whose countdown the pile at home stops and restarts by itself.
constexpr const char* CountDownKey = "OfflineResPanel";

OfflineRes& GetGifts() { return core::Context::Services<OfflineRes>(); }

}  // namespace

void OfflineResPanelTip::Setup(const net::OfflineResLvCfg* next) {
  nextDetails->GetObject().SetActive(next != nullptr);
  titleText->SetText(next ? Localise("label_idle_levelup", next->Start)
                          : Localise("label_idle_levelmax"));
  if (next) nextDetails->Setup(next->IdleReward);
}

void OfflineResPanelTip::OnClickTip() {
  ui::BubbleController::Instance().ShowTextBubble({Localise("race_tip_8")},
                                                  bubblePoint->GetTransform());
}

void OfflineResDialog::Show() {
  Dialog::Show();
  // Subscribes before the first drawing, so that later syncs redraw the open dialog.
  core::Bus().Subscribe<EventOfflineResUpdate>(Bind<&OfflineResDialog::OnUpdated>(this));
  SetView();
}

void OfflineResDialog::SetView() {
  const OfflineRes& gifts = GetGifts();
  const net::OfflineResLvCfg* now = gifts.GetOfflineResCfg();
  if (!now) return;
  // The lookup clamps the level, so at the highest one it returns the same row again. With 10
  // rows, levels 10 and 11 both give the tenth, and the comparison of pointers below detects that.
  const net::OfflineResLvCfg* next = OfflineRes::GetOfflineResCfg(gifts.Level + 1);
  SetClaimBtn(gifts);
  bottomTipText->SetText(gifts.HasGifts() ? Localise("label_idle_time2", now->BoxLimit)
                                          : Localise("label_mail_no_reward"));
  resDetails->GetObject().SetActive(gifts.HasGifts());
  resDetails->Setup(now->IdleReward);
  resPanelTip->Setup(next == now ? nullptr : next);
}

void OfflineResDialog::SetClaimBtn(const OfflineRes& gifts) {
  const std::int32_t ready = gifts.GetOwnedBoxCnt();
  const bool couldClaimed = ready >= 1;
  boxes->SetActive(couldClaimed);
  packing->SetActive(!couldClaimed);
  for (std::size_t i = 0; i < moreBoxes.size(); ++i) {
    // The first box belongs to the boxes object, so entry 0 stands for the second. With 3 ready,
    // entries 0 and 1 are shown.
    moreBoxes[i]->SetActive(ready >= static_cast<int>(i) + 2);
  }
  claimBtn->GetObject().SetActive(gifts.HasGifts());
  claimBtn->SetFace(couldClaimed ? "sun" : "stone");
  claimBtnContent->SetActive(couldClaimed);
  refreshObj->SetActive(!couldClaimed);
  boxRedDot->SetActive(couldClaimed);
  boxRedDotCnt->SetText(std::to_string(ready));
  // Leaves the countdown of the previous call before joining again, and stays out of it if a box
  // is ready.
  StopCountDown();
  if (!couldClaimed && gifts.HasGifts()) {
    // With no box ready and a limit above 0, the time left is above 0 here, not -1.
    CountDownCenter::DefaultCenter().JoinCountDown(gifts.GetLeftTimeForNextBox(), CountDownKey,
                                                   Bind<&OfflineResDialog::CountDown>(this));
  }
}

void OfflineResDialog::StopCountDown() {
  CountDownCenter::DefaultCenter().ExitCountDown(CountDownKey,
                                                 Bind<&OfflineResDialog::CountDown>(this));
}

void OfflineResDialog::CountDown(std::int32_t leftTime) {
  refreshTime->SetText(leftTime > 0 ? core::TimeKit::TimeLeftFormat(leftTime)
                                    : Localise("label_league_finished"));
  // A box should be full now, so the whole view is worked out again, including the button.
  if (leftTime <= 0) SetView();
}

void OfflineResDialog::OnClaimClick() {
  OfflineRes& gifts = GetGifts();
  // The button stays clickable without a ready box, but then only plays a sound and leaves the
  // dialog open.
  if (gifts.GetOwnedBoxCnt() < 1) return AudioController::PlayShotWithLoad(AudioConstant::SfxFail);
  gifts.ClaimResReq();
  Close();
}

}  // namespace racer::economy
