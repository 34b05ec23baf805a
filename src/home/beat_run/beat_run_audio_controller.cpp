/*
 * Drives one audio source for the song and one for short sounds. PlayMusic uses the clip and times
 * that LoadMusic stored, so LoadMusic must come first. Fading and stopping share one tween, and
 * each first ends a fade that is still running.
 */
#include "home/beat_run/beat_run_audio_controller.h"

#include "engine/data/assets.h"
#include "engine/loop/time.h"

namespace racer::home {

RACER_COMPONENT(BeatRunAudioController);

using engine::AudioClip;

void BeatRunAudioController::LoadMusic(const std::string& clip, float start, float delay,
                                       float volume) {
  audioSource->clip = engine::FindAsset<AudioClip>("AudioBgm/" + clip);
  startTime = start;
  delayed = delay;
  audioSource->SetIsMuted(false);
  // Needed for each song, as a finished fade leaves the source at volume 0.
  audioSource->SetVolume(volume);
}

void BeatRunAudioController::PlayMusic() { audioSource->PlayFrom(startTime, delayed); }

void BeatRunAudioController::StopMusicFade(std::function<void()> onComplete) {
  constexpr float Seconds = 2;
  tweener.Kill();
  tweener = engine::Tween::Volume(*audioSource, 0, Seconds).OnComplete(std::move(onComplete));
}

void BeatRunAudioController::StopMusic() {
  // The fade's onComplete no longer runs, so a caller that relied on it must do that work itself,
  // as QuitGame does.
  tweener.Kill();
  audioSource->Stop();
}

void BeatRunAudioController::OnUpdate() {
  // Polled in each update, so code that stops time need not know about the song.
  if (engine::Time::GetScale() == 0) {
    audioSource->Pause();
  } else {
    audioSource->Resume();
  }
}

std::optional<double> BeatRunAudioController::GetSongTime() const {
  return audioSource->IsPlaying() ? std::optional(audioSource->GetPosition()) : std::nullopt;
}

void BeatRunAudioController::PlayShotWithLoad(const std::string& fileName, float volume) {
  soundEffect->SetIsMuted(false);
  soundEffect->PlayOneShot(engine::FindAsset<AudioClip>("AudioClips/" + fileName), volume);
}

}  // namespace racer::home
