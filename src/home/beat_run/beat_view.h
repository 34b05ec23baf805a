#pragma once

#include <functional>

#include "engine/animation/clip.h"
#include "engine/physics/contacts.h"

namespace racer::engine {
class Material;
class MeshRenderer;
class ParticleSystem;
}  // namespace racer::engine

namespace racer::home {

// Stars that fly from a touched beat. They follow the runner until they have faded.
class HitEffectView : public engine::Component {
 public:
  void Play(engine::Transform& at);
  void OnUpdate() override;

 private:
  engine::Ref<engine::ParticleSystem> effect;
  engine::Ref<engine::Transform> target;

  BOOST_DESCRIBE_CLASS(HitEffectView, (Component), (), (), (effect))
};

// A beat on the lane. If the runner touches it, it scores and its halves fly apart. Then it is
// reused.
class BeatView : public engine::Component, public engine::ContactListener {
 public:
  void InitMaterial(engine::Material& material);
  void Init(std::int32_t group, std::function<void(BeatView&)> recycle);
  void OnTriggerEnter(const engine::Contact& contact) override;

 private:
  static constexpr float duration = 1;  // of the halves' flight, in seconds

  void MoveAnimation();
  void FlyOff(engine::Transform& half, float side, std::function<void()> onComplete);
  void Recycle();

  engine::Ref<engine::Transform> beatLeft, beatRight;
  engine::Ref<HitEffectView> effect;

  std::int32_t groupId = 0;
  engine::JointPose restLeft, restRight;
  std::function<void(BeatView&)> recycleAction;

  BOOST_DESCRIBE_CLASS(BeatView, (Component), (), (), (beatLeft, beatRight, effect))
};

}  // namespace racer::home
