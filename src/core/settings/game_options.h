#pragma once

#include "core/settings/pref_keys.h"
#include "engine/base/delegate.h"
#include "engine/base/singleton.h"

namespace racer::core {

enum class AudioSourceType { Sfx = 0, Music = 1 };
enum class CustomPerformanceLevel { None = 0, Low = 1, Medium = 2, High = 3, VeryHigh = 4 };

// What the player has chosen in the settings. Stored in the preferences.
class GameOptions : public engine::Singleton<GameOptions> {
 public:
  static constexpr DeviceKey MusicOptionKey{"game_bgm_on"};
  static constexpr DeviceKey SfxOptionKey{"game_music_on"};
  static constexpr DeviceKey VibrationOptionKey{"vibrate_switch"};
  static constexpr DeviceKey QualityOptionKey{"quality_switch"};

  GameOptions();

  bool IsMusicOn() const { return isMusicOn; }
  void SetIsMusicOn(bool value);
  bool IsSoundEffectsOn() const { return isSoundEffectsOn; }
  void SetIsSoundEffectsOn(bool value);
  bool IsVibrateOn() const { return isVibrateOn; }
  void SetIsVibrateOn(bool value);
  // Only stores the level. EngineQualitySettings::SetPerformance applies it.
  CustomPerformanceLevel GetPerformanceLevel() const { return performanceLv; }
  void SetPerformanceLevel(CustomPerformanceLevel value);
  bool IsHighQuality() const { return performanceLv > CustomPerformanceLevel::Low; }
  void SetIsHighQuality(bool value);
  bool IsAudioOn(AudioSourceType sourceType) const {
    return sourceType == AudioSourceType::Sfx ? isSoundEffectsOn : isMusicOn;
  }

  // Raised when music or effects are switched on or off, before the choice is stored.
  engine::Event<AudioSourceType, bool> OnAudioSwitch;

 private:
  void SwitchAudio(AudioSourceType type, bool& option, bool value, DeviceKey key);

  bool isMusicOn, isSoundEffectsOn, isVibrateOn;
  CustomPerformanceLevel performanceLv;
};

}  // namespace racer::core
