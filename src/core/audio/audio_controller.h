#pragma once

#include <map>
#include <string>

#include "core/audio/audio_constant.h"
#include "core/audio/audio_source_controller.h"

namespace racer::core {

enum class AudioMixerType { None = 0, LowPriority = 1, HighPriority = 2 };
BOOST_DESCRIBE_ENUM(AudioMixerType, None, LowPriority, HighPriority)

// Plays music and sounds by name:
//   AudioController::PlayShotWithLoad(AudioConstant::SfxConfirm);
// Does nothing while the player has switched them off, or if the scene has no AudioController.
class AudioController : public engine::MonoSingleton<AudioController> {
 public:
  using AudioMixerDictionary = std::map<AudioMixerType, engine::Ref<engine::AudioMixerGroup>>;

  // Plays the sound once. Other sounds continue.
  static void PlayShotWithLoad(const std::string& fileName, float volumeScale = 1);
  // The number of calls of PlayShotWithLoad so far. Shows whether an action has its own sound.
  static int GetShotCount() { return shotCount; }

  static void PlayHomeBgm();
  // Sets the music for races: "theme_bgm_" and the theme's number, or empty for the default.
  static void SetGameBgm(std::string name);
  static void PlayGameBgm();
  // If the clip is already playing, only its volume changes.
  static void PlayMusic(engine::AudioClip* clip, float soundValue, bool isFadeIn);
  // Fades the music out. It keeps playing at volume 0.
  static void StopMusicFade();
  static void StopMusic();

  const AudioMixerDictionary& GetMixerDict() const { return mixerDict; }

 private:
  static engine::AudioSource* GetMusic();
  static void PlayBgm(const std::string& name, bool isFadeIn);

  engine::Ref<AudioSourceEntity> musicEffect, soundEffect;
  AudioMixerDictionary mixerDict;
  std::string GameBgm;  // empty: ThemeBgm
  static inline int shotCount = 0;
  BOOST_DESCRIBE_CLASS(AudioController, (engine::Component), (), (),
                       (musicEffect, soundEffect, mixerDict))
};

}  // namespace racer::core
