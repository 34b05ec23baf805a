/*
 * Fills a stage's badge from one config row: the icon, the ring's style, and a mark with its own
 * text and color.
 */
#include "progression/stages/stage_display_item.h"

#include "engine/base/find_value.h"
#include "engine/data/text_form.h"

namespace racer::progression {

RACER_COMPONENT(StageDisplayItem);

void StageDisplayItem::Setup(std::int32_t stage) { Setup(StageHandler::ConfigByStage(stage)); }

void StageDisplayItem::Setup(const net::StageCfg& config) {
  stageIcon->SetSprite(&StageDisplayHandler::GetStageIcon(config, displayMode));
  // An icon without an entry in rings keeps the previous ring style.
  if (const auto* const ring = engine::FindValue(rings, config.IconAsset))
    stageRing->SetStyle("stage " + *ring);
  stageMark->SetActive(showStageMark && !config.IconMarkTxt.empty());
  stageMarkText->SetText(config.IconMarkTxt);
  engine::Color color;
  // Text that is not a color leaves the mark's color unchanged.
  if (engine::ParseText(config.IconMarkColor, color)) stageMarkText->SetColor(color);
}

}  // namespace racer::progression
