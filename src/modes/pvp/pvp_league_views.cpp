/*
 * Shows the star league as a lobby entry and as a dialog with a ranking. The views keep little
 * state of their own: they read the PvpLeague held by PvPManager and refresh on its events. An
 * unclaimed reward takes precedence throughout, so the dialog shows the ended period until the
 * reward is claimed and only then the current one. Entry and dialog count down under separate
 * keys, so both can run at once.
 */
#include "modes/pvp/pvp_league_views.h"

#include "core/dialog/tips_dialog.h"
#include "core/events/event_bus.h"
#include "core/events/event_change_lang.h"
#include "core/kits/time_kit.h"
#include "core/services/context.h"
#include "economy/collect/collector_manager.h"
#include "economy/resources/reward_display_item.h"
#include "engine/data/localisation.h"
#include "modes/pvp/pvp_manager.h"
#include "modes/pvp/pvp_screens.h"
#include "modes/shared/rank_info_utils.h"
#include "net/analytics/page_open_report.h"
#include "net/copy/transfer.h"
#include "net/push/ws_client_events.h"
#include "progression/guide/guide_manager.h"
#include "progression/guide/guide_util.h"
#include "ui/toolkit/count_down_center.h"
#include "ui/widgets/animated_button.h"

namespace racer::modes {

using core::Context;
using core::ResType;
using core::TimeKit;
using economy::CollectorManager;
using engine::Bind;
using engine::Localise;
using ui::CountDownCenter;

RACER_COMPONENT(PvpLeagueEntry);
RACER_COMPONENT(PvpLeagueRankPanelListItem);
RACER_COMPONENT(PvpLeagueRankPanel);
RACER_COMPONENT(PvpLeagueRankDialog);

namespace {

PvpLeague& GetLeague() { return Context::Services<PvPManager>().League; }

bool IsRunning() {
  return progression::ActivityDataUtil::InRegisterActive(GetLeague().Data.ActivityTime);
}

bool IsEndless() {
  // A league without end still counts as having a timer while a reward waits, because the views
  // then show that the period has finished.
  return GetLeague().Data.ActivityTime.RegisterEnd == -1 && !GetLeague().ExistReward();
}

std::string FormatTimeLeft(std::int32_t seconds) {
  return seconds > 0 ? TimeKit::TimeLeftFormat(seconds) : Localise("label_league_finished");
}

}  // namespace

void PvpLeagueEntry::OnCreated() {
  core::Bus().Subscribe(Bind<&PvpLeagueEntry::OnLeagueUpdate>(this));
  core::Bus().Subscribe(Bind<&PvpLeagueEntry::OnRank>(this));
  core::Bus().Subscribe(Bind<&PvpLeagueEntry::OnChangeLang>(this));
  // Makes this entry the collect target for stars; OnDestroyed must withdraw it, since the manager
  // is given a reference to this object.
  CollectorManager::Instance().RegisterCollectTarget(ResType::Star, *this);
}

void PvpLeagueEntry::OnDestroyed() {
  CollectorManager::Instance().DestroyCollectTarget(ResType::Star, *this);
  // Keeps the countdown of a new lobby, which may open before the old one is destroyed.
  CountDownCenter::DefaultCenter().ExitCountDown(PvpLeague::EntryCountDown,
                                                 Bind<&PvpLeagueEntry::ShowTimeLeft>(this));
}

engine::Vector3 PvpLeagueEntry::GetPosition() const { return GetTransform().GetPosition(); }

void PvpLeagueEntry::Setup() {
  prizeDot->SetActive(GetLeague().ExistReward());
  SetRankText();
  StartCountDown();
}

void PvpLeagueEntry::SetRankText() {
  const std::int32_t rank = GetLeague().Data.Rank;
  // A rank below 1 means that the player has none, so the text is left blank.
  rankText->SetText(rank < 1 ? "" : fmt::format("#{}", rank));
}

void PvpLeagueEntry::StartCountDown() {
  const std::int32_t left = GetLeague().GetTimeLeft();
  // Zero selects the finished label, also when a reward from an earlier period waits while the new
  // period runs.
  if (!IsRunning() || GetLeague().ExistReward() || left <= 0) return ShowTimeLeft(0);
  // Sets the text now, without relying on the first call from the countdown.
  ShowTimeLeft(left);
  CountDownCenter::DefaultCenter().StartCountDown(left, PvpLeague::EntryCountDown,
                                                  Bind<&PvpLeagueEntry::ShowTimeLeft>(this));
}

void PvpLeagueEntry::ShowTimeLeft(std::int32_t seconds) {
  time->SetActive(!IsEndless());
  timeText->SetText(FormatTimeLeft(seconds));
}

void PvpLeagueEntry::OnClick() { core::OpenOnce<PvpLeagueRankDialog>(); }

void PvpLeagueRankPanelListItem::Setup(const pb::RankUserInfo& data) {
  place->SetRank(data.rank());
  const auto user = net::Transfer::Adapt<net::LocalUser>(data.userinfo());
  userHead->Setup(user);
  userName->SetText(user.GetDisplayName());
  score->SetText(std::to_string(data.score()));
  // The rewards come from the league's own table, looked up by rank, not from the ranking message.
  rewardContent->Setup(GetLeague().GetRankReward(data.rank()));
}

void PvpLeagueRankPanel::OnCreated() {
  core::Bus().Subscribe(Bind<&PvpLeagueRankPanel::OnPage>(this));
}

void PvpLeagueRankPanel::Setup(std::int32_t seasonId) {
  // Keeps the ranking and its scroll position after a reconnect.
  const std::pair now(GetLeague().Data.Id, GetLeague().Data.Score);
  // Stores the new pair on each call and compares the old one, so a new period or a changed score
  // reloads the ranking. If the score goes from 30 to 33, the pages are requested again even for
  // the same seasonId.
  const bool isSame = std::exchange(loadedAt, now) == now && sid == seasonId;
  // If no page has arrived yet, the request is repeated even though nothing has changed.
  if (isSame && HasAnyPage()) return;
  // Must be set before GetNextPage, because RequestPage sends sid to choose the period.
  sid = seasonId;
  Clear();
  // Hides the player's own row, which belongs to the ranking just cleared.
  selfContent->SetActive(false);
  GetNextPage();
}

void PvpLeagueRankPanel::RequestPage(std::int32_t page) {
  SendRankReq(net::WsClientEvents::PvpLeagueRank, page, sid);
}

std::optional<pb::RankUserInfo> PvpLeagueRankPanel::MakeSelfInfo() const {
  return RankInfoUtils::GetSelfRankInfo();
}

// Updates the view once for all pushes of a frame. If the player claims the first of two rewards,
// two pushes arrive, and a request between them would show the ranking of the wrong week.
void PvpLeagueRankDialog::OnCreated() {
  refresh.Follow<EventLeagueUpdate>(*this, [this] { SetView(); });
}

void PvpLeagueRankDialog::OnDestroyed() {
  // The countdown calls ShowTimeLeft on this dialog, so it must not outlast it.
  CountDownCenter::DefaultCenter().StopCountDown(PvpLeague::MainCountDown);
}

void PvpLeagueRankDialog::Show() {
  Dialog::Show();
  net::PageOpenReport::Report(net::PageOpenEvent::StarLeague);
  SetView();
  // Keeps TriggerDisplay from opening the dialog again for this period, unless a reward is
  // waiting.
  GetLeague().RecordDisplay();
  // The panel stays hidden until OnShowComplete. SetView has already set it up, so its first page
  // can load during the opening animation.
  rankPanel->GetObject().SetActive(false);
  if (auto* const guide = Context::FindService<progression::GuideManager>()) {
    guide->Trigger(net::GuidePipelineType::IntroductionStarRace, 1);
  }
}

void PvpLeagueRankDialog::OnShowComplete() { rankPanel->GetObject().SetActive(true); }

void PvpLeagueRankDialog::SetView() {
  const PvpLeague& league = GetLeague();
  const bool hasPrize = league.ExistReward();
  const bool isJoined = hasPrize || league.Data.IsJoin;
  btnText->SetText(Localise(hasPrize ? "label_idle_claim" : "label_go_1"));
  btnShiny->SetActive(hasPrize);
  // Chooses the ranking to show: the settled period while its reward is unclaimed, the current one
  // if the player has joined it, otherwise 0. With settlement 7 and period 8 it shows 7; after the
  // claim it shows 8 or 0.
  rankPanel->Setup(hasPrize ? league.Data.SettlementId : isJoined ? league.Data.Id : 0);
  StartCountDown();
}

void PvpLeagueRankDialog::StartCountDown() {
  // A waiting reward belongs to an ended period, so the time left in the current one is not shown.
  const std::int32_t left = GetLeague().ExistReward() ? 0 : GetLeague().GetTimeLeft();
  ShowTimeLeft(left);
  if (left > 0) {
    CountDownCenter::DefaultCenter().StartCountDown(left, PvpLeague::MainCountDown,
                                                    Bind<&PvpLeagueRankDialog::ShowTimeLeft>(this));
  } else {
    // A countdown started earlier would otherwise go on overwriting the text.
    CountDownCenter::DefaultCenter().StopCountDown(PvpLeague::MainCountDown);
  }
}

// Sets everything that depends on time, not only the text, because the countdown calls it too. The
// hint, tips and button can thus change when the period ends, without a message from the server.
void PvpLeagueRankDialog::ShowTimeLeft(std::int32_t seconds) {
  const bool hasPrize = GetLeague().ExistReward(), isJoined = GetLeague().Data.IsJoin;
  const bool bringsStars = !hasPrize && IsRunning();
  timeDownText->SetText(FormatTimeLeft(seconds));
  hint->SetTerm(hasPrize      ? "ui_league_intro_3"
                : bringsStars ? "ui_league_intro_1"
                              : "ui_league_counted");
  // The timer and the tips for players who have not joined exclude each other: the tips replace
  // the timer while the period runs, the player has not joined and no reward waits.
  timeDown->SetActive(!IsEndless() && (isJoined || !bringsStars));
  unJoinTips->SetActive(!isJoined && bringsStars);
  // Mirrors BtnCLick: grass claims the reward, sun starts a race, and stone marks the state in
  // which a click does nothing.
  btn->SetFace(hasPrize ? "grass" : isJoined && bringsStars ? "sun" : "stone");
}

void PvpLeagueRankDialog::BtnCLick() {
  // The reward comes first, even if the player could race. The dialog stays open, and the league
  // update that follows the claim switches it to the current period.
  if (GetLeague().ExistReward()) return GetLeague().RewardClaimReq();
  if (!GetLeague().Data.IsJoin || !IsRunning()) return;
  Close();
  Context::Services<PvPManager>().UseTicket();
}

void PvpLeagueRankDialog::CLickIntro() {
  progression::GameIntroductionTool::ShowStarRaceIntroduction();
}

}  // namespace racer::modes
