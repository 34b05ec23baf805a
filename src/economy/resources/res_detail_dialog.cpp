/*
 * Presents one reward full screen on a stage of its own. Show() starts a chain of callbacks:
 * CreateModel() loads the hidden model, Unwrap() opens a wrapping or pauses, FillViews() writes
 * the details, and PresentAnimal() or PresentItem() reveals the model. Closing runs
 * OnConfirmAction, through which ResAnimHandler goes on to its next reward, unless isSkip is set.
 * Skipping either hands the batch to a list dialog or loads the single model again without the
 * ceremony.
 */
#include "economy/resources/res_detail_dialog.h"

#include "core/audio/audio_controller.h"
#include "economy/resources/res_3d_render.h"
#include "economy/resources/res_anim_handler.h"
#include "economy/resources/res_detail_views.h"
#include "engine/data/localisation.h"
#include "engine/data/templates.h"
#include "engine/loop/time.h"
#include "engine/render/mesh_renderer.h"
#include "engine/scene/copy.h"
#include "engine/task/load_ticket.h"
#include "engine/task/waits.h"
#include "roster/athletes/athlete_info.h"
#include "roster/model/anim_hero_anim.h"
#include "roster/model/dress_up_util.h"
#include "roster/model/soldier_run_base.h"
#include "ui/items/res_display_handler.h"

