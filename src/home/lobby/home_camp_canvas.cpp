/*
 * Runs the lobby: it shows and hides the interface, forwards clicks to the tabs and opens waiting
 * messages one at a time. OnLateUpdate() drives this each frame, first matching the visibility to
 * the open dialogs and then showing messages if the lobby is free. Bus events only set a flag or
 * refresh what is visible. Unlock states and layout widgets are refreshed whenever the lobby
 * appears again.
 */
#include "home/lobby/home_camp_canvas.h"

#include "athletes/widgets/late_results.h"
#include "core/audio/audio_controller.h"
#include "core/dialog/common_msg_dialog.h"
#include "core/events/advertise_show_next.h"
#include "core/events/event_bus.h"
#include "core/events/launch_events.h"
#include "core/loading/transitions.h"
#include "core/services/context.h"
#include "economy/payment/game_payment.h"
#include "economy/resources/res_anim_handler.h"
#include "engine/data/files.h"
#include "engine/data/localisation.h"
#include "home/hub/hub_screens.h"
#include "home/lobby/home_camp_panels.h"
#include "home/lobby/home_layout_widgets.h"
#include "home/lobby/home_tab_controller.h"
#include "modes/pvp/pvp_manager.h"
#include "net/account/login_helper.h"
#include "progression/advert/advertise_mgr.h"
#include "progression/guide/guide_manager.h"
#include "progression/player/player_level_updater.h"
#include "progression/tasks/tasks_screens.h"
#include "progression/unlock/main_game.h"
#include "progression/unlock/unlock_check.h"
#include "race/flow/race_results.h"
#include "roster/athletes/athlete.h"
#include "social/base/social_controller.h"
#include "social/mail/mail_screens.h"
#include "ui/home/home_events.h"

namespace racer::launch {
class SettingDialog;
}

