/*
 * Handles the end of an activity race. When the tracked unit reaches the finish, the finish view
 * opens; its continue action leads to the result view, which passes the finish result and the
 * medal conditions to the mode's completion screen. The subscription to finish events lasts from
 * Init to Dispose.
 */
#include "modes/activity_race/activity_pipeline.h"

#include "core/events/event_bus.h"
#include "core/events/race_events.h"
#include "modes/activity_race/activity_race_manager.h"
#include "net/copy/transfer.h"
#include "race/results/running_camp_manager.h"
#include "race/units/game_core_manager.h"

namespace racer::modes {

using engine::Bind;

// The variable exists only so that the registration runs during static initialisation.
[[maybe_unused]] static const bool isKnown = net::Transfer::Register<ActivityFinishResult>();

void ActivityPipeline::Init(std::shared_ptr<race::GameData> gameData) {
  GamePipeline::Init(std::move(gameData));
  core::Bus().Subscribe(Bind<&ActivityPipeline::OnAthleteReachFinish>(this));
}

void ActivityPipeline::Dispose() {
  GamePipeline::Dispose();
  core::Bus().Unsubscribe(Bind<&ActivityPipeline::OnAthleteReachFinish>(this));
}

void ActivityPipeline::OnAthleteReachFinish(const core::EventAthleteReachFinish& event) {
  const int unit = event.FinishState.entitynumber();
  // Finish events name a unit, and those of other units must not open the view.
  if (unit == race::GameCoreManager::Instance().GetTrackedUnit()) ShowFinishView();
}

std::function<void()> ActivityPipeline::MakeContinueAction() {
  // The reference is tested when the action runs, not when it is made, so nothing happens if the
  // pipeline has gone by then.
  return [self = engine::Ref(this)] {
    if (self) self->ShowResultView();
  };
}

// Returns the conditions for the medals from the room's rules. If the rules are unknown, as in the
// lobby, returns the activity's conditions.
std::vector<race::SettlementCnd> ActivityPipeline::GetMedals(std::int32_t activityId) const {
  if (GameData->RoomRule) return GameData->RoomRule->SettlementCond;
  const bool isTrial =
      GameData->RoomDetail->GetCompetitionType() == net::CompetitionType::TimingRace;
  // ReqValue is a time in a time trial and points otherwise. Two time trial rules with 60 and 50
  // become two SingleTime conditions in the same order, and that order numbers the medals.
  const auto key =
      isTrial ? race::SettlementCndType::SingleTime : race::SettlementCndType::SingleScore;
  std::vector<race::SettlementCnd> medals;
  if (const auto activity = GetManager().GetRaceData(activityId)) {
    for (const auto& rule : activity->RewardRule) medals.push_back({key, {}, rule.ReqValue});
  }
  return medals;
}

void ActivityPipeline::DoResultViewShow() {
  const auto result = std::dynamic_pointer_cast<const ActivityFinishResult>(GameData->FinishResult);
  ShowComplete({{}, GetMedals(result->ActivityChange.ActivityId), GameData->RoomDetail, result});
  // The flag depends on the stars held now, so it is also true if the player won them all in
  // earlier races.
  if (auto* const podium = race::RunningCampManager::InsRunning())
    podium->ShowPlayerOnly(!result->ActivityChange.CurStarHashSet.empty());
}

void ActivityPipeline::ShowModeScreen() {
  const auto data = race::GameDataUtil::ToData<ActivityGameData>(GameData);
  if (data) ShowMain({{}, data->ActivityId, true});
}

}  // namespace racer::modes
