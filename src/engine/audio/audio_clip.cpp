#include "engine/audio/audio_clip.h"

#include "engine/audio/audio_system.h"

namespace racer::engine {

AudioClip::AudioClip(std::vector<std::int16_t> samples, int channels, int rate)
    : samples(std::move(samples)), channels(channels), rate(rate) {}

AudioClip::~AudioClip() {
  if (AudioSystem::Exists()) AudioSystem::Instance().Release(*this);
}

double AudioClip::GetLength() const {
  return static_cast<double>(samples.size() / static_cast<std::size_t>(channels)) / rate;
}

}  // namespace racer::engine
