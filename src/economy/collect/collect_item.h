#pragma once

#include <functional>

#include "core/items/reward_data.h"
#include "engine/scene/scene_object.h"
#include "engine/tween/tween.h"

namespace racer::engine {
class SpriteRenderer;
}

namespace racer::economy {

// An icon that pops up, pauses, and flies to its counter.
class CollectItem : public engine::Component {
 public:
  core::ResType GetResourceType() const { return resourceType; }
  void Setup(core::ResType type);
  // `index` is the icon's number within its batch and determines its delay.
  void Do(engine::Vector3 from, engine::Vector3 to, int index, std::function<void()> onComplete);
  void OnDestroyed() override { mainTween.Kill(); }

 private:
  float GetSeconds(int frames) const { return static_cast<float>(frames) / fps; }

  core::ResType resourceType = core::ResType::None;
  engine::Ref<engine::SpriteRenderer> render;
  float fps = 30;  // frames per second, for the durations in Do()
  float targetScale = 0.39f;
  engine::Tween mainTween;

  BOOST_DESCRIBE_CLASS(CollectItem, (Component), (), (), (render, fps, targetScale))
};

}  // namespace racer::economy