namespace racer::home {

using core::Context;
using net::ModuleType;

RACER_COMPONENT(HomeCampCanvas);

void HomeCampCanvas::OnCreated() {
  insHome = this;
  core::Bus().Subscribe(engine::Bind<&HomeCampCanvas::OnMessagePending>(this));
  core::Bus().Subscribe(engine::Bind<&HomeCampCanvas::OnStateReceived>(this));
}

void HomeCampCanvas::OnFirstFrame() {
  Context::Services<roster::Athlete>().CheckAthleteListRedDot();
  // The callback captures this, so the tabs must not call it after the canvas is gone.
  homeCampModulePanel->SetUp(
      [this](ModuleType type, bool animated) { ModuleClick(type, animated); });
  homeTab->Init();
  // Each widget is set up before ShowHomeSceneView() refreshes it for the first time.
  for (const auto& control : homeLayoutControls) control->Setup();
  Context::Services<progression::MainGame>().SetGameType(net::CompetitionType::None);
  ShowHomeSceneView();
  core::Bus().Publish(core::EventHomeLoadEnd{});
}

void HomeCampCanvas::OnLateUpdate() {
  FollowDialogs();
  // Opens no dialog in the first frame, which takes long enough already.
  if (!std::exchange(isReady, true)) return;
  // IsFree() is tested first, so the flag survives while something covers the lobby. It is cleared
  // before the messages are shown, so that an event published meanwhile can set it again.
  if (IsFree() && std::exchange(hasPendingMessages, false)) ShowPendingMessages();
  // A dialog opened by the line above also sets the flag. Once it closes, the steps run again from
  // the first, and the next message gets its turn.
  hasPendingMessages |= !IsFree();  // a screen over the lobby may cause or delay messages
}

bool HomeCampCanvas::OnShowing() const { return uIContent->IsActiveInHierarchy(); }

void HomeCampCanvas::FollowDialogs() {
  const bool isCovered = core::Dialog<>::IsHomeCovered();
  // The two values are equal exactly when the interface is in the wrong state: active though
  // covered, or inactive though uncovered. HideUI() therefore runs only on a change, not each
  // frame.
  if (uIContent->IsActive() == isCovered) HideUI(isCovered);
}

void HomeCampCanvas::HideUI(bool hide) {
  // The content is activated before the refresh below, so the panels are updated while visible.
  uIContent->SetActive(!hide);
  if (hide) return core::Bus().Publish(ui::EventLivingRoomHidden{});
  ShowHomeSceneView();
  homeTab->AnimShowBar();
}

// A hidden lobby is refreshed when it is shown again.
void HomeCampCanvas::OnStateReceived(const core::EventStateReceived&) {
  if (!OnShowing()) return;
  ShowHomeSceneView();
  homeTab->RefreshPanel();
}

// Restarts the music, because screens that hid the lobby may have stopped it.
void HomeCampCanvas::ShowHomeSceneView() {
  core::AudioController::PlayHomeBgm();
  // Attaches the dots before ShowOpenParts() hides the one whose feature is locked. In the other
  // order, attaching could undo the hiding.
  homeCampRedDotPanel->SetUp();
  ShowOpenParts();
}

void HomeCampCanvas::ShowOpenParts() {
  CheckModelUnlock();
  for (const auto& control : homeLayoutControls) control->Refresh();
}

void HomeCampCanvas::CheckModelUnlock() {
  homeCampModulePanel->CheckModelUnlock();
  homeCampRedDotPanel->CheckModelUnlock();
}

// True if the lobby is visible, no dialog is open, no fade is running and no GamePipeline exists.
// A missing fade object counts as no fade.
bool HomeCampCanvas::IsFree() const {
  const auto fade = core::TransitionFade::Instance();
  return OnShowing() && !core::Dialog<>::IsAnyOpen() && !(fade && fade->IsUnderWay()) &&
         !race::GameFlowManager::Instance().GamePipeline;
}

// Shows what opens by itself, one at a time, and only while nothing covers the lobby.
void HomeCampCanvas::ShowPendingMessages() {
  using Step = void (HomeCampCanvas::*)();
  // The order is the priority. A step with nothing to show must leave the lobby free, and one that
  // has shown its message must not show it again on the next pass, or the later steps would never
  // be reached.
  for (const Step show : {&HomeCampCanvas::ShowSaveFailure, &HomeCampCanvas::ShowSignedOut,
                          &HomeCampCanvas::ShowRefusedReceipts, &HomeCampCanvas::ShowUnseenRace,
                          &HomeCampCanvas::ShowLateResults, &HomeCampCanvas::ShowRaceChange,
                          &HomeCampCanvas::CheckUpgrade, &HomeCampCanvas::ShowLateRewards,
                          &HomeCampCanvas::TriggerHomeGuide, &HomeCampCanvas::ShowInvitation,
                          &HomeCampCanvas::ShowLeague, &HomeCampCanvas::ExpiredPopup}) {
    (this->*show)();
    // Stops as soon as a step has covered the lobby. The remaining steps wait for the next pass.
    if (!IsFree()) return;
  }
}

void HomeCampCanvas::ShowSaveFailure() {
  if (!engine::TakeSaveFailure()) return;
  core::CommonMsgDialogCtx ctx;
  ctx.Title = engine::Localise("label_notice");
  ctx.Msg = engine::Localise("ui_nothing_saved");
  ctx.BtnTxtPositive = engine::Localise("confirm");
  core::Open<core::CommonMsgDialog>(std::move(ctx));
}

// Explains why the player's athletes are missing.
void HomeCampCanvas::ShowSignedOut() {
  if (!net::LoginHelper::TakeIsSignedOut()) return;
  core::CommonMsgDialogCtx ctx;
  ctx.Title = engine::Localise("label_notice");
  ctx.Msg = engine::Localise("account_signed_out");
  ctx.BtnTxtPositive = engine::Localise("label_setting");
  ctx.BtnTxtNegative = engine::Localise("label_cancel");
  // Only the positive button has an action, which leads to the settings.
  ctx.PositiveAction = [] { core::Open<launch::SettingDialog>(); };
  core::Open<core::CommonMsgDialog>(std::move(ctx));
}

// Like the other one-line steps, this wraps a foreign call in a member function without arguments,
// as the table in ShowPendingMessages() requires.
void HomeCampCanvas::ShowRefusedReceipts() { economy::GamePayment::Instance().ShowLateRefusals(); }

void HomeCampCanvas::ShowUnseenRace() { Context::Services<race::RaceResults>().ShowUnseen(); }

void HomeCampCanvas::ShowLateResults() { Context::Services<athletes::LateResults>().ShowNext(); }

void HomeCampCanvas::ShowRaceChange() { Context::Services<modes::PvPManager>().ShowChange(); }

// Shows newly unlocked features at once, because they must be visible while the new level is
// celebrated.
void HomeCampCanvas::CheckUpgrade() {
  levelUpdater->CheckUpgrade();
  // No longer being free is the sign that the level check has opened something.
  if (!IsFree()) ShowOpenParts();
}

void HomeCampCanvas::ShowLateRewards() { economy::ResAnimHandler::ShowQueuedRewards(); }

void HomeCampCanvas::TriggerHomeGuide() {
  auto* const guides = Context::FindService<progression::GuideManager>();
  if (!guides) return;
  guides->InterruptGuides();
  guides->Trigger(net::GuidePipelineType::PvpMatch, 1);
  guides->Trigger(net::GuidePipelineType::TaskClaim, 1);
  // Rating is asked for only if the guides above left the lobby free. Otherwise IsRatingDue stays
  // set, and a later pass tries again.
  if (guides->IsRatingDue && IsFree()) {
    guides->IsRatingDue = false;
    guides->Trigger(net::GuidePipelineType::RateUs, 1);
  }
}

void HomeCampCanvas::ShowInvitation() {
  Context::Services<social::SocialController>().TeamInviteHandler.TryShowNotification();
}

void HomeCampCanvas::ShowLeague() {
  if (!levelUpdater->IsUpToDate()) return;  // the level that unlocks the league is celebrated first
  if (!progression::UnlockCheck::ModelUnlock(ModuleType::PvpLeague)) return;
  const modes::PvpLeague& league = Context::Services<modes::PvPManager>().League;
  // WasDisplayed() keeps repeated passes from triggering the display again.
  if (!league.WasDisplayed()) league.TriggerDisplay();
}

void HomeCampCanvas::ExpiredPopup() {
  // Promotions wait for the level celebration too, as the league does.
  if (!levelUpdater->IsUpToDate()) return;
  auto* const promotions = Context::FindService<progression::AdvertiseMgr>();
  if (promotions) promotions->PopTip(progression::AdPosType::Home);
}

void HomeCampCanvas::ModuleClick(ModuleType type, bool animated) {
  std::shared_ptr<ui::MainPanelData> data;
  // The shop gets a context with default values. Other tabs are opened with null data.
  if (type == ModuleType::Shop) data = std::make_shared<ui::ShopDialogCtx>();
  homeTab->ShowPanel(type, animated, std::move(data));
}

bool HomeCampCanvas::IsAt(ModuleType type) const { return homeTab->IsShow(type); }

// Dialogs are closed first, and FollowDialogs() is called directly instead of waiting for the next
// late update, so that the interface is back before the tab is shown without animation.
void HomeCampCanvas::ModuleShowImmediately(ModuleType type,
                                           std::shared_ptr<ui::MainPanelData> data) {
  core::Dialog<>::CloseAllDialogs();
  FollowDialogs();
  homeTab->ShowPanel(type, false, std::move(data));
}

void HomeCampCanvas::ShopScrollToOrOpen(std::int32_t tabId) {
  auto data = std::make_shared<ui::ShopDialogCtx>();
  data->TabId = tabId;
  // Must be read before the shop is shown, because afterwards the answer would no longer tell
  // whether it had been open already.
  const bool isThere = homeTab->IsShow(ModuleType::Shop);
  ModuleShowImmediately(ModuleType::Shop, std::move(data));
  // A shop that was already open is scrolled explicitly. One opened just now receives the tab
  // through data->TabId.
  if (isThere) homeTab->GetPanel(ModuleType::Shop)->ScrollTo(tabId);
}

void HomeCampCanvas::OnPlayerLevelClick() { core::Open<launch::SettingDialog>(); }
void HomeCampCanvas::OnHubLayoutClick() { core::Open<LayoutAthListDialog>(); }
void HomeCampCanvas::OnTaskClick() { core::Open<progression::TaskTabListDialog>(); }
void HomeCampCanvas::ShowMail() { core::Open<social::MailBoxDialog>(); }

}  // namespace racer::home
