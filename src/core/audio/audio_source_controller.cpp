/*
 * Keeps the mute state of each registered source in line with the player's audio options. Entities
 * register when created and leave when destroyed, and the controller updates the sources of the
 * matching type on each switch.
 */
#include "core/audio/audio_source_controller.h"

namespace racer::core {

RACER_COMPONENT(AudioSourceEntity);
RACER_COMPONENT(AudioSourceController);

// Registers before the first frame, because the source may start to play at once.
void AudioSourceEntity::OnCreated() {
  Source = &Require<engine::AudioSource>();
  if (auto controller = AudioSourceController::Instance()) controller->RegisterSource(*this);
}

void AudioSourceEntity::OnDestroyed() {
  if (auto controller = AudioSourceController::Instance()) controller->UnRegisterSource(*this);
}

void AudioSourceController::OnCreated() {
  MonoSingleton::OnCreated();
  GameOptions::Instance().OnAudioSwitch +=
      engine::Bind<&AudioSourceController::CheckSourceActive>(this);
}

void AudioSourceController::OnDestroyed() {
  // The event belongs to GameOptions, not to this component, so a handler left there could be
  // called on a destroyed controller.
  GameOptions::Instance().OnAudioSwitch -=
      engine::Bind<&AudioSourceController::CheckSourceActive>(this);
}

void AudioSourceController::RegisterSource(AudioSourceEntity& source) {
  // CheckSourceActive reaches only sources that are already in the map, so a new one needs its
  // state set here.
  source.Source->SetIsMuted(!GameOptions::Instance().IsAudioOn(source.GetSourceType()));
  AllSourceDict[source.GetInstanceId()] = &source;
}

void AudioSourceController::UnRegisterSource(const AudioSourceEntity& source) {
  AllSourceDict.erase(source.GetInstanceId());
}

void AudioSourceController::CheckSourceActive(AudioSourceType sourceType, bool isActive) {
  for (const auto& [id, source] : AllSourceDict) {
    if (source->GetSourceType() == sourceType) source->Source->SetIsMuted(!isActive);
  }
}

}  // namespace racer::core
