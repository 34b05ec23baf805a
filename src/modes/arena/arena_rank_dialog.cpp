/*
 * Runs the arena's main screen with its rankings, tickets, win streak and time left, and leads to
 * the other arena screens. Show sets up the fixed parts, then SetView draws what depends on
 * ArenaData. EventArenaUpdate repeats SetView, but reloads a ranking only if `ranking`, the last
 * known season and score, has changed. claimedSeason prevents repeated claims, and hasAppeared
 * holds back pop-ups until the dialog is visible.
 */
#include "modes/arena/arena_rank_dialog.h"

#include "core/dialog/tips_dialog.h"
#include "core/events/event_bus.h"
#include "core/events/launch_events.h"
#include "core/kits/time_kit.h"
#include "core/services/context.h"
#include "engine/data/localisation.h"
#include "engine/text/text.h"
#include "modes/arena/arena_manager.h"
#include "modes/arena/arena_rank_panel.h"
#include "modes/arena/arena_ticket_display_item.h"
#include "modes/shared/rank_info_utils.h"
#include "progression/guide/guide_manager.h"
#include "progression/guide/guide_util.h"
#include "ui/home/home_ui.h"
#include "ui/toolkit/count_down_center.h"
#include "ui/toolkit/red_dot_const.h"
#include "ui/toolkit/red_dot_manager.h"
#include "ui/widgets/tab_button_hub.h"

