#include "engine/audio/audio_source.h"

#include "engine/audio/audio_system.h"

namespace racer::engine {

RACER_COMPONENT(AudioSource);
RACER_COMPONENT(AudioListener);

AudioSource::~AudioSource() {
  if (AudioSystem::Exists()) AudioSystem::Instance().End(voice);
}

void AudioSource::ApplyGain() { AudioSystem::Instance().SetGain(voice, GetGain()); }

void AudioSource::SetVolume(float value) {
  volume = value;
  ApplyGain();
}

void AudioSource::SetIsMuted(bool value) {
  isMuted = value;
  ApplyGain();
}

void AudioSource::PlayFrom(double position, double delay) {
  Stop();
  if (!clip || !IsActiveAndEnabled()) return;
  playing = clip;
  voice = AudioSystem::Instance().Start(*clip, position, delay, isLooping, GetGain());
  if (isInWorld) AudioSystem::Instance().Place(voice, this);
  startTime = AudioSystem::Instance().GetClock() + delay - position;
  isStarted = true;
}

void AudioSource::Stop() {
  AudioSystem::Instance().End(voice);
  playing = nullptr;
  isStarted = false;
  pausedAt.reset();
}

double AudioSource::GetPosition() const {
  if (!isStarted) return 0;
  if (pausedAt) return *pausedAt;
  const double position = AudioSystem::Instance().GetClock() - startTime;
  return isLooping && playing && position > 0 ? std::fmod(position, playing->GetLength())
                                              : position;
}

bool AudioSource::IsPlaying() const {
  if (!isStarted || pausedAt || !playing) return false;
  return isLooping || GetPosition() < playing->GetLength();
}

void AudioSource::Pause() {
  if (!IsPlaying()) return;
  pausedAt = GetPosition();
  AudioSystem::Instance().SetPaused(voice, true);
}

void AudioSource::Resume() {
  if (!pausedAt) return;
  startTime = AudioSystem::Instance().GetClock() - *pausedAt;
  pausedAt.reset();
  AudioSystem::Instance().SetPaused(voice, false);
}

void AudioSource::PlayOneShot(AudioClip* shot, float volumeScale) {
  if (!shot || !IsActiveAndEnabled() || isMuted) return;
  const std::uint32_t loose =
      AudioSystem::Instance().Start(*shot, 0, 0, false, volume * volumeScale);
  if (!loose) return;
  if (isInWorld) AudioSystem::Instance().Place(loose, this);
  AudioSystem::Instance().Forget(loose);
}

void AudioSource::OnDisabled() { Stop(); }

void AudioSource::OnLateUpdate() {
  if (isInWorld) AudioSystem::Instance().Place(voice, this);
}

void AudioListener::OnLateUpdate() { AudioSystem::Instance().PlaceListener(*this); }

}  // namespace racer::engine
