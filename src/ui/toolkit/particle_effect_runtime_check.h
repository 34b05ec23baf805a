#pragma once

#include "engine/scene/scene_object.h"

namespace racer::engine {
class ParticleSystem;
}

namespace racer::ui {

// For those who make effects: plays all particle systems of its object and remembers the most
// particles that were alive at once.
class ParticleEffectRuntimeCheck : public engine::Component {
 public:
  int GetParticleCount() const { return particleCount; }  // in this frame
  int GetMaxParticleCount() const { return maxParticleCount; }

  static constexpr int executionOrder = 2000;  // after the particles
  void OnEnabled() override;
  void OnLateUpdate() override;

 private:
  std::vector<engine::Ref<engine::ParticleSystem>> particleSystems;
  int particleCount = 0, maxParticleCount = 0;

  BOOST_DESCRIBE_CLASS(ParticleEffectRuntimeCheck, (Component), (), (), ())
};

}  // namespace racer::ui
