#pragma once

#include <map>

#include "engine/audio/audio_source.h"
#include "engine/base/singleton.h"

namespace racer::core {

enum class AudioListenerType { Default = 0, Athlete = 1 };
BOOST_DESCRIBE_ENUM(AudioListenerType, Default, Athlete)

// Registers the AudioListener on its object with the AudioListenerController. The listener is
// disabled until the controller chooses it.
class AudioListenerEntity : public engine::Component {
 public:
  AudioListenerType GetListenerType() const { return listenerType; }
  engine::Ref<engine::AudioListener> Listener;  // null before the first frame

  void OnFirstFrame() override;
  void OnDestroyed() override;

 private:
  AudioListenerType listenerType = AudioListenerType::Default;
  BOOST_DESCRIBE_CLASS(AudioListenerEntity, (engine::Component), (), (), (listenerType))
};

// Chooses where the sounds of the 3D world are heard from: the camera, or an athlete in a race.
class AudioListenerController : public engine::MonoSingleton<AudioListenerController> {
 public:
  // The first listener becomes active at once.
  void RegisterListener(AudioListenerEntity& listener);
  // If the active listener is removed, a listener of type Default takes over.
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
