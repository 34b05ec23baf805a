#pragma once

#include <cstdint>
#include <vector>

#include "engine/base/object.h"

namespace racer::engine {

// 16-bit samples. Those of stereo sounds are interleaved.
struct Sound {
  std::vector<std::int16_t> samples;
  int channels = 1, rate = 44100;
};

// A sound, found by name: FindAsset<AudioClip>("AudioClips/SFX_Eat_Donut"). It comes from a file
// (ogg, flac, wav) or a recipe; assets/sounds/README.md describes both.
class AudioClip : public Object {
 public:
  // A clip without a sound is still loading; music and long files take some frames. An AudioSource
  // starts the clip as soon as it is loaded, at the position that playback would have reached by
  // then.
  explicit AudioClip(Sound sound = {}) : sound(std::move(sound)) {}
  ~AudioClip() override;

  float vary = 0;  // each play changes the pitch randomly by up to this many semitones

  bool IsReady() const { return !sound.samples.empty(); }
  const Sound& GetSound() const { return sound; }
  // `filled` is the OpenAL buffer if AudioSystem::Fill has already uploaded the samples, else 0.
  void SetSound(Sound value, std::uint32_t filled = 0);
  double GetLength() const;  // seconds; 0 until the sound is loaded

 private:
  friend class AudioSystem;
  Sound sound;
  std::uint32_t buffer = 0;  // OpenAL buffer of the samples, created when first played
};

}  // namespace racer::engine
