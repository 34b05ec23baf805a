#pragma once

#include <map>
#include <string>

#include "core/audio/audio_constant.h"
#include "core/audio/audio_source_controller.h"

namespace racer::core {

enum class AudioMixerType { None = 0, LowPriority = 1, HighPriority = 2 };
BOOST_DESCRIBE_ENUM(AudioMixerType, None, LowPriority, HighPriority)

// Music and sounds by name:
//   AudioController::PlayShotWithLoad(AudioConstant::SfxConfirm);
// Silent while the player has switched them off, and where the scene has no such controller.
class AudioController : public engine::MonoSingleton<AudioController> {
 public:
  using AudioMixerDictionary = std::map<AudioMixerType, engine::Ref<engine::AudioMixerGroup>>;

  // Once, over whatever plays.
  static void PlayShotWithLoad(const std::string& fileName, float volumeScale = 1);

  static void PlayHomeBgm();
  // The music of the race that was loaded last: "theme_bgm_" and the number of its scenery.
  static void SetGameBgm(std::string name);
  static void PlayGameBgm();
  // A clip that plays already goes on, at that volume.
  static void PlayMusic(engine::AudioClip* clip, float soundValue, bool isFadeIn);
  // It plays on in silence.
  static void StopMusicFade();
  static void StopMusic();

  const AudioMixerDictionary& GetMixerDict() const { return mixerDict; }

 private:
  static engine::AudioSource* GetMusic();
  static void PlayBgm(const std::string& name, bool isFadeIn);

  engine::Ref<AudioSourceEntity> musicEffect, soundEffect;
  AudioMixerDictionary mixerDict;
  std::string GameBgm;  // empty: that of no particular race
  BOOST_DESCRIBE_CLASS(AudioController, (engine::Component), (), (),
                       (musicEffect, soundEffect, mixerDict))
};

}  // namespace racer::core
