/*
 * Combines the player's profile with the game's options in one dialog. The widgets and click
 * handlers are exposed by name through the class description at the end, while the private methods
 * keep the shown profile current.
 */
#pragma once

#include "core/dialog/dialog.h"
#include "core/events/auto_refresh.h"
#include "engine/widgets/button.h"
#include "progression/player/player_head.h"
#include "progression/player/player_level_slider.h"
#include "social/user/user_db.h"

namespace racer::launch {

// The player's profile and the game's settings.
class SettingDialog : public core::Dialog<> {
 public:
  void Show() override;

  void HeadBtnClick();
  void NameBtnClick();
  // The switch handlers receive the new state, not a request to toggle.
  void SelectMusicBtnClick(bool isOn);
  void SelectSfxBtnClick(bool isOn);
  void SelectVibrateBtnClick(bool isOn);
  void SelectQualityBtnClick(bool isOn);
  void BtnLanguageClick();
  void BtnAccountClick();
  void BtnPrivacyClick();
  void BtnServiceClick();
  void BtnDiscord();   // opens the community's chat
  void BtnFaceBook();  // opens the news page

 private:
  // Reads the whole profile anew, so it serves both the first display and each later update.
  void ShowProfile();
  void BindRedDots();

  engine::Ref<engine::Text> IDText, PName, likeNum;
  engine::Ref<progression::PlayerHead> playerHead;
  engine::Ref<progression::PlayerLevelSlider> levelSlider;
  engine::Ref<engine::Switch> musicSwitch, sfxSwitch, vibrateSwitch, qualitySwitch;
  engine::Ref<engine::SceneObject> vibration, accountLink, accountRedDot, avatarRedDot;
  // Calls ShowProfile after changes. It is the dialog's own state, so it is not described below.
  core::AutoRefresh refresh;

  // Reflection knows just the names listed here, so a new or renamed handler or widget must be
  // entered too.
  BOOST_DESCRIBE_CLASS(SettingDialog, (Dialog<>),
                       (HeadBtnClick, NameBtnClick, SelectMusicBtnClick, SelectSfxBtnClick,
                        SelectVibrateBtnClick, SelectQualityBtnClick, BtnLanguageClick,
                        BtnAccountClick, BtnPrivacyClick, BtnServiceClick, BtnDiscord, BtnFaceBook),
                       (),
                       (IDText, PName, likeNum, playerHead, levelSlider, musicSwitch, sfxSwitch,
                        vibrateSwitch, qualitySwitch, vibration, accountLink, accountRedDot,
                        avatarRedDot))
};

}  // namespace racer::launch
