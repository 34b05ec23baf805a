/*
 * Shows experience as a level number and a bar filled within that level's range, and opens the
 * unlock list on a click.
 */
#include "progression/player/player_level_slider.h"

#include "engine/data/format.h"
#include "progression/player/player_level_handler.h"
#include "progression/player/player_screens.h"

namespace racer::progression {

RACER_COMPONENT(PlayerLevelSlider);

void PlayerLevelSlider::UpdateSlider(std::int64_t exp) {
  const auto level = PlayerLevelHandler::GetLevel(static_cast<std::int32_t>(exp));
  if (!level) return;
  // An End of -1 marks the top level, which has no span to fill.
  const bool isTop = level->End == -1;
  // At 150 in a level from 100 to 300, the text is 50/200 and the bar is a quarter full.
  const std::int64_t done = exp - level->Start, all = level->End - level->Start;
  levelText->SetText(std::to_string(level->Level));
  slider->SetValue(isTop ? 1 : static_cast<float>(done) / static_cast<float>(all));
  slider->progressText->SetText(isTop ? "Max" : engine::Format("{0}/{1}", done, all));
}

void PlayerLevelSlider::OnClick() {
  const std::int32_t level = PlayerLevelHandler::GetPlayerLevel();
  core::OpenOnce<PlayerLevelUpgradeDialog>(LevelChangeCtx{{}, level - 1, level, false});
}

}  // namespace racer::progression
