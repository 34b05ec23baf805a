/*
 * Shows a stage as an icon, a ring and an optional mark, given its number or its configuration.
 * The overload for the number looks up the configuration and hands it to the other.
 */
#include "modes/shared/stage_display_item.h"

#include "modes/pvp/stage_handler.h"
#include "ui/images/image_util.h"

namespace racer::modes {

RACER_COMPONENT(StageDisplayItem);

void StageDisplayItem::Setup(std::int32_t stage) {
  if (const net::StageCfg* config = StageHandler::ConfigByStage(stage)) Setup(*config);
}

void StageDisplayItem::Setup(const net::StageCfg& config) {
  stageIcon->SetSprite(&ui::ImageUtil::GetAssetIcon(
      StageDisplayHandler::GetStageIcon(config, StageDisplayMode::normal)));
  // The map's value completes a style name: an entry "x" gives "stage x".
  const auto ring = rings.find(config.IconAsset);
  if (ring != rings.end()) stageRing->SetStyle("stage " + ring->second);
  stageMark->SetActive(!config.IconMarkTxt.empty());
  stageMarkText->SetText(config.IconMarkTxt);
}

}  // namespace racer::modes
