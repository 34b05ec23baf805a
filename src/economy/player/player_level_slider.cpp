/*
 * Finds the level for an amount of experience in the config table, then shows its number and the
 * progress within it.
 */
#include "economy/player/player_level_slider.h"

#include "core/kits/string_kit.h"
#include "engine/data/format.h"
#include "net/config/boot_bundles.h"
#include "net/config/config_type.h"
#include "net/config/configurator.h"

namespace racer::economy {

RACER_COMPONENT(PlayerLevelSlider);

std::optional<net::PlayerLevelExp> PlayerLevelHandler::GetLevel(std::int32_t exp) {
  const auto table =
      net::Configurator::LoadConfig<net::PlayerLevelCfgBundle>(net::ConfigType::PlayerLevelCfg);
  if (!table) return std::nullopt;
  const auto& rows = table->PlayerLevel;
  // With rows 0 to 100 and 100 to 300, an experience of 100 falls in the second, because End is
  // excluded.
  const auto found = std::find_if(rows.rbegin(), rows.rend(), [&](const auto& row) {
    return row.Start <= exp && (exp < row.End || row.End == -1);
  });
  return found == rows.rend() ? std::nullopt : std::optional(*found);
}

void PlayerLevelSlider::UpdateSlider(std::int64_t exp) {
  const auto level = PlayerLevelHandler::GetLevel(static_cast<std::int32_t>(exp));
  // Without a table or a matching row, the previous display stays.
  if (!level) return;
  const bool isTop = level->End == -1;
  // For a level from 100 to 300, an experience of 150 gives 50 of 200: the slider stands at 0.25
  // and reads "50/200". The top level has no real End, so there these numbers are not used.
  const std::int64_t done = exp - level->Start, all = level->End - level->Start;
  levelText->SetText(std::to_string(level->Level));
  slider->SetValue(isTop ? 1 : static_cast<float>(done) / static_cast<float>(all));
  slider->progressText->SetText(isTop ? "Max" : engine::Format("{0}/{1}", done, all));
}

}  // namespace racer::economy
