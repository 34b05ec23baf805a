/*
 * Resolves a redirect to the beat run's activity. Both the availability check and the redirect
 * look the activity up through Find, so they agree on which one is meant.
 */
#include "home/beat_run/re_beat_run.h"

#include "core/services/context.h"
#include "home/beat_run/beat_run_flow_manager.h"
#include "home/beat_run/beat_run_manager.h"
#include "progression/activity/activity_redirect_data.h"
#include "progression/unlock/unlock_check.h"

namespace racer::home {

using progression::RdActivity;

namespace {

// Returns null if the redirect data is null, the manager is not registered or the activity is
// unknown. The result points into the activity's own data.
const progression::ActivityBasicData* Find(const RdActivity* wanted) {
  const auto* const beatRun = core::Context::FindService<BeatRunManager>();
  const auto* const activity =
      wanted && beatRun ? beatRun->GetActivityTotalData(wanted->ActivityId) : nullptr;
  return activity ? &activity->ActivityBasicData : nullptr;
}

}  // namespace

bool ReBeatRun::HasContent(const std::string& text) const {
  const auto* const activity = Find(Read<RdActivity>(text).get());
  return activity && progression::ActivityDataUtil::IsAvailable(*activity);
}

void ReBeatRun::DoRedirect(const std::string& text) { RedirectBase::DoRedirect<RdActivity>(text); }

void ReBeatRun::DoRedirect(const ui::IRedirectData* data) {
  // Data of another type becomes null in the cast, and nothing happens.
  const auto* const activity = Find(dynamic_cast<const RdActivity*>(data));
  if (!activity) return;
  // A locked activity shows its unlock condition instead of the menu.
  if (activity->LockState)
    return progression::UnlockCheck::ShowUnlockCondition(activity->UnlockCheck);
  BeatRunFlowManager::Instance().EnterMenu();
}

}  // namespace racer::home
