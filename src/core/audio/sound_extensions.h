#pragma once

#include "engine/audio/audio_source.h"

namespace racer::core {

// Volume fades in real time. A source has at most one fade; a new fade or new music ends it.
class SoundExtensions {
 public:
  static void PlayWithFadeIn(engine::AudioSource& source, engine::AudioClip* clip, float volume,
                             float duration);
  // The source keeps playing at the target volume, even if that is 0.
  static void StopWithFadeOut(engine::AudioSource& source, float volume, float duration);
  static void EndFade(engine::AudioSource& source);
  static void AudioFade(engine::AudioSource& source, float from, float to, float duration);
};

}  // namespace racer::core
