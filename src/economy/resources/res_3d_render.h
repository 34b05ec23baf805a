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

// Shows the 3D model of an item on a stage: a dressed athlete or an object.
class Res3DRender : public engine::Component {
 public:
  using Created = std::function<void(engine::SceneObject* model)>;

  engine::Ref<engine::SceneObject> resContent;  // parent of the model
  engine::Ref<roster::SoldierRunBase> AnimalRunBase;

  // Passes the model to `complete` in a later frame, or null if there is none. Not called if
  // another model has been requested since.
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

// A stage with its own camera. Active for as long as it exists.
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

// A stage within the interface. The player rotates the model by dragging.
class Res2DRender : public Res3DRender, public engine::DragHandler {
 public:
  void OnDrag(engine::PointerEvent& event) override;

 private:
  float rotateSpeed = 0.15f;  // degrees per pixel

  BOOST_DESCRIBE_CLASS(Res2DRender, (Res3DRender), (), (), (rotateSpeed))
};

// The wrapping from which a reward is revealed: a capsule or a gift.
class Res3DWrapping : public engine::Component {
 public:
  virtual void Setup(engine::Vector3 position, engine::SceneObject& parent) = 0;
  virtual void ShowOpenAnim(std::function<void()> onComplete) = 0;

 private:
  BOOST_DESCRIBE_CLASS(Res3DWrapping, (Component), (), (), ())
};

}  // namespace racer::economy
