#pragma once

#include "engine/audio/audio_clip.h"

namespace racer::engine {

// Lays notes over one another and makes one sound of them. For any thread.
class SoundMix {
 public:
  // One that loops hears what rings on after its end at its beginning.
  SoundMix(double seconds, int channels, bool isLooping);

  void Add(const std::vector<float>& note, double at, float gain = 1, float pan = 0);
  // The echo of a room around it: 0 is none, 1 a hall.
  void AddRoom(float amount);
  // Scaled to the loudness in LUFS: of its loudest tenth of a second, or of the whole. Rare peaks
  // are rounded off.
  Sound Finish(float loudness, bool isWhole = false) const;

 private:
  std::vector<std::vector<float>> sides;
  bool isLooping;
};

}  // namespace racer::engine
