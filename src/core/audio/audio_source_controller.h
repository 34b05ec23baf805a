#pragma once

#include <map>

#include "core/settings/game_options.h"
#include "engine/audio/audio_source.h"
#include "engine/base/singleton.h"

namespace racer::core {

BOOST_DESCRIBE_ENUM(AudioSourceType, Sfx, Music)

// Mutes the AudioSource beside it while the player has switched off music or effects.
class AudioSourceEntity : public engine::Component {
 public:
  AudioSourceType GetSourceType() const { return sourceType; }
  engine::Ref<engine::AudioSource> Source;
  bool IsOn() const { return Source && !Source->IsMuted() && Source->IsEnabled(); }

  void OnCreated() override;
  void OnDestroyed() override;

 private:
  AudioSourceType sourceType = AudioSourceType::Sfx;
  BOOST_DESCRIBE_CLASS(AudioSourceEntity, (engine::Component), (), (), (sourceType))
};

// Mutes or unmutes all sources when the player switches music or effects. Muted sources keep
// playing silently.
class AudioSourceController : public engine::MonoSingleton<AudioSourceController> {
 public:
  void RegisterSource(AudioSourceEntity& source);
  void UnRegisterSource(const AudioSourceEntity& source);
  void CheckSourceActive(AudioSourceType sourceType, bool isActive);

  void OnCreated() override;
  void OnDestroyed() override;

 private:
  std::map<int, engine::Ref<AudioSourceEntity>> AllSourceDict;  // by instance id
  BOOST_DESCRIBE_CLASS(AudioSourceController, (engine::Component), (), (), ())
};

}  // namespace racer::core
