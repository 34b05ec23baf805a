/*
 * Keeps an activity's screen in step with its manager's data. Showing the screen, or an update
 * event for the same activity once data is loaded, leads to a refresh that rereads the data, fills
 * the rewards and the ranking, and restarts the countdown. Ranking pages arrive separately as
 * events and go to the list. The countdown is identified by the mode's key and the activity id, so
 * joining and leaving must build the same string.
 */
#include "modes/activity_race/activity_main_dialog.h"

#include "core/events/event_bus.h"
#include "core/events/launch_events.h"
#include "core/kits/time_kit.h"
#include "core/services/context.h"
#include "engine/data/localisation.h"
#include "modes/shared/rank_info_utils.h"
#include "net/analytics/page_open_report.h"
#include "progression/guide/guide_manager.h"
#include "ui/home/home_ui.h"
#include "ui/toolkit/count_down_center.h"

namespace racer::modes {

using core::TimeKit;
using engine::Bind;
using ui::CountDownCenter;

void ActivityMainDialog::OnCreated() {
  core::Bus().Subscribe(Bind<&ActivityMainDialog::OnActivityUpdate>(this));
  core::Bus().Subscribe(Bind<&ActivityMainDialog::OnActivityRank>(this));
}

void ActivityMainDialog::OnDestroyed() { LeaveCountDown(); }

void ActivityMainDialog::Show() {
  Dialog::Show();
  // On the way back the flag keeps its earlier value, so closing the screen still leads to the
  // place the player first came from.
  if (!dialogContext.IsWayBack) {
    const auto home = ui::HomeUI::InsHome();
    GetManager().HasComeFromEvents = home && home->IsAt(net::ModuleType::Activity);
  }
  net::PageOpenReport::Report(mode.page);
  // SetView dereferences the activity's data, so an id that the manager does not know must end
  // here.
  if (!GetManager().IsActivityIdExist(dialogContext.ActivityId)) return ClickClose();
  Refresh();
  if (auto* const guide = core::Context::FindService<progression::GuideManager>())
    guide->Trigger(mode.introduction, 1);
}

void ActivityMainDialog::Refresh() {
  Data = GetManager().GetRaceData(dialogContext.ActivityId);
  SetView();
  StartCountDown();
}

void ActivityMainDialog::SetView() {
  const std::int32_t id = dialogContext.ActivityId;
  // The panel needs the count seen before, so this must run before RecordMedals overwrites it.
  // With 1 seen and 3 won, the panel gets 1 and 3; the next refresh passes 3 and 3.
  rewardPanel->SetUp(Data->RewardRule, GetManager().LastClaimEd[id], Data->ClaimCount,
                     [this](std::int32_t reqValue) { return GetValueText(reqValue); });
  GetManager().RecordMedals(id, Data->ClaimCount);
  // Keeps the ranking and its scroll position after a reconnect.
  const auto& activity = GetManager().GetActivityTotalData(id)->ActivityBasicData;
  const std::pair now(activity.ActivityTime.Start, Data->GetScore());
  // The exchange stores the new pair and returns the old one, so the code below runs only if the
  // period or the score has changed, or if `ranking` was empty.
  if (std::exchange(ranking, now) == now) return;
  rankList->SetUp(mode.rankEvent, id);
  selfInfo = RankInfoUtils::GetSelfRankInfo();
  selfInfo.set_score(Data->GetScore());
  selfRank->Setup(selfInfo);
}

// Shows the time left, unless the activity has no end.
void ActivityMainDialog::StartCountDown() {
  const auto& activity = *GetManager().GetActivityTotalData(dialogContext.ActivityId);
  const std::int64_t end = activity.ActivityBasicData.ActivityTime.RegisterEnd;
  // A refresh can run while an earlier countdown is still joined, so that one is left first.
  LeaveCountDown();
  timeDown->GetObject().GetParent()->SetActive(end != -1);
  // Without an end, the value 1 makes OnCountDown keep the button active, and the text it sets
  // stays hidden with its parent. An end 90 seconds ahead gives 90; a past end gives 0, which
  // hides the button and joins no countdown.
  const auto left =
      end == -1
          ? 1
          : static_cast<std::int32_t>(std::max<std::int64_t>(end - TimeKit::GetServerTime(), 0));
  OnCountDown(left);
  if (end == -1 || left == 0) return;
  CountDownCenter::DefaultCenter().JoinCountDown(
      left, fmt::format("{}_{}", mode.countDownKey, dialogContext.ActivityId),
      Bind<&ActivityMainDialog::OnCountDown>(this));
}

void ActivityMainDialog::LeaveCountDown() {
  CountDownCenter::DefaultCenter().ExitCountDown(
      fmt::format("{}_{}", mode.countDownKey, dialogContext.ActivityId),
      Bind<&ActivityMainDialog::OnCountDown>(this));
}

void ActivityMainDialog::OnCountDown(std::int32_t seconds) {
  timeDown->SetText(seconds < 1 ? engine::Localise("label_event_season_break")
                                : TimeKit::TimeLeftFormat(seconds));
  btnObj->SetActive(seconds > 0);
}

// Updates the screen, because a new week may have begun, or a race that the player left may have
// ended.
void ActivityMainDialog::OnActivityUpdate(const progression::EventActivityUpdate& update) {
  // The subscription begins in OnCreated, so an event can come before Refresh has loaded any data.
  if (Data && update.ActivityId == dialogContext.ActivityId) Refresh();
}

void ActivityMainDialog::OnActivityRank(const progression::EventActivityRank& event) {
  const pb::ActivityRankResp& page = event.RankResp;
  if (!Data || page.activityid() != dialogContext.ActivityId) return;
  if (page.has_selfinfo()) {
    pb::RankUserInfo own = page.selfinfo();
    // The player's entry may come without user info, which is then taken from selfInfo.
    if (!own.has_userinfo()) *own.mutable_userinfo() = selfInfo.userinfo();
    selfRank->Setup(own);
  }
  rankList->HandPage(page.page(), page.pagecount(), page.list());
}

ActivityRaceCtx ActivityMainDialog::CloseForNext() {
  // The id is copied before Close, so the result does not depend on what closing does to the
  // context.
  const std::int32_t id = dialogContext.ActivityId;
  Close();
  return {{}, id};
}

// Leads back to the events page, unless the player has come from a wardrobe that is still open.
void ActivityMainDialog::ClickClose() {
  Close();
  const auto home = ui::HomeUI::InsHome();
  if (home && GetManager().HasComeFromEvents && !GetTop())
    home->ModuleShowImmediately(net::ModuleType::Activity);
}

bool ActivityMainDialog::HandleBackEvent() {
  ClickClose();
  return true;
}

}  // namespace racer::modes
