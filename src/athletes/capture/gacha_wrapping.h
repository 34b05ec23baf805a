#pragma once

#include "economy/resources/res_3d_render.h"

namespace racer::engine {
class Animator;
}
namespace racer::ui {
class AnimEventHelper;
}

namespace racer::athletes {

// The wrapping around a drawn reward. It shakes, and then its lid flies off.
class GachaWrapping : public economy::Res3DWrapping {
 public:
  void Setup(engine::Vector3 position, engine::SceneObject& parent) override;
  void ShowOpenAnim(std::function<void()> onComplete) override;

  void OnCreated() override;

 private:
  void OnPrepare();
  void OnOpen();
  void OnOpenComplete() { onOpenComplete(); }

  engine::Ref<engine::Animator> animator;
  engine::Ref<ui::AnimEventHelper> animEventHelper;
  engine::Ref<engine::SceneObject> openEffect, prepareEffect;  // prepareEffect may be missing
  std::function<void()> onOpenComplete;

  BOOST_DESCRIBE_CLASS(GachaWrapping, (Res3DWrapping), (), (),
                       (animator, animEventHelper, openEffect, prepareEffect))
};

}  // namespace racer::athletes
