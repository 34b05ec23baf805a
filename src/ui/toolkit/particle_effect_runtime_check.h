#pragma once

#include <filesystem>

#include "engine/base/delegate.h"
#include "engine/scene/scene_object.h"
#include "engine/task/task.h"

namespace racer::engine {
class ParticleSystem;
}

namespace racer::ui {

// The most particles that each measured effect had at once, in the order of measuring.
struct EffectData {
  std::vector<std::string> effectPath;
  std::vector<int> effectCount;
};
BOOST_DESCRIBE_STRUCT(EffectData, (), (effectPath, effectCount))

// For those who make effects: plays all particle systems of its object and remembers the most
// particles that were alive at once.
class ParticleEffectRuntimeCheck : public engine::Component {
 public:
  int GetParticleCount() const { return particleCount; }  // in this frame
  int GetMaxParticleCount() const { return maxParticleCount; }

  // Adds the effect with its most particles to the file of results once the seconds have passed.
  engine::Task<> DestroyWaitSeconds(float seconds, std::filesystem::path results);
  static inline engine::Event<> OnTaskCompleted;

  static constexpr int executionOrder = 2000;  // after the particles
  void OnEnabled() override;
  void OnLateUpdate() override;

 private:
  std::vector<engine::Ref<engine::ParticleSystem>> particleSystems;
  int particleCount = 0, maxParticleCount = 0;

  BOOST_DESCRIBE_CLASS(ParticleEffectRuntimeCheck, (Component), (), (), ())
};

// Counts the effects that are still being measured.
class ParticleEffectRuntimeCheckMgr : public engine::Component {
 public:
  int effectCount = 0;

  void OnCreated() override;

 private:
  void OnTaskCompleted() { --effectCount; }

  BOOST_DESCRIBE_CLASS(ParticleEffectRuntimeCheckMgr, (Component), (effectCount), (), ())
};

}  // namespace racer::ui
