#include "home/lobby/home_camp_canvas.h"

#include "athletes/roster/athlete.h"
#include "core/audio/audio_controller.h"
#include "core/events/event_bus.h"
#include "core/events/launch_events.h"
#include "core/services/context.h"
#include "economy/player/player_level_updater.h"
#include "engine/task/waits.h"
#include "home/hub/hub_screens.h"
#include "home/lobby/home_camp_panels.h"
#include "home/lobby/home_layout_widgets.h"
#include "home/lobby/home_tab_controller.h"
#include "modes/pvp/pvp_manager.h"
#include "progression/advert/advertise_mgr.h"
#include "progression/advert/advertise_show_next.h"
#include "progression/guide/guide_manager.h"
#include "progression/tasks/tasks_screens.h"
#include "progression/unlock/main_game.h"
#include "race/flow/game_flow_manager.h"
#include "social/mail/mail_screens.h"

namespace racer::launch {
class SettingDialog;
}

namespace racer::home {

using core::Context;
using net::CompetitionType;
using net::ModuleType;

RACER_COMPONENT(HomeCampCanvas);

void HomeCampCanvas::OnCreated() {
  insHome = this;
  core::Bus().Subscribe(engine::Bind<&HomeCampCanvas::ExpiredPopup>(this));
}

void HomeCampCanvas::OnFirstFrame() {
  Context::Services<athletes::Athlete>().CheckAthleteListRedDot();
  homeCampModulePanel->SetUp(
      [this](ModuleType type, bool animated) { ModuleClick(type, animated); });
  homeTab->Init();
  for (const auto& control : homeLayoutControls) control->Setup();
  auto& lastRace = Context::Services<progression::MainGame>().CompetitionType;
  if (std::exchange(lastRace, CompetitionType::None) == CompetitionType::SinglePvp) {
    Context::Services<modes::PvPManager>().ShowChange();
  }
  TriggerHomeGuide();
  ShowHomeSceneView();
  core::Bus().Publish(core::EventHomeLoadEnd{});
}

bool HomeCampCanvas::OnShowing() const { return uIContent->IsActiveInHierarchy(); }

void HomeCampCanvas::HideUI(bool hide) {
  uIContent->SetActive(!hide);
  if (hide) return;
  ShowHomeSceneView();
  TriggerHomeGuide();
  homeTab->AnimShowBar();
}

void HomeCampCanvas::ShowAnim() {
  if (uIContent->IsActive()) homeTab->AnimShowBar();
}

// Screens that hid the lobby may have stopped its music.
void HomeCampCanvas::ShowHomeSceneView() {
  core::AudioController::PlayHomeBgm();
  homeCampRedDotPanel->SetUp();
  CheckModelUnlock();
  levelUpdater->CheckUpgrade();
  for (const auto& control : homeLayoutControls) control->Refresh();
}

void HomeCampCanvas::CheckModelUnlock() {
  homeCampModulePanel->CheckModelUnlock();
  homeCampRedDotPanel->CheckModelUnlock();
}

void HomeCampCanvas::TriggerHomeGuide() { engine::StartTask(*this, LeadOn()); }

// A frame later, because the lobby often shows for a moment only, between one screen and the next.
engine::Task<> HomeCampCanvas::LeadOn() {
  co_await engine::NextFrame();
  if (!OnShowing() || race::GameFlowManager::Instance().GamePipeline) co_return;
  if (auto* const guides = Context::FindService<progression::GuideManager>()) {
    guides->EndLeftGuides();
    guides->Trigger(net::GuidePipelineType::PvpMatch, 1);
    guides->Trigger(net::GuidePipelineType::TaskClaim, 1);
  }
  ExpiredPopup({});
}

void HomeCampCanvas::ExpiredPopup(const progression::AdvertiseShowNext&) {
  auto* const promotions = Context::FindService<progression::AdvertiseMgr>();
  if (promotions && OnShowing()) promotions->PopTip(progression::AdPosType::Home);
}

void HomeCampCanvas::ModuleClick(ModuleType type, bool animated) {
  std::shared_ptr<MainPanelData> data;
  if (type == ModuleType::Shop) data = std::make_shared<ShopDialogCtx>();
  homeTab->ShowPanel(type, animated, std::move(data));
}

void HomeCampCanvas::ModuleShowImmediately(ModuleType type, std::shared_ptr<MainPanelData> data) {
  homeTab->ShowPanel(type, false, std::move(data));
}

void HomeCampCanvas::ShopScrollToOrOpen(std::int32_t tabId) {
  if (homeTab->IsShow(ModuleType::Shop))
    return homeTab->GetPanel(ModuleType::Shop)->ScrollTo(tabId);
  auto data = std::make_shared<ShopDialogCtx>();
  data->TabId = tabId;
  ModuleShowImmediately(ModuleType::Shop, std::move(data));
}

void HomeCampCanvas::OnPlayerLevelClick() { core::Open<launch::SettingDialog>(); }
void HomeCampCanvas::OnHubLayoutClick() { core::Open<LayoutAthListDialog>(); }
void HomeCampCanvas::OnTaskClick() { core::Open<progression::TaskTabListDialog>(); }
void HomeCampCanvas::ShowMail() { core::Open<social::MailBoxDialog>(); }

}  // namespace racer::home
