/*
 * Mixes all sounds with OpenAL, either for a device that a worker opens or, with a manual clock,
 * into memory, rendering as many frames as the clock has advanced. Start creates a voice, Adjust
 * and SetPaused change it, and End deletes it. Voices of a clip share its buffer, which Release
 * frees, but a delayed voice has a buffer of its own that End frees; `voices` records which is
 * which. The clock stands still while the game is paused, as the device does, so positions
 * computed from it stay valid.
 */
#include "engine/audio/audio_system.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>

#include "engine/base/log.h"
#include "engine/loop/engine.h"
#include "engine/loop/time.h"
#include "engine/math/random.h"
#include "engine/scene/transform.h"
#include "engine/task/worker.h"

namespace racer::engine {
namespace {

constexpr int MemoryRate = 44100;
// Within this distance, a sound has its full volume. Tracks are about ten units wide.
constexpr float NearDistance = 8;

// Takes only the channels and the rate from `format`, because MakeDelayed passes samples that
// differ from those of the clip.
std::uint32_t MakeBuffer(const Sound& format, const std::vector<std::int16_t>& samples) {
  std::uint32_t buffer = 0;
  alGenBuffers(1, &buffer);
  alBufferData(buffer, format.channels == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16, samples.data(),
               static_cast<ALsizei>(samples.size() * sizeof(std::int16_t)), format.rate);
  return buffer;
}

// Limits a sample that is too loud, as a real device does.
float LimitPeak(float sample) {
  constexpr float Straight = 0.93f, Rest = 0.99f - Straight;
  const float size = std::abs(sample);
  if (size <= Straight) return sample;
  // The curve continues the straight part without a kink and does not exceed 0.99. A sample of
  // 0.99 becomes 0.93 + 0.06 * tanh(1), about 0.976.
  return std::copysign(Straight + Rest * std::tanh((size - Straight) / Rest), sample);
}

}  // namespace

RACER_SYSTEM(AudioSystem, Phase::EndOfFrame);

// Owns both handles. Either is null if it could not be opened; Use checks the context, which
// cannot exist without a device.
struct AudioSystem::Output {
  // `attributes` describe the context and end with 0.
  Output(ALCdevice* opened, const ALCint* attributes)
      : device(opened), context(opened ? alcCreateContext(opened, attributes) : nullptr) {
    if (alcMakeContextCurrent(context) && context) alDistanceModel(AL_INVERSE_DISTANCE_CLAMPED);
  }
  Output(const Output&) = delete;
  ~Output() {
    // The order matters: a context must not be current when it is destroyed, and a device can be
    // closed only after its contexts are gone.
    alcMakeContextCurrent(nullptr);
    if (context) alcDestroyContext(context);
    if (device) alcCloseDevice(device);
  }

