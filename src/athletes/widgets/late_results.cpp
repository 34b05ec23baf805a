#include "athletes/widgets/late_results.h"

#include "athletes/training/training_screens.h"
#include "core/events/advertise_show_next.h"
#include "core/events/event_bus.h"
#include "core/services/player_services.h"
#include "economy/resources/res_anim_handler.h"

namespace racer::athletes {

RACER_PLAYER_SERVICE(LateResults);

void LateResults::Init() { core::Bus().Subscribe(engine::Bind<&LateResults::OnStarUp>(this)); }

void LateResults::AddGains(std::vector<core::RewardData> gains) {
  Add([gains = std::move(gains)] { economy::ResAnimHandler::ShowAnim3d(gains); });
}

void LateResults::OnStarUp(const pb::AthleteUpgradeStarResp& result) {
  if (core::IsOpen<AthleteUpgradeDialog>()) return;
  Add([result] {
    core::Open<AthleteUpgradeResDialog>(AthleteUpgradeResCtx{{}, result.athleteid(), result, {}});
  });
}

void LateResults::Add(std::function<void()> show) {
  waiting.push_back(std::move(show));
  core::Bus().Publish(core::AdvertiseShowNext{});
}

void LateResults::ShowNext() {
  if (waiting.empty()) return;
  const auto show = std::move(waiting.front());
  waiting.pop_front();
  show();
}

}  // namespace racer::athletes
