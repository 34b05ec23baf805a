/*
 * Puts the model of one reward at a time under resContent, either a dressed athlete or an object,
 * and passes it to the caller's callback. CreateReward() clears the stage first and then starts a
 * load with a ticket on the counter `loads`; Clear() raises that counter, so a load that was
 * already under way no longer delivers. The standalone stage also enters itself in SubSceneManager
 * while it exists, and the 2D stage turns its content as the player drags.
 */
#include "economy/resources/res_3d_render.h"

#include "engine/render/camera.h"
#include "engine/tween/tween.h"
#include "roster/athletes/athlete_info.h"
#include "roster/model/soldier_run_base.h"
#include "roster/model/soldier_util.h"
#include "ui/items/res_display_handler.h"
#include "ui/loading/loading_system.h"

namespace racer::economy {

using core::SubSceneManager;

RACER_COMPONENT(Res3DRender);
RACER_COMPONENT(Res3DRenderStandalone);
RACER_COMPONENT(Res2DRender);

namespace {

// Sets the layer of all parts, because pooled models are also used by other stages, whose cameras
// render other layers.
void SetLayer(engine::SceneObject& object, int layer) {
  object.SetLayer(layer);
  for (engine::SceneObject* child : object.GetChildren()) SetLayer(*child, layer);
}

}  // namespace

void Res3DRender::CreateReward(const core::RewardData& reward, Created complete) {
  Clear();
  ui::ResDisplayHandler::DisplayByAnimal(reward) ? CreateAnimal(reward, std::move(complete))
                                                 : CreateItem(reward, std::move(complete));
}

roster::BigAnimalData Res3DRender::ParseBigAnimalData(const core::RewardData& reward) {
  const auto athlete = roster::AthleteInfoExt::ToAthlete(reward);
  return {.AthleteId = athlete->Id,
          .ModelId = athlete->BasicInfo.ModelId,
          .SkinId = athlete->SkinId,
          .FashionDict = athlete->GetFashionDict(),
          .TraitDict = athlete->BasicInfo.TraitDict};
}

void Res3DRender::CreateAnimal(const core::RewardData& reward, Created complete) {
  roster::SoldierUtil::CreateAnimal(
      ParseBigAnimalData(reward), {}, resContent.Get(), true, engine::LoadTicket(*this, loads),
      [this, complete = std::move(complete)](roster::SoldierRunBase& model) {
        AnimalRunBase = &model;
        SetLayer(model.GetObject(), resContent->GetLayer());
        complete(&model.GetObject());
      });
}

void Res3DRender::CreateItem(const core::RewardData& reward, Created complete) {
  static constexpr engine::Vector3 Place{0, 0.7f, 0};
  ui::LoadingSystem::System().Instantiate(
      ui::ResDisplayHandler::ModelAddress(reward.ItemId), engine::LoadTicket(*this, loads),
      [this, complete = std::move(complete)](ui::LoadingBase* model) {
        // A failed load is reported as null, and ItemModel stays empty because Clear() emptied it
        // before the load began.
        if (!model) return complete(nullptr);
        ItemModel = model;
        model->GetObject().SetActive(true);
        model->RetPos(Place, {}, resContent.Get());
        model->GetTransform().SetLocalScale(1);
        SetLayer(model->GetObject(), resContent->GetLayer());
        complete(&model->GetObject());
      });
}

void Res3DRender::Clear() {
  ++loads;
  // The reference is emptied before the cleanup, so a second Clear(), such as the one from
  // OnDestroyed(), finds nothing to give back.
  if (const auto animal = std::exchange(AnimalRunBase, {})) {
    // The pooled model lives on after this stage, so a tween left running would keep moving it for
    // its next user.
    engine::Tween::KillAll(animal->GetObject());
    SetLayer(animal->GetObject(), 0);
    animal->ResetSoldier();
  }
  if (const auto item = std::exchange(ItemModel, {})) {
    engine::Tween::KillAll(item->GetObject());
    SetLayer(item->GetObject(), 0);
    item->Recycle();
  }
}

void Res3DRender::ShowTransformEffect() {
  // Switching the object off first restarts an effect that is still active from an earlier call.
  transformEffect->SetActive(false);
  transformEffect->SetActive(true);
}

void Res3DRender::ShowSpreadFlowers() {
  spreadFlowers->SetActive(false);
  spreadFlowers->SetActive(true);
}

engine::Camera* Res3DRenderStandalone::GetSceneCamera() const { return mainCamera.Get(); }
void Res3DRenderStandalone::ActivateScene() { GetObject().SetActive(true); }
void Res3DRenderStandalone::DeactivateScene() { GetObject().SetActive(false); }

void Res3DRenderStandalone::OnCreated() {
  const auto scenes = SubSceneManager::Instance();
  if (!scenes) return;
  scenes->RegisterScene(*this);
  scenes->ActivateScene(*this);
}

void Res3DRenderStandalone::OnDestroyed() {
  Res3DRender::OnDestroyed();
  const auto scenes = SubSceneManager::Instance();
  if (!scenes) return;
  // Undoes OnCreated() in reverse order: the stage is deactivated while the manager still has it
  // registered.
  scenes->DeactivateScene(*this);
  scenes->UnRegisterScene(*this);
}

void Res2DRender::OnDrag(engine::PointerEvent& event) {
  engine::Transform& place = resContent->GetTransform();
  // The new turn is multiplied from the left, so it is applied after the rotation so far and stays
  // about the vertical axis. With a speed of 0.15, a delta.x of 100 turns the content by -15
  // degrees.
  place.SetRotation(engine::FromEuler({0, -rotateSpeed * event.delta.x, 0}) * place.GetRotation());
}

}  // namespace racer::economy
