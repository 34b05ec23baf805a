#pragma once

#include "engine/audio/audio_source.h"

namespace racer::core {

// Fades on real time. A source has one fade at a time: a new one, or new music, ends it.
class SoundExtensions {
 public:
  static void PlayWithFadeIn(engine::AudioSource& source, engine::AudioClip* clip, float volume,
                             float duration);
  // The source plays on at that volume, also when it is 0.
  static void StopWithFadeOut(engine::AudioSource& source, float volume, float duration);
  static void EndFade(engine::AudioSource& source);
  static void AudioFade(engine::AudioSource& source, float from, float to, float duration);
};

}  // namespace racer::core
