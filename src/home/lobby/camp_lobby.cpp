/*
 * Fills and runs the lobby over the home room. OnCreated() subscribes to resource and user changes
 * and then draws the current values, and each event draws its part again. OnFirstFrame() starts
 * the music, reports that the home has loaded and only then shows changes in PvP and level.
 * Requests to open a module end in a notice.
 */
#include "home/lobby/camp_lobby.h"

#include "athletes/model/sub_scene_athlete.h"
#include "core/audio/audio_controller.h"
#include "core/dialog/dialog.h"
#include "core/dialog/tips_dialog.h"
#include "core/events/event_bus.h"
#include "core/events/launch_events.h"
#include "core/kits/string_kit.h"
#include "core/screen/sub_scene.h"
#include "core/services/context.h"
#include "economy/player/player_head.h"
#include "economy/player/player_level_updater.h"
#include "engine/data/localisation.h"
#include "engine/text/text.h"
#include "modes/pvp/pvp_manager.h"
#include "social/user/user_db.h"

namespace racer::launch {
class SettingDialog;
}

namespace racer::home {

RACER_COMPONENT(CampLobby);

void CampLobby::OnCreated() {
  insHome = this;
  core::Bus().Subscribe<economy::EventResChange>(engine::Bind<&CampLobby::OnResChange>(this));
  core::Bus().Subscribe<social::EventUserInfoUpdate>(
      engine::Bind<&CampLobby::OnUserInfoUpdate>(this));
  ShowTrophies();
  ShowPlayer();
  // The showcase is optional. It is registered before it is deactivated, and OnDestroyed() takes
  // the registration back.
  if (const auto showcase = athletes::SubSceneAthlete::Instance()) {
    core::SubSceneManager::Instance()->RegisterScene(*showcase);
    showcase->DeactivateScene();
  }
}

void CampLobby::OnFirstFrame() {
  core::AudioController::PlayHomeBgm();
  core::Bus().Publish(core::EventHomeLoadEnd{});
  if (auto* const pvp = core::Context::FindService<modes::PvPManager>()) pvp->ShowChange();
  levelUpdater->CheckUpgrade();
}

void CampLobby::OnDestroyed() {
  // Either object may already be gone when the lobby is destroyed, so both are checked before use.
  const auto showcase = athletes::SubSceneAthlete::Instance();
  const auto subScenes = core::SubSceneManager::Instance();
  if (showcase && subScenes) subScenes->UnRegisterScene(*showcase);
}

void CampLobby::HideUI(bool hide) {
  uIContent->SetActive(!hide);
  // The level is checked again when the lobby returns, because it may have risen while the lobby
  // was hidden.
  if (!hide) levelUpdater->CheckUpgrade();
}

void CampLobby::ModuleShowImmediately(net::ModuleType, std::shared_ptr<MainPanelData>) {
  core::TipsDialog::ShowDialog(engine::Localise("label_coming_soon"));
}

// The tab is ignored, and passing null is fine because ModuleShowImmediately() uses neither
// argument.
void CampLobby::ShopScrollToOrOpen(std::int32_t) {
  ModuleShowImmediately(net::ModuleType::Shop, nullptr);
}

void CampLobby::ShowTrophies() {
  trophyTxt->SetText(
      core::StringKit::NumberFormat(economy::ResHandler::GetResCnt(core::ResType::Trophy)));
}

void CampLobby::ShowPlayer() {
  const auto user = social::UserDB::GetSelfUserInfo();
  // Without user data the old name and picture stay until EventUserInfoUpdate calls this again.
  if (!user) return;
  nameTxt->SetText(user->GetDisplayName());
  playerHead->SetPlayerHead(user->FaceURL);
}

void CampLobby::OpenRace() { core::Context::Services<modes::PvPManager>().UseTicket(); }

void CampLobby::OpenSettings() { core::Open<launch::SettingDialog>(); }

}  // namespace racer::home
