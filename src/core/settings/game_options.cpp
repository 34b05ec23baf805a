/*
 * Loads the player's audio, vibration and quality choices from the preferences once, at
 * construction, and answers from memory afterwards. Each setter ignores an unchanged value, then
 * updates its field and writes the preference, so memory and storage stay in step. The two audio
 * setters share SwitchAudio(), which also tells listeners.
 */
#include "core/settings/game_options.h"

#include "core/settings/player_prefs.h"

namespace racer::core {

// A missing switch counts as on. A missing quality reads as 0, which is None, so IsHighQuality()
// is false until a level is stored.
GameOptions::GameOptions()
    : isMusicOn(CPlayerPrefs::GetBool(MusicOptionKey, true)),
      isSoundEffectsOn(CPlayerPrefs::GetBool(SfxOptionKey, true)),
      isVibrateOn(CPlayerPrefs::GetBool(VibrationOptionKey, true)),
      performanceLv(static_cast<CustomPerformanceLevel>(CPlayerPrefs::GetInt(QualityOptionKey))) {}

void GameOptions::SwitchAudio(AudioSourceType type, bool& option, bool value, DeviceKey key) {
  if (option == value) return;
  // Set before the event, so that a listener that calls IsAudioOn() already gets the new value.
  option = value;
  OnAudioSwitch.Raise(type, value);
  CPlayerPrefs::SetBool(key, value);
}

void GameOptions::SetIsMusicOn(bool value) {
  SwitchAudio(AudioSourceType::Music, isMusicOn, value, MusicOptionKey);
}

void GameOptions::SetIsSoundEffectsOn(bool value) {
  SwitchAudio(AudioSourceType::Sfx, isSoundEffectsOn, value, SfxOptionKey);
}

void GameOptions::SetIsVibrateOn(bool value) {
  if (isVibrateOn == value) return;
  isVibrateOn = value;
  CPlayerPrefs::SetBool(VibrationOptionKey, value);
}

void GameOptions::SetPerformanceLevel(CustomPerformanceLevel value) {
  if (performanceLv == value) return;
  performanceLv = value;
  CPlayerPrefs::SetInt(QualityOptionKey, static_cast<int>(value));
}

// Medium already counts as high quality in IsHighQuality(), but passing true here still raises it
// to High.
void GameOptions::SetIsHighQuality(bool value) {
  SetPerformanceLevel(value ? CustomPerformanceLevel::High : CustomPerformanceLevel::Low);
}

}  // namespace racer::core
