/*
 * Moves the curtain, loads the prize behind it and animates what is on display. ChangeCurtain and
 * ShowItem are tasks that wait for a flag, which a callback sets: OnCurtainComplete when the
 * animation reports its end, OnModel when loading has finished. ShowItemAnim works on the model
 * that ShowItem left behind, so it has to come after it. The shelf is filled once on the first
 * frame and hidden by the first prize.
 */
#include "athletes/boutique/boutique_machine.h"

#include "athletes/boutique/boutique_mgr.h"
#include "core/audio/audio_controller.h"
#include "core/kits/collection_kit.h"
#include "economy/resources/res_3d_render.h"
#include "engine/animation/animator.h"
#include "engine/render/mesh_renderer.h"
#include "engine/scene/copy.h"
#include "engine/task/waits.h"
#include "roster/model/anim_hero_anim.h"
#include "roster/model/dress_up_util.h"
#include "roster/model/soldier_run_base.h"
#include "ui/items/res_display_handler.h"
#include "ui/toolkit/anim_event_helper.h"

namespace racer::athletes {

using core::AudioController;
using core::ResMainType;
using core::RewardData;
using engine::Task;
using engine::Tween;
using engine::Vector3;
using roster::FashionPartType;

RACER_COMPONENT(BoutiqueMachine);

namespace {

// How an item is placed on the plate, so that its best side faces the camera.
struct Pose {
  float size;
  Vector3 position, rotation;
};

Pose GetPose(const RewardData& reward) {
  if (reward.GetMainType() != ResMainType::Fashion) return {1.15f, {0, 0.75f, 0}, {8, 20, 0}};
  // An item without a known part falls through to the default pose.
  switch (roster::DressUpUtil::FindPart(reward.ItemId).value_or(roster::FashionPartType::None)) {
    case FashionPartType::Backpack:
      return {1.7f, {0, 0.9f, 0.2f}, {8, 164, 0}};
    default:
      return {1.9f, {0, 0.5f, 0}, {10, 16, 0}};
  }
}

// Scales the prize to its place and puts it down there.
void PutOnShelf(engine::Transform& prize, float turn) {
  constexpr float HalfWidth = 0.4f, HalfHeight = 0.5f;
  prize.SetLocalEuler({0, turn, 0});
  // Measured after the turn, because turning the model changes how wide it appears.
  const engine::Bounds bounds = engine::MeasureModel(prize.GetObject());
  // The tighter side decides: extents of 0.8 by 0.5 give min(0.4 / 0.8, 0.5 / 0.5), so the scale
  // is 0.5.
  const float scale = std::min(HalfWidth / bounds.extent.x, HalfHeight / bounds.extent.y);
  const Vector3 foot = bounds.center - Vector3(0, bounds.extent.y, 0);
  // Puts the middle of the model's underside on the place's origin. The offset is scaled too,
  // since it shrinks along with the model.
  prize.SetLocalPosition((prize.GetPosition() - foot) * scale);
  prize.SetLocalScale(scale);
}

}  // namespace

void BoutiqueMachine::OnFirstFrame() {
  animEventHelper->RegisterEvent("Complete",
                                 engine::Bind<&BoutiqueMachine::OnCurtainComplete>(this));
  FillShelf();
}

void BoutiqueMachine::FillShelf() {
  std::vector<net::RewardRatio> prizes = BoutiqueMgr::Config().ClawSkinRatioCfg;
  std::erase_if(prizes, [](const net::RewardRatio& row) {
    return RewardData{row.Id, 1}.GetMainType() != ResMainType::Fashion ||
           !ui::ResDisplayHandler::Supports3D(row.Id);
  });
  // The lowest rate comes first, so the rarest clothes get the places if there are more clothes
  // than places. Equal rates keep their configured order.
  std::ranges::stable_sort(prizes, {}, &net::RewardRatio::Rate);
  for (std::size_t i = 0; i < std::min(prizes.size(), shelfPlaces.size()); ++i) {
    const RewardData prize{prizes[i].Id, 1};
    shelfPlaces[i]->CreateReward(prize, [prize](engine::SceneObject* model) {
      if (model) PutOnShelf(model->GetTransform(), GetPose(prize).rotation.y);
    });
  }
}

Task<> BoutiqueMachine::ChangeCurtain(bool close) {
  // Cleared before the trigger, or the end of the previous movement would complete this one at
  // once.
  curtainComplete = false;
  // Holds the target from the start of the movement, so it is already right if the waiting task is
  // stopped halfway.
  isClosed = close;
  machineAnimator->SetTrigger(close ? "close" : "open");
  AudioController::PlayShotWithLoad(close ? "SFX_Boutique_closing" : "SFX_Boutique_opening");
  if (close) itemAnim.Kill();
  co_await engine::Until([this] { return curtainComplete; });
}

Task<> BoutiqueMachine::ShowItem(RewardData reward) {
  itemAnim.Kill();
  shelf->SetActive(false);
  // Set before the request, so that a callback that runs immediately isn't overwritten and the
  // wait can end.
  isLoading = true;
  res3DRender->CreateReward(reward,
                            [this, reward](engine::SceneObject* model) { OnModel(reward, model); });
  co_await engine::Until([this] { return !isLoading; });
}

void BoutiqueMachine::OnModel(const RewardData& reward, engine::SceneObject* model) {
  // A missing model ends the wait as well. The reveal then goes on without an item or a light
  // effect instead of hanging.
  isLoading = false;
  ItemModel = model;
  if (!model) return;
  if (!ui::ResDisplayHandler::DisplayByAnimal(reward)) {
    const Pose pose = GetPose(reward);
    model->GetTransform().SetLocalPosition(pose.position);
    model->GetTransform().SetLocalEuler(pose.rotation);
    model->GetTransform().SetLocalScale(pose.size);
  }
  // EffectObj can hold one effect, so the previous one has to go before it is replaced.
  DestroyEffect();
  const auto source = core::CollectionKit::GetElementSafe(
      rarityEffect, static_cast<int>(ui::ResDisplayHandler::GetRarity(reward.ItemId)));
  EffectObj = &engine::Instantiate(*source, res3DRender->resContent.Get());
}

void BoutiqueMachine::ShowItemAnim() {
  if (const auto animal = res3DRender->AnimalRunBase) {
    res3DRender->ShowSpreadFlowers();
    return animal->anim->Victory();
  }
  if (!ItemModel) return;
  itemAnim.Kill();
  // The item floats between its resting height and 0.1 above it: a backpack placed at 0.9 rises to
  // 1.0 and sinks back.
  const float height = ItemModel->GetTransform().GetLocalPosition().y + 0.1f;
  itemAnim = Tween::LocalMoveY(*ItemModel, height, 2)
                 .SetEase(engine::Ease::InOutCubic)
                 .SetLoops(engine::Endless, engine::LoopType::BackAndForth);
}

void BoutiqueMachine::ShowTransformEffect() { res3DRender->ShowTransformEffect(); }

// Empties EffectObj in the same step, so it never refers to an effect that has been destroyed.
void BoutiqueMachine::DestroyEffect() { engine::Destroy(std::exchange(EffectObj, {})); }

void BoutiqueMachine::Reset() {
  itemAnim.Kill();
  res3DRender->Clear();
  res3DRender->resContent->GetTransform().SetLocalRotation({1, 0, 0, 0});
}

}  // namespace racer::athletes
