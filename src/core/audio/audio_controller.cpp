/*
 * Turns sound names into clips and plays them through the scene's single instance, with one source
 * for music and one for effects. Named music goes through PlayBgm to PlayMusic, which decides
 * whether to start the clip, fade it or change only its volume. Race music takes two steps:
 * SetGameBgm stores a name, and PlayGameBgm plays it later.
 */
#include "core/audio/audio_controller.h"

#include "core/audio/sound_extensions.h"
#include "engine/data/assets.h"

namespace racer::core {
namespace {

constexpr float MusicVolume = 0.6f, FadeSeconds = 3;

}  // namespace

RACER_COMPONENT(AudioController);

void AudioController::PlayShotWithLoad(const std::string& fileName, float volumeScale) {
  // Counts before the checks, so a sound that is switched off still counts as requested. The back
  // key handling in Dialog compares these counts.
  ++shotCount;
  const auto self = Instance();
  if (!self || !self->soundEffect->IsOn()) return;
  self->soundEffect->Source->PlayOneShot(
      engine::FindAsset<engine::AudioClip>("AudioClips/" + fileName), volumeScale);
}

engine::AudioSource* AudioController::GetMusic() {
  const auto self = Instance();
  return self ? self->musicEffect->Source.Get() : nullptr;
}

void AudioController::PlayMusic(engine::AudioClip* clip, float soundValue, bool isFadeIn) {
  engine::AudioSource* music = GetMusic();
  if (!music || !Instance()->musicEffect->IsOn()) return;
  const bool isPlaying = music->clip == clip && music->IsPlaying();
  if (isFadeIn) {
    if (!isPlaying) return SoundExtensions::PlayWithFadeIn(*music, clip, soundValue, FadeSeconds);
    return SoundExtensions::AudioFade(*music, music->GetVolume(), soundValue, FadeSeconds);
  }
  // A fade that is still running would overwrite the volume set next.
  SoundExtensions::EndFade(*music);
  music->SetVolume(soundValue);
  if (isPlaying) return;
  music->clip = clip;
  music->Play();
}

void AudioController::PlayBgm(const std::string& name, bool isFadeIn) {
  engine::AudioSource* music = GetMusic();
  if (!music || !Instance()->musicEffect->IsOn()) return;
  const engine::Ref<engine::AudioClip> before = music->clip;
  PlayMusic(engine::FindAsset<engine::AudioClip>("AudioBgm/" + name), MusicVolume, isFadeIn);
  // Frees the previous music, which uses much memory and is quick to recreate.
  if (music->clip != before) engine::Destroy(before);
}

void AudioController::PlayHomeBgm() { PlayBgm(AudioConstant::HomeBgm, true); }
void AudioController::SetGameBgm(std::string name) {
  if (const auto self = Instance()) self->GameBgm = std::move(name);
}
void AudioController::PlayGameBgm() {
  const auto self = Instance();
  if (self) PlayBgm(self->GameBgm.empty() ? AudioConstant::ThemeBgm : self->GameBgm, false);
}

void AudioController::StopMusicFade() {
  // The source still counts as playing afterwards. If the same clip is then requested with a
  // fade-in, it rises from its current volume, say from 0.2 to 0.6, and does not restart.
  if (auto* music = GetMusic()) SoundExtensions::StopWithFadeOut(*music, 0, FadeSeconds);
}

void AudioController::StopMusic() {
  if (auto* music = GetMusic()) music->Stop();
}

}  // namespace racer::core