namespace racer::economy {

using core::AudioConstant;
using core::AudioController;
using core::ResMainType;
using core::RewardData;
using engine::Tween;
using engine::Vector3;
using ui::ResDisplayHandler;

RACER_COMPONENT(ResDetailDialog);

namespace {

// Turns the item so that its best side faces the camera.
Vector3 GetRotation(const RewardData& reward) {
  if (reward.GetMainType() != ResMainType::Fashion) return {0, -16, 0};
  const auto part = roster::DressUpUtil::FindPart(reward.ItemId);
  return part == roster::FashionPartType::Backpack ? Vector3(8, 164, 0) : Vector3(16, -16, 0);
}

// Whether the reward has a model to show. Clothing without a known body part cannot be displayed.
bool CanBeShown(const RewardData& reward) {
  return ResDisplayHandler::Supports3D(reward.ItemId) &&
         (reward.GetMainType() != ResMainType::Fashion ||
          roster::DressUpUtil::FindPart(reward.ItemId));
}

}  // namespace

void ResDetailDialog::Show() {
  Dialog::Show();
  InactiveOtherDialog(*this);
  res3DRender = engine::Instantiate(*res3DRenderPre).GetComponent<Res3DRenderStandalone>();
  skipBtnView->SetActive(dialogContext.ShowSkip);
  uiView->SetActive(false);
  // Closing still reaches OnClosed(), which runs OnConfirmAction, so a reward that cannot be
  // displayed does not hold up those after it.
  if (!CanBeShown(dialogContext.RewardData)) return Close();
  engine::StartTask(CreateModel([this] {
    Unwrap([this] {
      // Checked again because the athlete may have disappeared while the wrapping opened.
      if (IsAthleteMissing()) return GiveUp();
      FillViews();
      AudioController::PlayShotWithLoad(AudioConstant::SFXPopUp2);
      IsAnimal() ? PresentAnimal() : PresentItem();
    });
  }));
}

bool ResDetailDialog::IsAnimal() const {
  return ResDisplayHandler::DisplayByAnimal(dialogContext.RewardData);
}

std::vector<RewardData> ResDetailDialog::GetRewardsWithModel() const {
  std::vector<RewardData> shown;
  std::ranges::copy_if(
      dialogContext.RewardDataList, std::back_inserter(shown),
      [](const RewardData& reward) { return ResDisplayHandler::Supports3D(reward.ItemId); });
  return shown;
}

// Whether the new athlete no longer exists. The server may have discarded it when the connection
// dropped.
bool ResDetailDialog::IsAthleteMissing() const {
  return IsAnimal() &&
         roster::AthleteInfoExt::ToAthlete(dialogContext.RewardData)->BasicInfo.ModelId == 0;
}

void ResDetailDialog::GiveUp() {
  isSkip = false;  // otherwise, OnClosed() would not run OnConfirmAction
  Close();
}

// Waits a moment for a new athlete, because the server may send it after the reward.
engine::Task<> ResDetailDialog::CreateModel(Action next) {
  constexpr double Longest = 2;
  const engine::LoadTicket ticket(*this, loads);
  const double latest = engine::Time::SinceStart() + Longest;
  // The ticket is tested before the members are used, because the dialog may be destroyed while
  // this waits for a frame. Items pass at once, since IsAthleteMissing() is false for them. For an
  // athlete, a wait that starts at 10 seconds ends at 12 at the latest.
  while (ticket && IsAthleteMissing() && engine::Time::SinceStart() < latest) {
    co_await engine::NextFrame();
  }
  if (!ticket) co_return;
  if (IsAthleteMissing()) co_return GiveUp();
  res3DRender->CreateReward(dialogContext.RewardData,
                            [this, next = std::move(next)](engine::SceneObject* made) {
                              if (!made || IsAthleteMissing()) return GiveUp();
                              model = made;
                              // Hidden until it is presented, so that it does not show beside a
                              // closed wrapping.
                              model->SetActive(false);
                              next();
                            });
}

void ResDetailDialog::Unwrap(Action next) {
  constexpr float Wait = 0.5f;
  const auto* wrapping =
      dialogContext.WrappingPrefab.empty()
          ? nullptr
          : engine::FindOptionalTemplate<Res3DWrapping>(dialogContext.WrappingPrefab);
  if (!wrapping) {
    // Kept in `steps` so that OnSkipClick() can cancel the pause.
    steps = engine::DelayedCall(*this, Wait, std::move(next));
    return;
  }
  engine::SceneObject& place = *res3DRender->resContent;
  Res3DWrapping& opened = engine::Instantiate(*wrapping, &place);
  res3DWrapping = &opened.GetObject();
  opened.Setup(place.GetTransform().GetPosition(), place);
  // The opening animation may finish after the dialog is gone, so the callback holds a reference
  // that it can test instead of a bare `this`.
  opened.ShowOpenAnim([self = engine::Ref(this), next = std::move(next)] {
    if (self && !self->isSkip) next();
  });
}

void ResDetailDialog::FillViews() {
  const RewardData& reward = dialogContext.RewardData;
  // A skin may be displayed on an athlete, but its texts are those of an item.
  const bool isItem = !IsAnimal() || reward.GetMainType() == ResMainType::Skin;
  if (isItem) {
    itemView->ShowItemUI(reward);
  } else {
    animalView->Setup(*roster::AthleteInfoExt::ToAthlete(reward));
  }
  itemView->GetObject().SetActive(isItem);
  animalView->GetObject().SetActive(!isItem);
}

// The athlete spins in and cheers, and then its details appear.
void ResDetailDialog::PresentAnimal() {
  constexpr float SpinSeconds = 0.8f, CheerSeconds = 1;
  model->SetActive(true);
  engine::SceneObject& body = *res3DRender->AnimalRunBase->body;
  body.GetTransform().SetLocalScale(0.5f);
  Tween::Scale(body, 1, SpinSeconds);
  Tween::RotateBy(*model, {0, 360, 0}, SpinSeconds);
  res3DRender->AnimalRunBase->DisableDynamicBones();
  // The spin ends at 0.8 seconds, when the cheer starts, and the details follow at 1.8 seconds.
  // The dynamic bones are off while the body grows and turns, and come back once it has stopped.
  steps = engine::Sequence(*this)
              .AppendInterval(SpinSeconds)
              .AppendCallback([this] {
                res3DRender->AnimalRunBase->SetDynamicBones(true);
                res3DRender->AnimalRunBase->anim->Victory();
                AudioController::PlayShotWithLoad(AudioConstant::SFXSoft3);
                if (dialogContext.ShowFlower) res3DRender->ShowSpreadFlowers();
              })
              .AppendInterval(CheerSeconds)
              .AppendCallback([this] { ShowInformation(); });
}

void ResDetailDialog::PresentItem() {
  model->SetActive(true);
  model->GetTransform().SetEuler(GetRotation(dialogContext.RewardData));
  // Scales the model to a common size: some items fit an athlete's ear, others are as large as the
  // athlete.
  constexpr float Size = 1.5f;
  constexpr Vector3 Middle{0, 0.85f, 0};
  engine::Transform& place = model->GetTransform();
  // Measured after the rotation, which changes the bounds, and while the model still has the scale
  // of 1 that CreateItem() gave it.
  const engine::Bounds bounds = engine::MeasureModel(*model);
  // Extents are half sizes, hence the half of Size. Extents of 0.5 by 0.25 give 0.75 / 0.5 = 1.5,
  // so the width of 1 becomes 1.5. Depth is ignored.
  const float scale = Size / 2 / std::max(bounds.extent.x, bounds.extent.y);
  // Puts the centre of the scaled model at Middle, wherever its pivot is. If the centre lies 0.2
  // above the pivot and the scale is 1.5, the pivot goes 0.3 below Middle, at a height of 0.55
  // above the stage.
  place.SetPosition(res3DRender->resContent->GetTransform().GetPosition() + Middle -
                    (bounds.center - place.GetPosition()) * scale);
  place.SetLocalScale(scale / 6);
  Tween::Scale(*model, scale, 0.3f).SetEase(engine::Ease::OutBack);
  ShowInformation();
}

void ResDetailDialog::ShowInformation() {
  uiView->SetActive(true);
  // With a single model in the batch, there is nothing left to skip once its details are visible.
  if (GetRewardsWithModel().size() == 1) skipBtnView->SetActive(false);
  if (animalView->GetObject().IsActive()) animalView->ShowStar();
}

void ResDetailDialog::OnConfirmClick() { Close(); }

void ResDetailDialog::OnSkipClick() {
  const std::vector<RewardData> shown = GetRewardsWithModel();
  isSkip = true;
  if (shown.size() > 1) {
    // The list dialog takes over OnConfirmAction. Because isSkip stays true, OnClosed() does not
    // run the action here as well.
    RewardListCtx list{
        {}, engine::Localise("label_gacha_skip_title"), shown, dialogContext.OnConfirmAction};
    Close();
    return core::OpenOnce<RewardListDialog>(std::move(list));
  }
  skipBtnView->SetActive(false);
  // Stops the pending steps, which would otherwise go on to act on the model that is about to be
  // replaced.
  steps.Kill();
  engine::Destroy(res3DWrapping);
  // Loads from the start, since the first load may not have finished. CreateReward() clears the
  // stage, so a model that is already there is given back first.
  engine::StartTask(CreateModel([this] {
    // From here on, closing counts as confirming again, so OnClosed() runs OnConfirmAction.
    isSkip = false;
    FillViews();
    if (!IsAnimal()) return PresentItem();
    model->SetActive(true);
    res3DRender->AnimalRunBase->anim->Idle();
    ShowInformation();
  }));
}

void ResDetailDialog::OnClosed() {
  // A reward that was being presented before this one still hides the other dialogs.
  auto* const earlier = core::FindOpen<ResDetailDialog>();
  earlier ? earlier->ActiveDialog() : ActiveOtherDialog(*this);
  if (isSkip) return;
  // Runs before the queue is looked at: when the action leads to ShowNext(), that takes the queued
  // rewards into the current run, and the call below finds none.
  if (dialogContext.OnConfirmAction) dialogContext.OnConfirmAction();
  ResAnimHandler::ShowQueuedRewards();
}

void ResDetailDialog::OnDestroyed() {
  // The stage was created without a parent, so it does not go away with the dialog. Destroying it
  // also gives its model back through Res3DRender::OnDestroyed().
  if (res3DRender) engine::Destroy(&res3DRender->GetObject());
}

}  // namespace racer::economy