namespace racer::modes {

using core::Context;
using core::TimeKit;
using engine::Bind;
using progression::ActivityDataUtil;

RACER_COMPONENT(ArenaRankDialog);

namespace {

ArenaManager& GetArena() { return Context::Services<ArenaManager>(); }

}  // namespace

void ArenaRankDialog::OnCreated() {
  core::Bus().Subscribe(Bind<&ArenaRankDialog::OnArenaUpdate>(this));
  core::Bus().Subscribe(Bind<&ArenaRankDialog::OnSettlement>(this));
  core::Bus().Subscribe(Bind<&ArenaRankDialog::OnStateReceived>(this));
}

// The countdown belongs to a shared centre and calls a method of this dialog, so it has to stop
// before the dialog is gone.
void ArenaRankDialog::OnDestroyed() {
  ui::CountDownCenter::DefaultCenter().StopCountDown(CountDownKey);
}

void ArenaRankDialog::Show() {
  Dialog::Show();
  GetArena().ModuleEnter();
  // Has to precede SelectTab: it registers the callbacks through which a loaded page updates the
  // player's own row.
  Setup();
  SetView();
  SelectTab(static_cast<int>(InfoTab::ArenaSeason));
  if (auto* const guide = Context::FindService<progression::GuideManager>())
    guide->Trigger(net::GuidePipelineType::IntroductionArenaRace, 1);
}

void ArenaRankDialog::Setup() {
  // Ignores a page that arrives after the player has left its tab.
  const auto refreshOn = [this](InfoTab tab) {
    return [this, tab](const pb::PvpRankResp* page) {
      if (nowTab == tab) RefreshMyInfo(page);
    };
  };
  arenaSeasonRankPanel->RegisterUpdateMyPlayer(refreshOn(InfoTab::ArenaSeason));
  arenaWorldRankPanel->RegisterUpdateMyPlayer(refreshOn(InfoTab::ArenaWorld));
  // Remembers what the first ranking is loaded for, so that an update with the same season and
  // score does not load it again.
  ranking = {GetArena().ArenaData.Id, GetArena().ArenaData.Score};
  tabButtonHub->Init();
  arenaTicketDisplayItem->Setup();
  Context::Services<ui::RedDotManager>().SetRedDotNodeCallback(
      ui::RedDotConst::HomeEventsActivityArenaReport, {}, redDot);
}

// Also called when a season ends while the dialog is open.
void ArenaRankDialog::SetView() {
  ClaimReward();
  // Comes before StartCountDown, which switches the button off again if no time is left. In the
  // reverse order, the button could stay active after the end.
  startBtn->SetActive(ActivityDataUtil::InRegisterActive(GetArena().ArenaData.ActivityTime));
  StartCountDown();
  SetStreakWinCnt();
}

// Claims the season's reward only once, because the server may resend its state before it delivers
// the reward.
void ArenaRankDialog::ClaimReward() {
  const ArenaData& arena = GetArena().ArenaData;
  const bool isDue =
      arena.RewardStatus == economy::RewardStatus::CanClaim && claimedSeason != arena.Id;
  // Remembers the season only if the request went out; otherwise the next SetView tries again.
  // After a claim for season 7, further updates for 7 send nothing, while season 8 is claimed
  // anew.
  if (isDue && GetArena().ArenaRewardClaimReq()) claimedSeason = arena.Id;
}

// Claims the reward again after a reconnect, because the first claim may have been lost with the
// connection.
void ArenaRankDialog::OnStateReceived(const core::EventStateReceived&) {
  // Stands for no season, so that the comparison in ClaimReward no longer holds back the current
  // one.
  claimedSeason = -1;
  ClaimReward();
}

// Shows the time left, unless the season has no end.
void ArenaRankDialog::StartCountDown() {
  const std::int64_t end = GetArena().ArenaData.ActivityTime.RegisterEnd;
  timeDown->SetActive(end != -1);
  // Stops the old countdown before the early return, so that it does not run on if the season now
  // has no end.
  ui::CountDownCenter::DefaultCenter().StopCountDown(CountDownKey);
  if (end == -1) return;
  const auto left = static_cast<std::int32_t>(end - TimeKit::GetServerTime());
  // Shows the time at once instead of waiting for the first tick, and also handles a season that
  // is over: with an end of 1000, a server time of 940 gives 60 and starts the countdown, while
  // 1000 gives 0 and only shows the break.
  OnCountDown(left);
  if (left > 0) {
    ui::CountDownCenter::DefaultCenter().StartCountDown(left, CountDownKey,
                                                        Bind<&ArenaRankDialog::OnCountDown>(this));
  }
}

void ArenaRankDialog::OnCountDown(std::int32_t left) {
  timeDownText->SetText(left > 0 ? TimeKit::TimeLeftFormat(left)
                                 : engine::Localise("label_event_season_break"));
  // Only switches the button off. SetView switches it on again when registration is open.
  if (left <= 0) startBtn->SetActive(false);
}

void ArenaRankDialog::SetStreakWinCnt() {
  const std::int32_t count = GetArena().ArenaData.StreakWinCnt;
  // A single win is not a streak, so the hint appears from 2.
  winStreakTips->SetActive(count > 1);
  tipsText->SetText(fmt::format("{}{}", engine::Localise("label_arena_win_streak_score"), count));
}

void ArenaRankDialog::SelectTab(int tab) {
  // Set before the tab is selected, because the callbacks from Setup drop a page whose tab is not
  // nowTab.
  nowTab = static_cast<InfoTab>(tab);
  tabButtonHub->Select(tab);
}

// Without a page, the rank stays as GetSelfRankInfo gives it. The score comes from ArenaData in
// both cases, so the row agrees with the rest of the screen.
void ArenaRankDialog::RefreshMyInfo(const pb::PvpRankResp* page) {
  pb::RankUserInfo own = RankInfoUtils::GetSelfRankInfo();
  own.set_score(GetArena().ArenaData.Score);
  if (page) own.set_rank(page->selfrank());
  selfContent->Setup(own);
}

void ArenaRankDialog::OnArenaUpdate(const EventArenaUpdate&) {
  SetView();
  const std::pair now(GetArena().ArenaData.Id, GetArena().ArenaData.Score);
  // Stores the new pair and compares the old one in a single step. From {7, 1200} to {7, 1200},
  // for instance when only the streak changed, it stops here; {7, 1230} goes on to reload.
  if (std::exchange(ranking, now) == now) return;
  RefreshMyInfo(nullptr);
  arenaSeasonRankPanel->OnEventArenaUpdate();
  arenaWorldRankPanel->OnEventArenaUpdate();
  // Reloads only the visible ranking. The other ranking loads when its tab is opened.
  nowTab == InfoTab::ArenaSeason ? arenaSeasonRankPanel->GetNextPage()
                                 : arenaWorldRankPanel->GetNextPage();
}

// Does nothing until the dialog has appeared. If the player leaves earlier, the changes are shown
// next time.
void ArenaRankDialog::ShowChanges() {
  if (hasAppeared) GetArena().ShowChanges();
}

void ArenaRankDialog::OnShowComplete() {
  // Has to be set before the call below, which does nothing otherwise.
  hasAppeared = true;
  ShowChanges();
}

// Closing is no dead end: OnBack of the selection dialog opens this one again.
void ArenaRankDialog::OnGotoSelectEnemyClick() {
  core::Open<ArenaMatchSelectionDialog>();
  Close();
}

void ArenaRankDialog::OnGotoFormationClick() {
  core::Open<ArenaSelectDefenseDialog>();
  Close();
}

void ArenaRankDialog::CLickIntro() {
  progression::GameIntroductionTool::ShowArenaRaceIntroduction();
}

void ArenaRankDialog::ClickFightReport() { core::OpenOnce<ArenaBattleReportDialog>(); }

void ArenaRankDialog::OnStageRewardClick() { core::Open<ArenaStageRewardInfoDialog>(); }

void ArenaRankDialog::OnBack() {
  Close();
  // The home screen may not exist; then the dialog just closes.
  if (const auto home = ui::HomeUI::InsHome())
    home->ModuleShowImmediately(net::ModuleType::Activity);
}

bool ArenaRankDialog::HandleBackEvent() {
  OnBack();
  return true;
}

}  // namespace racer::modes
