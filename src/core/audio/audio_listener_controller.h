#pragma once

#include <map>

#include "engine/audio/audio_source.h"
#include "engine/base/singleton.h"

namespace racer::core {

enum class AudioListenerType { Default = 0, Athlete = 1 };
BOOST_DESCRIBE_ENUM(AudioListenerType, Default, Athlete)

// Stands beside an engine listener, which is off until the controller chooses it.
class AudioListenerEntity : public engine::Component {
 public:
  AudioListenerType GetListenerType() const { return listenerType; }
  engine::Ref<engine::AudioListener> Listener;  // from its first frame on

  void OnFirstFrame() override;
  void OnDestroyed() override;

 private:
  AudioListenerType listenerType = AudioListenerType::Default;
  BOOST_DESCRIBE_CLASS(AudioListenerEntity, (engine::Component), (), (), (listenerType))
};

// Chooses from where the sound of the world is heard: the camera's view, or an athlete in a race.
class AudioListenerController : public engine::MonoSingleton<AudioListenerController> {
 public:
  // The first one is heard at once.
  void RegisterListener(AudioListenerEntity& listener);
  // Falls back to a default one when the active listener goes.
  void UnRegisterListener(const AudioListenerEntity& listener);
  void ActiveListener(AudioListenerEntity& entity);
  void ActiveListener(AudioListenerType listenerType);

 private:
  void SwitchOff();

  std::map<int, engine::Ref<AudioListenerEntity>> AllListenerDict;  // by instance id
  engine::Ref<AudioListenerEntity> activeListener;
  BOOST_DESCRIBE_CLASS(AudioListenerController, (engine::Component), (), (), ())
};

}  // namespace racer::core
