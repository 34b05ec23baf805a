/*
 * Shows the trophy count, the stage it falls in and the progress through that stage, on creation
 * and again after each resource change event.
 */
#include "home/lobby/home_stage.h"

#include "core/events/event_bus.h"
#include "core/kits/string_kit.h"
#include "modes/pvp/stage_handler.h"
#include "modes/shared/stage_display_item.h"
#include "ui/widgets/wrapped_slider.h"

namespace racer::home {

RACER_COMPONENT(HomeStage);

void HomeStage::OnCreated() {
  core::Bus().Subscribe<economy::EventResChange>(engine::Bind<&HomeStage::OnResChange>(this));
  ShowStage();
}

void HomeStage::ShowStage() {
  const std::int32_t trophies = modes::StageHandler::Trophy();
  currencyText->SetText(core::StringKit::NumberStr(trophies));
  const net::StageCfg* const stage = modes::StageHandler::ConfigByTrophy(trophies);
  if (!stage) return;
  stageDisplayItem->Setup(stage->Stage);
  stageNameText->SetText(modes::StageDisplayHandler::GetStageName(*stage));
  // A stage whose End is not above its Start has no span to divide by, so its bar is full. With
  // Start 100, End 300 and 150 trophies, the bar shows 50 / 200 = 0.25.
  const bool isLast = stage->End <= stage->Start;
  wrappedSlider->SetValue(isLast ? 1
                                 : static_cast<float>(trophies - stage->Start) /
                                       static_cast<float>(stage->End - stage->Start));
}

}  // namespace racer::home