  ALCdevice* const device;
  ALCcontext* const context;
};

AudioSystem::AudioSystem() : isInMemory(Time::HasManualClock()) {
  if (!isInMemory) return;
  // Keeps the first rendering from covering the time before the system existed.
  playedFrames = std::llround(GetClock() * MemoryRate);
  Use(OpenMemory());
}

std::shared_ptr<AudioSystem::Output> AudioSystem::OpenDevice() {
  // Makes overlapping sounds softer instead of clipping them.
  constexpr ALCint Limits[] = {ALC_OUTPUT_LIMITER_SOFT, ALC_TRUE, 0};
  return std::make_shared<Output>(alcOpenDevice(nullptr), Limits);
}

std::shared_ptr<AudioSystem::Output> AudioSystem::OpenMemory() {
  constexpr ALCint Format[] = {
      ALC_FREQUENCY,  MemoryRate, ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT, ALC_FORMAT_TYPE_SOFT,
      ALC_FLOAT_SOFT, 0};
  return std::make_shared<Output>(alcLoopbackOpenDeviceSOFT(nullptr), Format);
}

Task<> AudioSystem::OpenLater() {
  Task<std::shared_ptr<Output>> opening = OnWorker(&AudioSystem::OpenDevice);
  // Meanwhile, one-shots wait for the device instead of being dropped.
  isOpening = true;
  Use(co_await opening);
  isOpening = false;
}

void AudioSystem::Use(std::shared_ptr<Output> opened) {
  if (opened->context) {
    output = std::move(opened);
    if (isPaused) alcDevicePauseSOFT(output->device);  // paused in this frame
  } else {
    LogWarning("No sound device: the game is silent");
  }
}

void AudioSystem::OnStart() {
  Engine::Instance().Paused += Bind<&AudioSystem::OnPaused>(this);
  Engine::Instance().Resumed += Bind<&AudioSystem::OnResumed>(this);
  if (!isInMemory) StartTask(OpenLater());
}

double AudioSystem::GetClock() const {
  // If the game pauses at 10 and resumes at 14, the clock stays at 10 in between. At 15 it shows
  // 11, because `silentTime` has grown by 4.
  return (isPaused ? pauseStart : Time::SinceStart()) - silentTime;
}

void AudioSystem::OnPaused() {
  pauseStart = Time::SinceStart();
  isPaused = true;
  if (output && !isInMemory) alcDevicePauseSOFT(output->device);
}

void AudioSystem::OnResumed() {
  silentTime += Time::SinceStart() - pauseStart;
  isPaused = false;
  if (output && !isInMemory) alcDeviceResumeSOFT(output->device);
}

void AudioSystem::PlayToMemory() {
  if (!isInMemory || !output) return;
  const std::int64_t wanted = std::llround(GetClock() * MemoryRate);
  // Both counts come from the clock itself, so rounding errors do not add up. A step of 1/60
  // second gives 735 frames. `playedFrames` advances even if the sound is skipped below, so
  // skipped time is not rendered later.
  const std::int64_t frames = wanted - std::exchange(playedFrames, wanted);
  // Skips the sound when a test advances the clock by more than a second.
  if (frames <= 0 || frames > MemoryRate) return;
  std::vector<float> samples(static_cast<std::size_t>(frames) * 2);
  alcRenderSamplesSOFT(output->device, samples.data(), static_cast<ALCsizei>(frames));
  for (float& sample : samples) sample = LimitPeak(sample);
  if (recording) recording->insert(recording->end(), samples.begin(), samples.end());
}

// Seconds until the player hears what the device mixes now.
double AudioSystem::GetLatency() const {
  if (isInMemory) return 0;
  ALCint64SOFT clockAndLatency[2] = {};
  alcGetInteger64vSOFT(output->device, ALC_DEVICE_CLOCK_LATENCY_SOFT, 2, clockAndLatency);
  // The second value is the latency, in nanoseconds.
  return static_cast<double>(clockAndLatency[1]) * 1e-9;
}

std::uint32_t AudioSystem::Fill(const Sound& sound) {
  // The current context applies to the whole process, so a worker can upload too once Output has
  // set it.
  return alcGetCurrentContext() && !sound.samples.empty() ? MakeBuffer(sound, sound.samples) : 0;
}

std::uint32_t AudioSystem::GetBuffer(AudioClip& clip) {
  if (!clip.buffer) clip.buffer = MakeBuffer(clip.sound, clip.sound.samples);
  return clip.buffer;
}

// Puts the delay into the samples as silence, because a start in a later frame would be inexact.
std::uint32_t AudioSystem::MakeDelayed(const AudioClip& clip, double position, double delay,
                                       bool isLooping) {
  const auto& [all, channels, rate] = clip.sound;
  // Rounds to whole frames before multiplying by the channels, so that left and right cannot be
  // swapped. Half a second of stereo at 44100 Hz gives 22050 * 2 values.
  const auto count = [&, channels = channels, rate = rate](double seconds) {
    return static_cast<std::size_t>(std::llround(seconds * rate)) * channels;
  };
  std::vector<std::int16_t> samples(count(delay));
  samples.insert(samples.end(), all.begin() + std::min(count(position), all.size()), all.end());
  // Appends a whole clip after the part from `position`, and only this copy repeats. With 1 second
  // of silence and a 4-second clip from position 1, the loop runs from second 4 to second 8.
  if (isLooping) samples.insert(samples.end(), all.begin(), all.end());
  const std::uint32_t buffer = MakeBuffer(clip.sound, samples);
  const auto end = static_cast<ALint>(samples.size() / channels);
  const ALint loop[] = {end - static_cast<ALint>(all.size() / channels), end};
  if (isLooping) alBufferiv(buffer, AL_LOOP_POINTS_SOFT, loop);
  return buffer;
}

std::uint32_t AudioSystem::Start(AudioClip& clip, double position, double delay, bool isLooping,
                                 float gain, const Component* place) {
  if (!output || !clip.IsReady()) return 0;
  // Renders the time up to now first, so that the new voice is not heard in frames before its
  // start.
  PlayToMemory();
  std::uint32_t voice = 0;
  // Clears any earlier error, so that the check below concerns only alGenSources.
  alGetError();
  alGenSources(1, &voice);
  if (alGetError() != AL_NO_ERROR) return 0;  // the device has no free voice
  // The device is heard late by its latency, so the silence is shortened by it: a delay of 0.5
  // with a latency of 0.04 leaves 0.46. If nothing is left, the voice starts at once.
  const double silence = delay > 0 ? delay - GetLatency() : 0;
  const std::uint32_t own = silence > 0 ? MakeDelayed(clip, position, silence, isLooping) : 0;
  voices[voice] = own;
  alSourcei(voice, AL_BUFFER, static_cast<ALint>(own ? own : GetBuffer(clip)));
  // A buffer from MakeDelayed already begins at `position`, after its silence.
  if (!own) alSourcei(voice, AL_SAMPLE_OFFSET, static_cast<ALint>(position * clip.sound.rate));
  alSourcei(voice, AL_LOOPING, isLooping);
  if (clip.vary > 0) {
    const float keys = Random::Shared().Range(-clip.vary, clip.vary);
    // Twelve semitones are an octave, so 12 gives pitch 2 and -12 gives 0.5.
    alSourcef(voice, AL_PITCH, std::exp2(keys / 12));
  }
  alSourcei(voice, AL_DIRECT_CHANNELS_SOFT, clip.sound.channels == 2);
  alSourcef(voice, AL_REFERENCE_DISTANCE, NearDistance);
  Adjust(voice, gain, place);
  alSourcePlay(voice);
  return voice;
}

void AudioSystem::End(std::uint32_t& voice) {
  // Clears the caller's voice, so that ending it twice does nothing.
  const auto found = voices.find(std::exchange(voice, 0));
  if (found == voices.end()) return;
  alSourceStop(found->first);
  alSourcei(found->first, AL_BUFFER, 0);
  alDeleteSources(1, &found->first);
  // OpenAL does not delete a buffer that a source still uses, so the source has to go first.
  if (found->second) alDeleteBuffers(1, &found->second);
  voices.erase(found);
}

void AudioSystem::SetPaused(std::uint32_t voice, bool isPaused) {
  if (voice) isPaused ? alSourcePause(voice) : alSourcePlay(voice);
}

void AudioSystem::Adjust(std::uint32_t voice, float gain, const Component* place) {
  if (!voice) return;
  // OpenAL rejects a negative gain and would keep the previous one.
  alSourcef(voice, AL_GAIN, std::max(gain, 0.0f));
  // Without a place, the position is relative to the listener and zero, so distance has no effect.
  alSourcei(voice, AL_SOURCE_RELATIVE, place == nullptr);
  // Negates z, because OpenAL's z axis points backward.
  const Vector3 position = place ? place->GetTransform().GetPosition() : Vector3(0);
  alSource3f(voice, AL_POSITION, position.x, position.y, -position.z);
}

void AudioSystem::PlaceListener(const Component& listener) {
  if (!output) return;
  const Transform& transform = listener.GetTransform();
  const Vector3 position = transform.GetPosition(), forward = transform.GetForward(),
                up = transform.GetUp();
  const float orientation[] = {forward.x, forward.y, -forward.z, up.x, up.y, -up.z};
  alListener3f(AL_POSITION, position.x, position.y, -position.z);
  alListenerfv(AL_ORIENTATION, orientation);
}

void AudioSystem::Release(AudioClip& clip) {
  if (!clip.buffer) return;
  for (const auto& [voice, own] : voices) {
    ALint buffer = 0;
    alGetSourcei(voice, AL_BUFFER, &buffer);
    // Voices with a buffer of their own play on. The others fall silent but stay in `voices` until
    // their owner calls End.
    if (static_cast<std::uint32_t>(buffer) != clip.buffer) continue;
    alSourceStop(voice);
    alSourcei(voice, AL_BUFFER, 0);
  }
  alDeleteBuffers(1, &clip.buffer);
  clip.buffer = 0;
}

}  // namespace racer::engine
