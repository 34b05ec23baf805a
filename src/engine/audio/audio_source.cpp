/*
 * Turns the state of a source into voices of AudioSystem and keeps the two in step every frame.
 * The position in a clip is not read from the device but computed from the system's clock and
 * `startTime`, so a clip that is still loading already has one and starts there when it is ready.
 * PlayFrom and PlayOneShot try to start a voice at once. OnLateUpdate tries again for sounds that
 * had to wait, updates gain and place, and ends sounds that have run out.
 */
#include "engine/audio/audio_source.h"

#include "engine/audio/audio_system.h"

namespace racer::engine {

RACER_COMPONENT(AudioMixerGroup);
RACER_COMPONENT(AudioSource);
RACER_COMPONENT(AudioListener);

AudioSource::~AudioSource() {
  if (AudioSystem::Exists()) OnDisabled();
}

float AudioSource::GetGain() const {
  return isMuted ? 0 : volume * (mixerGroup ? mixerGroup->volume : 1);
}

void AudioSource::PlayFrom(double position, double delay) {
  Stop();
  if (!clip || !IsActiveAndEnabled()) return;
  playing = clip;
  startPosition = position;
  // With the clock at 100, position 5 and delay 2, this is 97. GetPosition then returns 3 now and
  // 5 when the delay is over.
  startTime = AudioSystem::Instance().GetClock() + delay - position;
  StartVoice();
}

void AudioSource::StartVoice() {
  if (!playing->IsReady()) return;
  const double position = GetPosition();
  // Before `startPosition`, the rest of the delay is passed on. Past it, for example after slow
  // loading, the voice starts further into the clip without a delay.
  voice = AudioSystem::Instance().Start(*playing, std::max(position, startPosition),
                                        std::max(startPosition - position, 0.0), isLooping,
                                        GetGain(), isInWorld ? this : nullptr);
}

void AudioSource::Stop() {
  AudioSystem::Instance().End(voice);
  playing = nullptr;
  pausedAt.reset();
}

double AudioSource::GetPosition() const {
  if (!playing) return 0;
  if (pausedAt) return *pausedAt;
  const double position = AudioSystem::Instance().GetClock() - startTime;
  return isLooping && playing->IsReady() && position > 0 ? std::fmod(position, playing->GetLength())
                                                         : position;
}

bool AudioSource::IsPlaying() const {
  if (!playing || pausedAt) return false;
  return isLooping || !playing->IsReady() || GetPosition() < playing->GetLength();
}

void AudioSource::Pause() {
  if (!IsPlaying()) return;
  pausedAt = GetPosition();
  AudioSystem::Instance().SetPaused(voice, true);
}

void AudioSource::Resume() {
  if (!pausedAt) return;
  // Shifts the start so that GetPosition continues from the paused position.
  startTime = AudioSystem::Instance().GetClock() - *pausedAt;
  pausedAt.reset();
  AudioSystem::Instance().SetPaused(voice, false);
}

void AudioSource::PlayOneShot(AudioClip* shot, float volumeScale) {
  // Seconds. If the clip or the sound device takes longer to load, the clip is not played, because
  // it would no longer match what the player sees.
  constexpr double LongestWait = 3;
  if (!shot || !IsActiveAndEnabled()) return;
  // While the clip is loading, `end` is the deadline for its start. StartShot replaces it with the
  // time at which the sound ends.
  shots.push_back({shot, 0, volumeScale, AudioSystem::Instance().GetClock() + LongestWait});
  StartShot(shots.back());
}

void AudioSource::StartShot(Shot& shot) {
  AudioSystem& system = AudioSystem::Instance();
  if (!shot.clip || !shot.clip->IsReady() || system.IsOpening()) return;
  shot.voice = system.Start(*shot.clip, 0, 0, false, GetGain() * shot.volumeScale,
                            isInWorld ? this : nullptr);
  // Without a voice, the shot ends now, so that EndShots soon removes it.
  shot.end = system.GetClock() + (shot.voice ? shot.clip->GetLength() : 0);
  // Marks the shot as started, so that the calls from OnLateUpdate do not start it again.
  shot.clip = nullptr;
}

void AudioSource::EndShots(double time) {
  std::erase_if(shots, [time](Shot& shot) {
    if (shot.end > time) return false;
    AudioSystem::Instance().End(shot.voice);
    return true;
  });
}

void AudioSource::OnEnabled() {
  if (startsItself) PlayFrom(0, startDelay);
}

void AudioSource::OnDisabled() {
  Stop();
  EndShots(std::numeric_limits<double>::infinity());
}

void AudioSource::OnLateUpdate() {
  AudioSystem& system = AudioSystem::Instance();
  // Seconds by which the device may lag behind the clock. Sounds are stopped this much later, so
  // that their end is heard.
  constexpr double LongestLatency = 0.5;
  EndShots(system.GetClock() - LongestLatency);
  if (IsPlaying()) {
    if (!voice) StartVoice();
  } else if (playing && !pausedAt && GetPosition() > playing->GetLength() + LongestLatency) {
    Stop();
  }
  const Component* place = isInWorld ? this : nullptr;
  system.Adjust(voice, GetGain(), place);
  for (Shot& shot : shots) {
    StartShot(shot);
    system.Adjust(shot.voice, GetGain() * shot.volumeScale, place);
  }
}

void AudioListener::OnLateUpdate() { AudioSystem::Instance().PlaceListener(*this); }

}  // namespace racer::engine
