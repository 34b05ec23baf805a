#pragma once

#include <functional>
#include <optional>

#include "engine/audio/audio_source.h"
#include "engine/base/singleton.h"
#include "engine/tween/tween.h"

namespace racer::home {

// The song of a run, which stands still with the game, and the sound of its beats.
class BeatRunAudioController : public engine::MonoSingleton<BeatRunAudioController> {
 public:
  // From that second of the song on, after so many seconds.
  void LoadMusic(const std::string& clip, float startTime, float delay, float volume);
  void PlayMusic();
  // The action runs when it has become silent, unless it is stopped before.
  void StopMusicFade(std::function<void()> onComplete);
  void StopMusic();
  // Which second of the song is heard; below 0 before its start. Nothing while it does not play.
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
