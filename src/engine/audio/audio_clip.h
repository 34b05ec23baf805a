#pragma once

#include <cstdint>
#include <vector>

#include "engine/base/object.h"

namespace racer::engine {

// A sound in memory: a file (ogg, wav, flac) or the result of a recipe under assets/sounds/. Found
// by name with FindAsset<AudioClip>("SFX_Eat_Donut").
class AudioClip : public Object {
 public:
  // Samples of both ears stand side by side when there are two channels.
  AudioClip(std::vector<std::int16_t> samples, int channels, int rate);
  ~AudioClip() override;

  const std::vector<std::int16_t>& GetSamples() const { return samples; }
  int GetChannels() const { return channels; }
  int GetRate() const { return rate; }
  double GetLength() const;  // seconds

 private:
  friend class AudioSystem;
  std::vector<std::int16_t> samples;
  int channels, rate;
  std::uint32_t buffer = 0;  // OpenAL's name of the samples, made when first played
};

}  // namespace racer::engine
