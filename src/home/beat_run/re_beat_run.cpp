#include "home/beat_run/re_beat_run.h"

#include "core/services/context.h"
#include "home/beat_run/beat_run_flow_manager.h"
#include "home/beat_run/beat_run_manager.h"
#include "progression/activity/rd_data.h"

namespace racer::home {

void ReBeatRun::DoRedirect(const std::string& text) {
  RedirectBase::DoRedirect<progression::RdActivity>(text);
}

void ReBeatRun::DoRedirect(const ui::IRedirectData* data) {
  const auto* const activity = dynamic_cast<const progression::RdActivity*>(data);
  const auto* const beatRun = core::Context::FindService<BeatRunManager>();
  if (!activity || !beatRun || !beatRun->IsActivityIdExist(activity->ActivityId)) return;
  BeatRunFlowManager::Instance().EnterMenu();
}

}  // namespace racer::home
