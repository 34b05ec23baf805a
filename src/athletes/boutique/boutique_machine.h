#pragma once

#include <vector>

#include "core/items/reward_data.h"
#include "engine/scene/scene_object.h"
#include "engine/task/task.h"
#include "engine/tween/tween.h"

namespace racer::economy {
class Res3DRender;
}  // namespace racer::economy
namespace racer::engine {
class Animator;
}
namespace racer::ui {
class AnimEventHelper;
}

namespace racer::athletes {

// The boutique's machine. Prizes appear behind its curtain. Until the first one does, a shelf shows
// the rarest clothes that can be won.
class BoutiqueMachine : public engine::Component {
 public:
  bool IsClosed() const { return isClosed; }
  // Completes when the curtain has moved.
  engine::Task<> ChangeCurtain(bool close);
  // Completes when the item is on display, with the light effect of its rarity.
  engine::Task<> ShowItem(core::RewardData reward);
  // Makes an athlete cheer, or an item float.
  void ShowItemAnim();
  void ShowTransformEffect();
  void DestroyEffect();
  void Reset();  // removes the prize

  void OnFirstFrame() override;
  void OnDestroyed() override { itemAnim.Kill(); }

 private:
  void FillShelf();
  void OnCurtainComplete() { curtainComplete = true; }
  void OnModel(const core::RewardData& reward, engine::SceneObject* model);

  engine::Ref<economy::Res3DRender> res3DRender;
  engine::Ref<engine::Animator> machineAnimator;
  engine::Ref<ui::AnimEventHelper> animEventHelper;
  std::vector<engine::Ref<engine::SceneObject>> rarityEffect;
  engine::Ref<engine::SceneObject> shelf;
  std::vector<engine::Ref<economy::Res3DRender>> shelfPlaces;

  engine::Tween itemAnim;
  engine::Ref<engine::SceneObject> ItemModel, EffectObj;
  bool curtainComplete = true, isClosed = false, isLoading = false;

  BOOST_DESCRIBE_CLASS(BoutiqueMachine, (Component), (), (),
                       (res3DRender, machineAnimator, animEventHelper, rarityEffect, shelf,
                        shelfPlaces))
};

}  // namespace racer::athletes
