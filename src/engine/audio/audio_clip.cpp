/*
 * Replaces and frees a clip's samples, first taking their buffer away from the voices that play
 * it.
 */
#include "engine/audio/audio_clip.h"

#include "engine/audio/audio_system.h"
#include "engine/task/worker.h"

namespace racer::engine {

AudioClip::~AudioClip() { SetSound({}); }

void AudioClip::SetSound(Sound value, std::uint32_t filled) {
  if (AudioSystem::Exists()) AudioSystem::Instance().Release(*this);
  constexpr std::size_t Large = 1 << 20;
  // That is about 12 seconds of stereo at 44100 Hz.
  if (sound.samples.size() > Large) FreeOnWorker(std::move(sound.samples));
  sound = std::move(value);
  buffer = filled;
}

double AudioClip::GetLength() const {
  return static_cast<double>(sound.samples.size()) / sound.channels / sound.rate;
}

}  // namespace racer::engine
