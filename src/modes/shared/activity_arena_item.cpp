/*
 * Shows the arena's entry among the activities: its lock, the player's stage, the time left and a
 * red dot. Setup fills it from the given data, and each arena update fills it again from
 * ArenaManager. Both go through SetView, which restarts the countdown. A click closes the
 * surrounding screen through onClose and opens the ranking, but only if the arena is unlocked.
 */
#include "modes/shared/activity_arena_item.h"

#include "core/events/event_bus.h"
#include "core/kits/time_kit.h"
#include "core/services/context.h"
#include "engine/data/localisation.h"
#include "engine/text/text.h"
#include "modes/arena/arena_manager.h"
#include "modes/arena/arena_screens.h"
#include "modes/arena/arena_stage_item.h"
#include "progression/unlock/unlock_check.h"
#include "ui/toolkit/count_down_center.h"
#include "ui/toolkit/red_dot_const.h"
#include "ui/toolkit/red_dot_manager.h"

namespace racer::modes {

using engine::Bind;
using net::ModuleType;
using progression::UnlockCheck;
using ui::CountDownCenter;

RACER_COMPONENT(ActivityArenaItem);

void ActivityArenaItem::OnCreated() {
  core::Bus().Subscribe(Bind<&ActivityArenaItem::OnArenaUpdate>(this));
}

void ActivityArenaItem::OnArenaUpdate(const EventArenaUpdate&) {
  // The event only signals the change; the data comes from the manager.
  SetView(core::Context::Services<ArenaManager>().ArenaData);
}

void ActivityArenaItem::Setup(const ArenaData& activityData, std::function<void()> close) {
  onClose = std::move(close);
  SetView(activityData);
}

void ActivityArenaItem::SetView(const ArenaData& data) {
  const bool isUnlocked = UnlockCheck::ModelUnlock(ModuleType::Arena);
  lockView->SetActive(!isUnlocked);
  timeView->SetActive(isUnlocked);
  lockText->SetText(UnlockCheck::GetModuleLockMsg(ModuleType::Arena));
  arenaStageItem->Setup(data.Score, false);
  StartCountDown(data);
  core::Context::Services<ui::RedDotManager>().SetRedDotNodeCallback(
      ui::RedDotConst::HomeEventsActivityArena, {}, redDot);
}

// Shows the time left, unless the season has no end.
void ActivityArenaItem::StartCountDown(const ArenaData& data) {
  // Leaves the previous countdown while countDownKey still holds its key. Otherwise repeated
  // updates could leave an old countdown running under another id.
  OnDestroyed();
  // An end of -1 means no end: the time is hidden and no countdown is joined.
  const std::int64_t end = data.ActivityTime.RegisterEnd;
  timeDown->GetObject().SetActive(end != -1);
  countDownKey = fmt::format("ActivityArenaItem_{}", data.Id);
  if (end == -1) return;
  const auto left = static_cast<std::int32_t>(end - core::TimeKit::GetServerTime());
  // Shows the time at once instead of waiting for the countdown's first call. With an end of 1000
  // and a server time of 940, it starts at 60 seconds.
  CountDown(left);
  CountDownCenter::DefaultCenter().JoinCountDown(left, countDownKey,
                                                 Bind<&ActivityArenaItem::CountDown>(this));
}

void ActivityArenaItem::CountDown(std::int32_t seconds) {
  // Zero and negative values, as for a season that has already ended, show the finished text.
  timeDown->SetText(seconds < 1 ? engine::Localise("label_league_finished")
                                : core::TimeKit::TimeLeftFormat(seconds));
}

void ActivityArenaItem::OnDestroyed() {
  // Uses the same key and binding as JoinCountDown, so that the countdown doesn't keep calling a
  // destroyed item.
  CountDownCenter::DefaultCenter().ExitCountDown(countDownKey,
                                                 Bind<&ActivityArenaItem::CountDown>(this));
}

void ActivityArenaItem::OnClick() {
  if (!UnlockCheck::ModelUnlock(ModuleType::Arena)) return;
  if (onClose) onClose();
  core::OpenOnce<ArenaRankDialog>();
}

}  // namespace racer::modes
