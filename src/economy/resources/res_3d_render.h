#pragma once

#include <functional>

#include "core/items/reward_data.h"
#include "core/screen/sub_scene.h"
#include "engine/scene/transform.h"
#include "engine/ui/pointer_events.h"

namespace racer::roster {
class SoldierRunBase;
struct BigAnimalData;
}  // namespace racer::roster
namespace racer::ui {
class LoadingBase;
}

namespace racer::economy {

// Puts the 3D model of an item on a stage: an athlete in its clothes, or a thing.
class Res3DRender : public engine::Component {
 public:
  using Created = std::function<void(engine::SceneObject* model)>;

  engine::Ref<engine::SceneObject> resContent;  // the place of the model
  engine::Ref<roster::SoldierRunBase> AnimalRunBase;

  // The action gets the model in one of the next frames, unless another one was asked for since;
  // null when there is none.
  void CreateReward(const core::RewardData& reward, Created complete);
  static roster::BigAnimalData ParseBigAnimalData(const core::RewardData& reward);
  void Clear();

  void ShowTransformEffect();  // a burst around the model
  void ShowSpreadFlowers();

  void OnDestroyed() override { Clear(); }

 private:
  void CreateAnimal(const core::RewardData& reward, Created complete);
  void CreateItem(const core::RewardData& reward, Created complete);

  engine::Ref<engine::SceneObject> transformEffect, spreadFlowers;  // may be missing
  engine::Ref<ui::LoadingBase> ItemModel;
  std::uint32_t loads = 0;

  BOOST_DESCRIBE_CLASS(Res3DRender, (Component), (), (),
                       (resContent, transformEffect, spreadFlowers))
};

// A stage with its own camera. It is live as long as it exists.
class Res3DRenderStandalone : public Res3DRender, public core::ISubScene {
 public:
  int GetInstanceID() const override { return GetInstanceId(); }
  core::SubSceneType GetSceneType() const override { return core::SubSceneType::Reward; }
  engine::Camera* GetSceneCamera() const override;
  void ActivateScene() override;
  void DeactivateScene() override;

  void OnCreated() override;
  void OnDestroyed() override;

 private:
  engine::Ref<engine::Camera> mainCamera;

  BOOST_DESCRIBE_CLASS(Res3DRenderStandalone, (Res3DRender), (), (), (mainCamera))
};

// A stage inside the interface; the player turns the model by dragging over it.
class Res2DRender : public Res3DRender, public engine::DragHandler {
 public:
  void OnDrag(engine::PointerEvent& event) override;

 private:
  float rotateSpeed = 0.15f;  // degrees a pixel

  BOOST_DESCRIBE_CLASS(Res2DRender, (Res3DRender), (), (), (rotateSpeed))
};

// What something is wrapped in before it shows itself: a capsule or a gift.
class Res3DWrapping : public engine::Component {
 public:
  virtual void Setup(engine::Vector3 position, engine::SceneObject& parent) = 0;
  virtual void ShowOpenAnim(std::function<void()> onComplete) = 0;

 private:
  BOOST_DESCRIBE_CLASS(Res3DWrapping, (Component), (), (), ())
};

}  // namespace racer::economy
