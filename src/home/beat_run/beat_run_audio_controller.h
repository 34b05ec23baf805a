#pragma once

#include <functional>
#include <optional>

#include "engine/audio/audio_source.h"
#include "engine/base/singleton.h"
#include "engine/tween/tween.h"

namespace racer::home {

// Plays the song of a run and the sounds of its beats. The song pauses when the game is paused.
class BeatRunAudioController : public engine::MonoSingleton<BeatRunAudioController> {
 public:
  // Sets what PlayMusic plays: `delay` seconds of silence, and then the song from its position
  // `startTime` in seconds.
  void LoadMusic(const std::string& clip, float startTime, float delay, float volume);
  void PlayMusic();
  // Fades the song out. `onComplete` runs at the end, unless StopMusic is called before.
  void StopMusicFade(std::function<void()> onComplete);
  void StopMusic();
  // Returns the position in the song in seconds, below 0 during the delay, or nullopt if no song is
  // playing.
  std::optional<double> GetSongTime() const;

  void PlayShotWithLoad(const std::string& fileName, float volume);
  void OnUpdate() override;

 private:
  engine::Ref<engine::AudioSource> audioSource, soundEffect;
  float startTime = 0, delayed = 0;
  engine::Tween tweener;

  BOOST_DESCRIBE_CLASS(BeatRunAudioController, (engine::Component), (), (),
                       (audioSource, soundEffect))
};

}  // namespace racer::home
