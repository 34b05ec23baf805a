/*
 * Moves the level bar along with the experience counter and opens the level dialog when a new
 * level is reached. The counter's tween feeds the slider, and AdvertiseShowNext goes out when the
 * tween ends or after a sync. The stored CelebratedLevel connects CheckUpgrade(), which raises it,
 * with IsSurprise(), which compares against it.
 */
#include "progression/player/player_level_updater.h"

#include "core/events/advertise_show_next.h"
#include "core/events/event_bus.h"
#include "core/settings/player_prefs.h"
#include "economy/resources/currency_manager.h"
#include "progression/player/player_level_handler.h"
#include "progression/player/player_level_slider.h"
#include "progression/player/player_screens.h"
#include "progression/unlock/unlock_check.h"

namespace racer::progression {

using economy::ResourceUIUpdater;

RACER_COMPONENT(PlayerLevelUpdater);

namespace {

// The last level that was celebrated. Persists across restarts, so that a level reached while the
// game was closed is still celebrated.
constexpr core::PlayerKey CelebratedLevel{"celebrated_level"};

}  // namespace

void PlayerLevelUpdater::OnOnUpdateTween(std::int64_t value) {
  ResourceUIUpdater::OnOnUpdateTween(value);
  slider->UpdateSlider(value);
}

bool PlayerLevelUpdater::IsUpToDate() const {
  // The shown count differs from the balance while experience flies, and rewardDelay covers the
  // moment before it starts.
  return GetCount() == economy::ResHandler::GetResCnt(GetResourceType()) &&
         !rewardDelay.IsPlaying();
}

void PlayerLevelUpdater::CheckUpgrade() {
  if (!IsUpToDate()) return;
  const std::int32_t level = PlayerLevelHandler::GetPlayerLevel();
  const std::int32_t last = core::CPlayerPrefs::GetInt(CelebratedLevel);
  if (last >= level) return;
  // Stored before the dialog opens, so that a repeated call finds nothing left to celebrate.
  core::CPlayerPrefs::SetInt(CelebratedLevel, level);
  // From 5 to 7, one dialog covers both levels. From 0 to 7, the level is just stored.
  if (last > 0) core::OpenOnce<PlayerLevelUpgradeDialog>(LevelChangeCtx{{}, last, level, true});
}

bool PlayerLevelUpdater::IsSurprise(net::ModuleType moduleType) {
  const net::ModuleUnlockCfg* const row = UnlockCheck::GetModuleUnlockCfg(moduleType);
  if (!row || row->UnlockCondition.Key != net::ConditionType::AccountLevel) return false;
  const std::int32_t last = core::CPlayerPrefs::GetInt(CelebratedLevel);
  const std::int32_t level = row->UnlockCondition.Val;
  // With level 5 celebrated and 7 reached, modules of levels 6 and 7 are surprises, but those of 5
  // or 8 are not.
  return last > 0 && last < level && level <= PlayerLevelHandler::GetPlayerLevel();
}

void PlayerLevelUpdater::OnUpdateTweenFinish() {
  ResourceUIUpdater::OnUpdateTweenFinish();
  core::Bus().Publish(core::AdvertiseShowNext{});
}

void PlayerLevelUpdater::HandleForceSyncUI() {
  const bool isFirst = !std::exchange(hasBegun, true);
  // Read before the base class syncs, because the sync can change the count.
  const std::int32_t before = GetCount();
  ResourceUIUpdater::HandleForceSyncUI();
  constexpr auto showNext = [] { core::Bus().Publish(core::AdvertiseShowNext{}); };
  constexpr float LongestBetween = 0.3f;
  if (isFirst || GetCount() <= before) return showNext();
  // Waits a moment, because the server sends the balance before the rewards that fly to it.
  rewardDelay = engine::DelayedCall(*this, LongestBetween, showNext);
}

}  // namespace racer::progression
