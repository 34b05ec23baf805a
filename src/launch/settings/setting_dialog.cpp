/*
 * Fills the dialog from the stored options and the player's profile, and writes an option back to
 * GameOptions when its switch is flipped. Show sets the switches once, whereas ShowProfile runs
 * again after each change of the user's info or of a balance. The other handlers open further
 * dialogs or web pages.
 */
#include "launch/settings/setting_dialog.h"

#include "core/audio/audio_controller.h"
#include "core/kits/string_kit.h"
#include "core/platform/device_features.h"
#include "core/platform/web_pages.h"
#include "core/services/context.h"
#include "core/settings/engine_settings.h"
#include "core/settings/game_options.h"
#include "economy/resources/currency_manager.h"
#include "launch/account/account_panel.h"
#include "launch/settings/language_dialog.h"
#include "launch/settings/setting_account_dialog.h"
#include "launch/settings/setting_rename_dialog.h"
#include "net/account/login_helper.h"
#include "net/analytics/page_open_report.h"
#include "social/user/avatar_select_dialog.h"
#include "social/user/user_mgr.h"
#include "ui/toolkit/red_dot_const.h"
#include "ui/toolkit/red_dot_manager.h"

namespace racer::launch {

using core::AudioConstant;
using core::AudioController;
using core::GameOptions;
using core::WebPages;
using social::UserDB;
using ui::RedDotConst;

RACER_COMPONENT(SettingDialog);

void SettingDialog::Show() {
  Dialog::Show();
  net::PageOpenReport::Report(net::PageOpenEvent::PlayerInfo);
  const GameOptions& options = GameOptions::Instance();
  // Set without notifying, since filling in a stored value could otherwise run the click handlers,
  // which play a sound and may start the home music.
  musicSwitch->SetIsOnWithoutNotify(options.IsMusicOn());
  sfxSwitch->SetIsOnWithoutNotify(options.IsSoundEffectsOn());
  vibrateSwitch->SetIsOnWithoutNotify(options.IsVibrateOn());
  qualitySwitch->SetIsOnWithoutNotify(options.IsHighQuality());
  // Hides what has no use here: the vibration setting on a device that cannot vibrate, and the
  // account link where there are no platforms.
  vibration->SetActive(core::CanVibrate());
  accountLink->SetActive(AccountPanel::HasPlatforms());
  BindRedDots();
  ShowProfile();
  // Balances matter too, because the level slider is computed from PlayerExp, which is counted as
  // a resource.
  refresh.Follow<social::EventUserInfoUpdate, economy::EventBalanceChanged>(
      *this, [this] { ShowProfile(); });
}

void SettingDialog::BindRedDots() {
  auto* const dots = core::Context::FindService<ui::RedDotManager>();
  // The dots are optional. Without the manager, the rest of the dialog is still filled.
  if (!dots) return;
  dots->SetRedDotNodeCallback(RedDotConst::HomeSettingAccount, {}, accountRedDot);
  dots->SetRedDotNodeCallback(RedDotConst::HomeSettingAvatar, {}, avatarRedDot);
}

void SettingDialog::ShowProfile() {
  // While no info is stored, a user with just the ID stands in, so the calls below have something
  // to show.
  const net::LocalUser user =
      UserDB::GetSelfUserInfo().value_or(net::LocalUser{net::LoginHelper::GetUserId()});
  IDText->SetText("ID: " + user.UserID);
  PName->SetText(user.GetDisplayName());
  playerHead->SetPlayerHead(social::UserMgr::GetFace(user));
  levelSlider->UpdateSlider(economy::ResHandler::GetResCnt(core::ResType::PlayerExp));
  likeNum->SetText(
      core::StringKit::NumberFormat(social::UserDBCache::GetUserInfoEx(user.UserID).PraiseNum));
}

void SettingDialog::HeadBtnClick() { social::AvatarSelectDialog::ShowUserSetting(); }

void SettingDialog::NameBtnClick() { core::Open<SettingRenameDialog>(); }

void SettingDialog::SelectMusicBtnClick(bool isOn) {
  AudioController::PlayShotWithLoad(AudioConstant::SfxConfirm);
  GameOptions::Instance().SetIsMusicOn(isOn);
  // Comes after the option is set, so that the home music starts with music already switched on.
  if (isOn) AudioController::PlayHomeBgm();
}

void SettingDialog::SelectSfxBtnClick(bool isOn) {
  // Changes the option before playing the sound, unlike the other switches, so the sound is
  // requested under the new setting.
  GameOptions::Instance().SetIsSoundEffectsOn(isOn);
  AudioController::PlayShotWithLoad(AudioConstant::SfxConfirm);
}

void SettingDialog::SelectVibrateBtnClick(bool isOn) {
  AudioController::PlayShotWithLoad(AudioConstant::SfxConfirm);
  GameOptions::Instance().SetIsVibrateOn(isOn);
}

void SettingDialog::SelectQualityBtnClick(bool isOn) {
  AudioController::PlayShotWithLoad(AudioConstant::SfxConfirm);
  GameOptions::Instance().SetIsHighQuality(isOn);
  // Reads the level after the option has changed, so the engine gets the one that belongs to the
  // new choice.
  core::EngineQualitySettings::SetPerformance(GameOptions::Instance().GetPerformanceLevel());
}

void SettingDialog::BtnLanguageClick() { LanguageDialog::ShowSettingDialog(); }
void SettingDialog::BtnAccountClick() { core::Open<SettingAccountDialog>(); }
void SettingDialog::BtnPrivacyClick() { WebPages::Open(&WebPages::privacy); }
void SettingDialog::BtnServiceClick() { WebPages::Open(&WebPages::terms); }
void SettingDialog::BtnDiscord() { WebPages::Open(&WebPages::community); }
void SettingDialog::BtnFaceBook() { WebPages::Open(&WebPages::news); }

}  // namespace racer::launch
