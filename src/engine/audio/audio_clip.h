#pragma once

#include <cstdint>
#include <vector>

#include "engine/base/object.h"

namespace racer::engine {

// Samples in the order in which they sound; those of both ears stand side by side.
struct Sound {
  std::vector<std::int16_t> samples;
  int channels = 1, rate = 44100;
};

// A sound by name: FindAsset<AudioClip>("AudioClips/SFX_Eat_Donut"). Behind the name stands a file
// (ogg, flac, wav) or a recipe; assets/sounds/README.md tells about both.
class AudioClip : public Object {
 public:
  // Without a sound it is still being made: music and long files are ready some frames later.
  // Sources start such a clip when it is, at the place where it would be by then.
  explicit AudioClip(Sound sound = {}) : sound(std::move(sound)) {}
  ~AudioClip() override;

  float vary = 0;  // half-tones by which each time is higher or lower, so that it never tires

  bool IsReady() const { return !sound.samples.empty(); }
  const Sound& GetSound() const { return sound; }
  // The sound device may have taken in the samples already: AudioSystem::Fill.
  void SetSound(Sound value, std::uint32_t filled = 0);
  double GetLength() const;  // seconds; 0 until it is ready

 private:
  friend class AudioSystem;
  Sound sound;
  std::uint32_t buffer = 0;  // OpenAL's name of the samples, made when first played
};

}  // namespace racer::engine
