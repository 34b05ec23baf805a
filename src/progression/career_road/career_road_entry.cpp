/*
 * Keeps the lobby's slider, stage and claim highlight in step with the trophy count. While the
 * count is running, its steps arrive in OnOnUpdateTween and move the slider; OnUpdateTweenFinish
 * then updates the highlight. Changes to the road itself come from CareerRoadMgr and cause a
 * refresh once the count has settled.
 */
#include "progression/career_road/career_road_entry.h"

#include "core/services/context.h"
#include "engine/data/localisation.h"
#include "engine/ui/shape.h"
#include "progression/career_road/career_road_mgr.h"
#include "progression/career_road/career_road_screens.h"
#include "progression/stages/stage_handler.h"

namespace racer::progression {

using core::Context;

RACER_COMPONENT(CareerRoadEntry);

namespace {

bool HasClaimable() { return Context::Services<CareerRoadMgr>().ContainClaimable(); }

}  // namespace

void CareerRoadEntry::OnCreated() {
  ResourceUIUpdater::Setup(core::ResType::Trophy);
  engine::Localisation::Instance().Changed += engine::Bind<&CareerRoadEntry::UpdateStageIcon>(this);
  Context::Services<CareerRoadMgr>().Listener.OnDataChange +=
      engine::Bind<&CareerRoadEntry::OnRoadChanged>(this);
}

void CareerRoadEntry::Refresh() {
  UpdateSlider(GetCount());
  UpdateClaimable();
}

// If trophies are still flying, their arrival triggers the refresh.
void CareerRoadEntry::OnRoadChanged() {
  if (IsSettled()) Refresh();
}

void CareerRoadEntry::OnOnUpdateTween(std::int64_t value) {
  ResourceUIUpdater::OnOnUpdateTween(value);
  const auto amount = static_cast<std::int32_t>(value);
  if (std::exchange(stage, StageHandler::CalStage(amount)) != stage) UpdateStageIcon();
  UpdateSlider(amount);
}

void CareerRoadEntry::OnUpdateTweenFinish() {
  UpdateClaimable();
  ResourceUIUpdater::OnUpdateTweenFinish();
}

// Also bound to the localisation's Changed event, so that the stage name follows the language.
void CareerRoadEntry::UpdateStageIcon() {
  stageDisplayItem->Setup(stage);
  stageNameText->SetText(StageDisplayHandler::GetStageName(StageHandler::ConfigByStage(stage)));
}

void CareerRoadEntry::UpdateSlider(std::int32_t amount) {
  const CareerRoadCfg* const row = CareerRoadHandler::ConfigByTrophy(amount);
  // Full if no row covers the amount, if the row is open, as an End of -1 gives no usable length,
  // or if a reward is waiting. Otherwise 150 trophies in a row from 100 to 200 give 0.5.
  const bool isFull = !row || row->End == -1 || HasClaimable();
  wrappedSlider->SetValue(isFull ? 1
                                 : static_cast<float>(amount - row->Start) /
                                       static_cast<float>(row->End - row->Start));
}

void CareerRoadEntry::UpdateClaimable() {
  const bool isClaimable = HasClaimable();
  claimableStatus->SetActive(isClaimable);
  // A fill that is not a Shape keeps its look. sliderColors needs an entry for both states, since
  // at() throws if the chosen one is missing.
  if (auto* const fill = dynamic_cast<engine::Shape*>(wrappedSlider->fillImage.Get())) {
    fill->SetStyle("bar " + sliderColors.at(isClaimable ? 1 : 0));
  }
}

void CareerRoadEntry::OnClick() { core::Open<CareerRoadDialog>(CareerRoadDialogContext()); }

}  // namespace racer::progression
