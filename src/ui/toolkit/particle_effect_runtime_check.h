#pragma once

#include <filesystem>

#include "engine/base/delegate.h"
#include "engine/scene/scene_object.h"
#include "engine/task/task.h"

namespace racer::engine {
class ParticleSystem;
}

namespace racer::ui {

// The highest number of particles that each measured effect had at once, in order of measurement.
struct EffectData {
  std::vector<std::string> effectPath;
  std::vector<int> effectCount;
};
BOOST_DESCRIBE_STRUCT(EffectData, (), (effectPath, effectCount))

// A tool for effect authors. Plays all particle systems of its object and records the highest
// number of particles at once.
class ParticleEffectRuntimeCheck : public engine::Component {
 public:
  int GetParticleCount() const { return particleCount; }  // in this frame
  int GetMaxParticleCount() const { return maxParticleCount; }

  // Waits, then adds the effect and its highest number of particles to the results file.
  engine::Task<> DestroyWaitSeconds(float seconds, std::filesystem::path results);
  static inline engine::Event<> OnTaskCompleted;

  static constexpr int executionOrder = 2000;  // after the particle systems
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
