/*
 * Runs volume fades as tweens tied to their audio source, which is how EndFade finds them without
 * a stored handle.
 */
#include "core/audio/sound_extensions.h"

#include "engine/tween/tween.h"

namespace racer::core {

void SoundExtensions::PlayWithFadeIn(engine::AudioSource& source, engine::AudioClip* clip,
                                     float volume, float duration) {
  source.clip = clip;
  // Silent before Play, or the start would be heard at the old volume.
  source.SetVolume(0);
  source.Play();
  AudioFade(source, 0, volume, duration);
}

void SoundExtensions::StopWithFadeOut(engine::AudioSource& source, float volume, float duration) {
  AudioFade(source, source.GetVolume(), volume, duration);
}

void SoundExtensions::EndFade(engine::AudioSource& source) { engine::Tween::KillAll(source); }

void SoundExtensions::AudioFade(engine::AudioSource& source, float from, float to, float duration) {
  // Two fades at once would both write the volume.
  EndFade(source);
  source.SetVolume(from);
  engine::Tween::Volume(source, to, duration).SetUnscaled();
}

}  // namespace racer::core
