/*
 * Runs a draw at the boutique's machine, from the tap on a capture button to the last prize. The
 * panel sends the draw through BoutiqueMgr, whose listener brings the answer back to be turned
 * into a queue of prizes. TryShowReward looks at the front of the queue, Reveal presents it in the
 * 3D scene, and TabToContinue moves on until the queue is empty and the shop returns. `running`
 * holds the task that drives the scene.
 */
#include "athletes/boutique/boutique_dialog.h"

#include "athletes/boutique/boutique_shop_3d_content.h"
#include "athletes/capture/capture_by_random.h"
#include "athletes/widgets/capture_btn.h"
#include "core/audio/audio_controller.h"
#include "core/services/context.h"
#include "economy/resources/res_anim_handler.h"
#include "economy/resources/res_detail_views.h"
#include "engine/base/find_value.h"
#include "engine/scene/copy.h"
#include "net/analytics/page_open_report.h"
#include "roster/athletes/athlete_info.h"
#include "ui/items/res_display_handler.h"
#include "ui/items/reward_data_ext.h"

namespace racer::athletes {

using core::RewardData;
using engine::Task;

RACER_COMPONENT(BoutiqueRewardPanel);
RACER_COMPONENT(BoutiquePanel);
RACER_COMPONENT(BoutiqueDialog);

namespace {

BoutiqueMgr& GetMgr() { return core::Context::Services<BoutiqueMgr>(); }

}  // namespace

void BoutiqueRewardPanel::ShowRewardUI(const BoutiquePrize& prize) {
  const core::ResMainType type = prize.given.GetMainType();
  const bool isAnimal = type == core::ResMainType::Animal || type == core::ResMainType::Athlete;
  rewardContent->GetObject().SetActive(!isAnimal);
  animalContent->GetObject().SetActive(isAnimal);
  if (isAnimal) {
    animalContent->Setup(*roster::AthleteInfoExt::ToAthlete(prize.given));
    animalContent->ShowStar();
  } else {
    rewardContent->ShowItemUI(prize.given);
  }
  boutiqueTransformContent->SetActive(prize.IsTransformed());
}

void BoutiquePanel::OnCreated() {
  GetMgr().Listener.OnCaptureSkinComplete += engine::Bind<&BoutiquePanel::OnCaptureComplete>(this);
}

// Resumes the presentation, which stops while another dialog hides this one.
void BoutiquePanel::OnEnabled() {
  if (GetMgr().Drawing.IsExpected()) return;
  // With neither panel visible, a reveal or a return to the shop was cut short. An unfinished
  // prize is still first in the queue, so its reveal starts over.
  const bool isBetween = !shopContent->IsActive() && !rewardContent->GetObject().IsActive();
  if (boutiqueShop3D && isBetween) TryShowReward();
}

void BoutiquePanel::OnDestroyed() {
  if (boutiqueShop3D) engine::Destroy(&boutiqueShop3D->GetObject());
}

void BoutiquePanel::Setup() {
  captureBtnContent->Setup(BoutiqueMgr::Config().ClawSkinCostCfg,
                           [this](const net::CaptureCostCfg& costCfg) { OnCaptureClick(costCfg); });
  ShowShopContent();
  boutiqueShop3D = engine::Instantiate(*boutiqueShop3DPre).GetComponent<BoutiqueShop3DContent>();
}

void BoutiquePanel::Show(bool isShop, bool isReward) {
  shopContent->SetActive(isShop);
  rewardContent->GetObject().SetActive(isReward);
}

void BoutiquePanel::HideAll() {
  Show(false, false);
  boutiqueShop3D->DestroyEffect();
}

void BoutiquePanel::OnCaptureClick(const net::CaptureCostCfg& costCfg) {
  if (!athletes::CaptureByRandom::CheckCost(costCfg)) return;
  // Nothing on screen changes until the draw is accepted, so a refused one leaves the shop as it
  // was.
  if (!GetMgr().Capture(costCfg.ClawType, *this, [this] { OnCaptureFailed(); })) return;
  HideAll();
  OnCapture(true);
  running = engine::StartTask(*this, boutiqueShop3D->CurtainClose());
}

void BoutiquePanel::OnCaptureFailed() {
  OnCapture(false);
  // Stops the closing curtain's task first, so that two tasks don't drive the machine at once.
  engine::StopTask(running);
  running = engine::StartTask(*this, ReturnToShop());
}

Task<> BoutiquePanel::ReturnToShop() {
  co_await boutiqueShop3D->AwaitMachineStopped();
  co_await boutiqueShop3D->CurtainReset();
  ShowShopContent();
}

// May be called late, after the player was told that there is no answer.
void BoutiquePanel::OnCaptureComplete(const std::vector<RewardData>& rewards,
                                      const TransformItems& transformItems) {
  // A filled queue means that a reveal is under way. New prizes then only join the end, and
  // TabToContinue reaches them later.
  const bool isBusy = !prizes.empty();
  for (int i = 0; i < std::ssize(rewards); ++i) {
    // A converted prize keeps both sides: if index 0 turns item 13220 into 60 of item 801, the
    // first is drawn and the second given.
    const auto* const change = engine::FindValue(transformItems, i);
    prizes.push_back(change ? BoutiquePrize{ui::RewardDataExt::ToRewardData(change->before()),
                                            ui::RewardDataExt::ToRewardData(change->after())}
                            : BoutiquePrize{rewards[i], rewards[i]});
  }
  if (isBusy) return;
  HideAll();
  OnCapture(false);
  TryShowReward();
}

void BoutiquePanel::TryShowReward() {
  engine::StopTask(running);
  for (; !prizes.empty(); prizes.pop_front()) {
    // Whether there is a model depends on the drawn item, but what flies to the counter is what
    // the player received.
    if (ui::ResDisplayHandler::Supports3D(prizes.front().drawn.ItemId)) break;
    economy::ResAnimHandler::ShowAnim(prizes.front().given, pb::ResourceAnimationFly);
  }
  boutiqueShop3D->CanRotate(prizes.empty());
  running = engine::StartTask(*this, prizes.empty() ? ReturnToShop() : Reveal(prizes.front()));
}

// Takes a copy, because the task outlives the call and the queue may drop its front meanwhile.
Task<> BoutiquePanel::Reveal(BoutiquePrize prize) {
  co_await boutiqueShop3D->CurtainOpen(prize.drawn, prize.given);
  ShowRewardContent();
  rewardContent->ShowRewardUI(prize);
}

void BoutiquePanel::TabToContinue() {
  core::AudioController::PlayShotWithLoad(core::AudioConstant::SfxConfirm);
  HideAll();
  prizes.pop_front();
  TryShowReward();
}

void BoutiqueDialog::Show() {
  Dialog::Show();
  net::PageOpenReport::Report(net::PageOpenEvent::Boutique);
  // Must be set before the first draw, since the panel calls it without a check. Hiding the back
  // object also makes Closable false while a draw runs.
  shopPanel->OnCapture = [this](bool isDrawing) { backObj->SetActive(!isDrawing); };
  shopPanel->Setup();
}

}  // namespace racer::athletes
