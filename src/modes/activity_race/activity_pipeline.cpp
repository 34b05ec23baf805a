#include "modes/activity_race/activity_pipeline.h"

#include "core/events/event_bus.h"
#include "core/events/race_events.h"
#include "net/copy/transfer.h"
#include "race/results/running_camp_manager.h"
#include "race/units/game_core_manager.h"

namespace racer::modes {

using engine::Bind;

[[maybe_unused]] static const bool isKnown = net::Transfer::Know<ActivityFinishResult>();

void ActivityPipeline::Init(std::shared_ptr<race::GameData> gameData) {
  GamePipeline::Init(std::move(gameData));
  core::Bus().Subscribe(Bind<&ActivityPipeline::OnAthleteReachFinish>(this));
}

void ActivityPipeline::Dispose() {
  GamePipeline::Dispose();
  routes.Clear();
  core::Bus().Unsubscribe(Bind<&ActivityPipeline::OnAthleteReachFinish>(this));
}

void ActivityPipeline::OnAthleteReachFinish(const core::EventAthleteReachFinish& event) {
  const int unit = event.FinishState.entitynumber();
  if (unit == race::GameCoreManager::Instance().GetTrackedUnit()) ShowFinishView();
}

std::function<void()> ActivityPipeline::GoOn() {
  return [self = engine::Ref(this)] {
    if (self) self->ShowResultView();
  };
}

void ActivityPipeline::DoResultViewShow() {
  const auto result = std::dynamic_pointer_cast<const ActivityFinishResult>(GameData->FinishResult);
  // A result may come before the room has told its rule.
  const auto rule = GameData->RoomRule;
  ShowComplete({{},
                rule ? rule->SettlementCond : std::vector<race::SettlementCnd>(),
                GameData->RoomDetail,
                result});
  if (auto* const podium = race::RunningCampManager::InsRunning())
    podium->ShowPlayerOnly(!result->ActivityChange.CurStarHashSet.empty());
}

void ActivityPipeline::LoadHomeScene() {
  const auto data = race::GameDataUtil::ToData<ActivityGameData>(GameData);
  GamePipeline::LoadHomeScene();
  if (data) ShowMain({{}, data->ActivityId, true});
}

}  // namespace racer::modes
