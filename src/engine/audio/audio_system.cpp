#include "engine/audio/audio_system.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>

#include "engine/base/log.h"
#include "engine/loop/engine.h"
#include "engine/loop/time.h"
#include "engine/scene/transform.h"

namespace racer::engine {

RACER_SYSTEM(AudioSystem, Phase::EndOfFrame);

AudioSystem::AudioSystem() {
  device = alcOpenDevice(nullptr);
  if (device) context = alcCreateContext(static_cast<ALCdevice*>(device), nullptr);
  if (!context || !alcMakeContextCurrent(static_cast<ALCcontext*>(context))) {
    LogWarning("No sound device: the game is silent");
    return;
  }
  alDistanceModel(AL_INVERSE_DISTANCE_CLAMPED);
}

AudioSystem::~AudioSystem() {
  alcMakeContextCurrent(nullptr);
  if (context) alcDestroyContext(static_cast<ALCcontext*>(context));
  if (device) alcCloseDevice(static_cast<ALCdevice*>(device));
}

void AudioSystem::OnStart() {
  Engine::Instance().Paused += Bind<&AudioSystem::OnPaused>(this);
  Engine::Instance().Resumed += Bind<&AudioSystem::OnResumed>(this);
}

void AudioSystem::OnStop() {
  for (const std::uint32_t voice : loose) DeleteVoice(voice);
  loose.clear();
}

double AudioSystem::GetClock() const {
  return (isPaused ? pauseStart : Time::SinceStart()) - silentTime;
}

void AudioSystem::OnPaused() {
  pauseStart = Time::SinceStart();
  isPaused = true;
  if (context) alcDevicePauseSOFT(static_cast<ALCdevice*>(device));
}

void AudioSystem::OnResumed() {
  silentTime += Time::SinceStart() - pauseStart;
  isPaused = false;
  if (context) alcDeviceResumeSOFT(static_cast<ALCdevice*>(device));
}

void AudioSystem::OnPhase(Phase) {
  std::erase_if(loose, [this](std::uint32_t voice) {
    ALint state = AL_STOPPED;
    alGetSourcei(voice, AL_SOURCE_STATE, &state);
    if (state == AL_PLAYING) return false;
    DeleteVoice(voice);
    return true;
  });
}

std::uint32_t AudioSystem::GetBuffer(AudioClip& clip) {
  if (clip.buffer == 0) {
    alGenBuffers(1, &clip.buffer);
    alBufferData(clip.buffer, clip.channels == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16,
                 clip.samples.data(),
                 static_cast<ALsizei>(clip.samples.size() * sizeof(std::int16_t)), clip.rate);
  }
  return clip.buffer;
}

std::uint32_t AudioSystem::MakeSilence(const AudioClip& like, double seconds) {
  const auto frames = static_cast<std::size_t>(std::llround(seconds * like.rate));
  const std::vector<std::int16_t> samples(std::max<std::size_t>(frames, 1) * like.channels);
  std::uint32_t buffer = 0;
  alGenBuffers(1, &buffer);
  alBufferData(buffer, like.channels == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16, samples.data(),
               static_cast<ALsizei>(samples.size() * sizeof(std::int16_t)), like.rate);
  return buffer;
}

std::uint32_t AudioSystem::Start(AudioClip& clip, double position, double delay, bool isLooping,
                                 float gain) {
  if (!context || clip.samples.empty()) return 0;
  std::uint32_t voice = 0;
  alGetError();
  alGenSources(1, &voice);
  if (alGetError() != AL_NO_ERROR) return 0;  // more sounds at once than the device has voices
  alSourcef(voice, AL_GAIN, gain);
  if (delay > 0) {
    // The device plays the silence to the sample, so the start does not hang on a frame.
    const std::uint32_t buffers[] = {MakeSilence(clip, delay), GetBuffer(clip)};
    alSourceQueueBuffers(voice, 2, buffers);
  } else {
    alSourcei(voice, AL_BUFFER, static_cast<ALint>(GetBuffer(clip)));
    alSourcei(voice, AL_LOOPING, isLooping);
    alSourcef(voice, AL_SEC_OFFSET, static_cast<float>(position));
  }
  Place(voice, nullptr);
  alSourcePlay(voice);
  return voice;
}

void AudioSystem::DeleteVoice(std::uint32_t voice) {
  alSourceStop(voice);
  ALint queued = 0, type = 0;
  alGetSourcei(voice, AL_SOURCE_TYPE, &type);
  alGetSourcei(voice, AL_BUFFERS_QUEUED, &queued);
  std::uint32_t silence = 0;
  if (type == AL_STREAMING && queued > 1) alSourceUnqueueBuffers(voice, 1, &silence);
  alSourcei(voice, AL_BUFFER, 0);
  alDeleteSources(1, &voice);
  if (silence) alDeleteBuffers(1, &silence);
}

void AudioSystem::End(std::uint32_t& voice) {
  if (voice) DeleteVoice(std::exchange(voice, 0));
}

void AudioSystem::SetPaused(std::uint32_t voice, bool isPaused) {
  if (voice) isPaused ? alSourcePause(voice) : alSourcePlay(voice);
}

void AudioSystem::SetGain(std::uint32_t voice, float gain) {
  if (voice) alSourcef(voice, AL_GAIN, gain);
}

void AudioSystem::Place(std::uint32_t voice, const Component* source) {
  if (!voice) return;
  alSourcei(voice, AL_SOURCE_RELATIVE, source == nullptr);
  // The device counts z towards the listener's back.
  const Vector3 position = source ? source->GetTransform().GetPosition() : Vector3(0);
  alSource3f(voice, AL_POSITION, position.x, position.y, -position.z);
}

void AudioSystem::PlaceListener(const Component& listener) {
  if (!context) return;
  const Transform& transform = listener.GetTransform();
  const Vector3 position = transform.GetPosition(), forward = transform.GetForward(),
                up = transform.GetUp();
  const float orientation[] = {forward.x, forward.y, -forward.z, up.x, up.y, -up.z};
  alListener3f(AL_POSITION, position.x, position.y, -position.z);
  alListenerfv(AL_ORIENTATION, orientation);
}

void AudioSystem::Release(AudioClip& clip) {
  if (clip.buffer == 0) return;
  std::erase_if(loose, [&](std::uint32_t voice) {
    ALint buffer = 0;
    alGetSourcei(voice, AL_BUFFER, &buffer);
    if (static_cast<std::uint32_t>(buffer) != clip.buffer) return false;
    DeleteVoice(voice);
    return true;
  });
  alDeleteBuffers(1, &clip.buffer);
  clip.buffer = 0;
}

}  // namespace racer::engine
