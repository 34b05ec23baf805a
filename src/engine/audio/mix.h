#pragma once

#include "engine/audio/audio_clip.h"

namespace racer::engine {

// Mixes notes into one sound. Usable on any thread.
class SoundMix {
 public:
  // In a looping mix, notes that last beyond the end continue at the beginning.
  SoundMix(double seconds, int channels, bool isLooping);

  void Add(const std::vector<float>& note, double at, float gain = 1, float pan = 0);
  // Adds reverb: 0 is none, 1 a hall.
  void AddReverb(float amount);
  // Returns the mix, scaled to the given loudness (LUFS). This is the loudness of its loudest tenth
  // of a second or, if `isWhole` is true, of the whole. Limits rare peaks.
  Sound Finish(float loudness, bool isWhole = false) const;

 private:
  std::vector<std::vector<float>> sides;
  bool isLooping;
};

}  // namespace racer::engine
