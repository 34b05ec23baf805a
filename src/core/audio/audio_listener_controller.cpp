/*
 * Keeps at most one registered listener enabled. Entities register on their first frame, and every
 * switch turns the old listener off before the new one goes on.
 */
#include "core/audio/audio_listener_controller.h"

namespace racer::core {

RACER_COMPONENT(AudioListenerEntity);
RACER_COMPONENT(AudioListenerController);

void AudioListenerEntity::OnFirstFrame() {
  Listener = GetComponent<engine::AudioListener>();
  // Must come before the registration, which may enable the listener at once.
  Listener->SetEnabled(false);
  AudioListenerController::Instance()->RegisterListener(*this);
}

void AudioListenerEntity::OnDestroyed() {
  if (auto controller = AudioListenerController::Instance()) controller->UnRegisterListener(*this);
}

void AudioListenerController::RegisterListener(AudioListenerEntity& listener) {
  AllListenerDict[listener.GetInstanceId()] = &listener;
  if (!activeListener) ActiveListener(listener);
}

void AudioListenerController::UnRegisterListener(const AudioListenerEntity& listener) {
  AllListenerDict.erase(listener.GetInstanceId());
  // With no active listener, any removal also repeats the search for a default one.
  if (!activeListener || activeListener == &listener) ActiveListener(AudioListenerType::Default);
}

void AudioListenerController::SwitchOff() {
  if (activeListener && activeListener->Listener) activeListener->Listener->SetEnabled(false);
  activeListener = nullptr;
}

void AudioListenerController::ActiveListener(AudioListenerEntity& entity) {
  SwitchOff();
  activeListener = &entity;
  entity.Listener->SetEnabled(true);
}

void AudioListenerController::ActiveListener(AudioListenerType listenerType) {
  SwitchOff();
  for (const auto& [id, listener] : AllListenerDict) {
    // If several listeners match, each call switches off the one before, so the highest instance
    // id wins. If none matches, all stay off.
    if (listener->GetListenerType() == listenerType) ActiveListener(*listener);
  }
}

}  // namespace racer::core
