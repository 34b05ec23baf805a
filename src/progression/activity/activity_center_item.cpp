/*
 * Shows one activity as an entry with its title, lock state, red dot, record and remaining time.
 * SetData can be called again with other data: it leaves the old countdown, stores the data and
 * redraws everything through SetView, which joins a new countdown. A click on an unlocked entry
 * redirects the player if the activity's time allows it, and then runs the action given to
 * SetData.
 */
#include "progression/activity/activity_center_item.h"

#include "core/kits/dizoz_ivi.h"
#include "core/kits/time_kit.h"
#include "core/services/context.h"
#include "engine/data/localisation.h"
#include "progression/activity/activity_redirect_data.h"
#include "progression/unlock/unlock_check.h"
#include "ui/toolkit/count_down_center.h"
#include "ui/toolkit/red_dot_manager.h"

namespace racer::progression {

using core::Context;
using core::DizozIvi;
using engine::Bind;
using ui::CountDownCenter;

RACER_COMPONENT(ActivityCenterItem);

void ActivityCenterItem::SetData(ActivityEntryDataVariants newData, std::function<void()> onClick) {
  // Must come before SetView, because StartCountDown overwrites countDownKey, and the old
  // countdown could then no longer be left.
  LeaveCountDown();
  Data = std::move(newData);
  onClickAction = std::move(onClick);
  SetView();
}

void ActivityCenterItem::SetView() {
  const ActivityBasicData& basic = Data.ActivityBasicData;
  DizozIvi::SetActiveVirtual(unlockView, !basic.LockState);
  DizozIvi::SetActiveVirtual(lockView, basic.LockState);
  if (titleText) titleText->SetText(engine::Localise(Data.ActivityEntryData.TitleKey));
  if (lockMsg && basic.LockState) {
    lockMsg->SetText(UnlockCheck::GetConditionLockMsg(basic.UnlockCheck));
  }
  Context::Services<ui::RedDotManager>().SetRedDotNodeCallback(
      ActivityDataUtil::GetRedDotKey(basic.ActivityId), {}, redDot);
  SetRecordView();
  StartCountDown();
}

void ActivityCenterItem::SetRecordView() {
  if (!score || !Data.ActivityExData) return;
  const std::int32_t medals = Data.ActivityExData->GetClaimCount();
  // The icon number is at least 1: with 0 medals the entry shows "medal/1" and "--", with 3 it
  // shows "medal/3" and the best result.
  recordImg->SetIcon(fmt::format("medal/{}", std::max(medals, 1)));
  score->SetText(medals < 1 ? "--" : Data.ActivityExData->GetBestResult());
}

// Activities without an end show no countdown.
void ActivityCenterItem::StartCountDown() {
  const std::int64_t end = Data.ActivityBasicData.ActivityTime.RegisterEnd;
  if (!timeDown) return;
  timeDown->GetObject().GetParent()->SetActive(end != -1);
  if (end == -1) return;
  // The key holds the id and the end, so activity 7 with end 1000 gets "ActivityCenter_7@1000". At
  // server time 940 its countdown starts at 60 seconds.
  countDownKey = fmt::format("ActivityCenter_{}@{}", Data.ActivityBasicData.ActivityId, end);
  CountDownCenter::DefaultCenter().JoinCountDown(
      static_cast<std::int32_t>(end - core::TimeKit::GetServerTime()), countDownKey,
      Bind<&ActivityCenterItem::CountDown>(this));
}

void ActivityCenterItem::LeaveCountDown() {
  if (countDownKey.empty()) return;
  // Empties countDownKey while passing on its old value, so a second call does nothing.
  CountDownCenter::DefaultCenter().ExitCountDown(std::exchange(countDownKey, {}),
                                                 Bind<&ActivityCenterItem::CountDown>(this));
}

void ActivityCenterItem::CountDown(std::int32_t seconds) {
  timeDown->SetText(seconds < 1 ? engine::Localise("label_league_finished")
                                : core::TimeKit::TimeLeftFormat(seconds));
}

void ActivityCenterItem::OnClick() {
  const ActivityBasicData& basic = Data.ActivityBasicData;
  if (basic.LockState) return;
  const bool hasBegun = basic.ActivityTime.Start <= core::TimeKit::GetServerTime();
  auto* const manager = Context::FindService<ActivityManager>();
  // Comes before the next check, so an activity that has begun loses its red dot even if no
  // redirect follows.
  if (hasBegun && manager) manager->DisableRedDot(basic.ActivityId);
  if (!ActivityDataUtil::InActive(basic.ActivityTime)) return;
  RdActivity target;
  target.ActivityId = basic.ActivityId;
  const std::function<void()> onGone = onClickAction;  // the redirect may destroy this entry
  if (const auto* const redirects = Context::FindService<ui::RedirectManager>()) {
    redirects->DoRedirect(Data.ActivityEntryData.RedirectType, &target);
  }
  // Runs even if there was no redirect manager, but not after one of the early returns.
  if (onGone) onGone();
}

}  // namespace racer::progression
