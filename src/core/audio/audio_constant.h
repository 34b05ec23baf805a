/*
 * Gives sound names to the code that plays them, so callers need no literals. A value is the
 * clip's name without its folder, which AudioController puts in front when it looks up the asset.
 * The lookup uses only the string, so a constant can be renamed freely, but its value must match
 * the asset.
 */
#pragma once

#include <array>

namespace racer::core {

// The names of sounds: music under AudioBgm/, effects under AudioClips/.
struct AudioConstant {
  // PlayHomeBgm fades this in.
  static constexpr const char* HomeBgm = "main_bgm";
  // PlayGameBgm falls back to this while no race music is set.
  static constexpr const char* ThemeBgm = "theme_bgm_1";  // for races without their own music

  static constexpr const char* SfxCommonStart = "SFX_Common_Start";
  static constexpr const char* SfxCountdown = "SFX_UI_Countdown_Blow_1";
  static constexpr const char* SfxConfirm = "SFX_Pop_Bubble_Single_1";
  // Dialogs play this from their back button. The back key plays it too if the dialog reacted
  // without asking for a sound.
  static constexpr const char* SfxBack = "SFX_Pop_Bubble_Single_3";
  static constexpr const char* SfxFail = "SFX_UI_Button_Fail";
  static constexpr const char* SfxGachaCharging = "SFX_Gacha_Charging";
  static constexpr const char* SfxGachaCoin = "SFX_Gacha_Coin";
  static constexpr const char* SfxGachaDrop = "SFX_Gacha_Drop";
  static constexpr const char* SfxGachaLever = "SFX_Gacha_Lever";
  static constexpr const char* SfxGachaOpen = "SFX_Gacha_Open";
  static constexpr const char* SfxWhistleGold = "SFX_Whistle_Gold";
  static constexpr const char* SfxWhistleNormal = "SFX_Whistle_Normal";
  static constexpr const char* SfxWhistleGoldContinuous = "SFX_Whistle_Gold_Continuous";
  static constexpr const char* SfxWhistleNormalContinuous = "SFX_Whistle_Normal_Continuous";
  // One of these is chosen at random.
  static constexpr std::array SfxHitPlayers{"SFX_Hit_Player_1", "SFX_Hit_Player_2",
                                            "SFX_Hit_Player_3"};
  static constexpr const char* SFXHitBarrier = "SFX_Hit_Barrier";
  static constexpr const char* SFXEatDonut = "SFX_Eat_Donut";
  static constexpr const char* SFXCowMoot = "SFX_Cow_Moot";
  static constexpr const char* SFXHighFive1 = "SFX_HighFive_1";
  static constexpr const char* SFXHighFive2 = "SFX_HighFive_2";
  // The three results share one family of clips, but the numbers do not follow the order of the
  // results: perfect is 2, good is 1 and miss is 3.
  static constexpr const char* SFXHubGamePerfect = "SFX_Player_Collect_Pop_2";
  static constexpr const char* SFXHubGameGood = "SFX_Player_Collect_Pop_1";
  static constexpr const char* SFXHubGameMiss = "SFX_Player_Collect_Pop_3";
  static constexpr const char* SFXAthleteLvUpStart = "SFX_Athlete_Lv_Up_Start";
  static constexpr const char* SFXAthleteLvUpEnd = "SFX_Athlete_Lv_Up_End";
  // For small to large increases of a stat.
  static constexpr std::array SFXAthleteLvUp{"SFX_Athlete_Lv_Up_1", "SFX_Athlete_Lv_Up_2",
                                             "SFX_Athlete_Lv_Up_3", "SFX_Athlete_Lv_Up_4"};
  // Borrows a chest clip, so a change to that asset is heard here too.
  static constexpr const char* SFXNewStar = "SFX_Chest_Open_Plain_1";
  static constexpr const char* SFXPopUp2 = "SFX_UI_Notification_Popup_2";
  static constexpr const char* SFXSoft3 = "SFX_UI_Fillup_Generic_Soft_3";
};

}  // namespace racer::core
