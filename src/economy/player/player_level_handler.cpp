/*
 * Finds the level whose experience range holds a given value, using the level table from the
 * config.
 */
#include "economy/player/player_level_handler.h"

#include "net/config/boot_bundles.h"
#include "net/config/config_type.h"
#include "net/config/configurator.h"

namespace racer::economy {

std::optional<net::PlayerLevelExp> PlayerLevelHandler::GetLevel(std::int32_t exp) {
  const auto table =
      net::Configurator::LoadConfig<net::PlayerLevelCfgBundle>(net::ConfigType::PlayerLevelCfg);
  if (!table) return std::nullopt;
  const auto& rows = table->PlayerLevel;
  // Searches from the end, so the last matching row wins. Start belongs to the range, End does
  // not, and an End of -1 means no upper limit.
  const auto found = std::find_if(rows.rbegin(), rows.rend(), [&](const auto& row) {
    return row.Start <= exp && (exp < row.End || row.End == -1);
  });
  return found == rows.rend() ? std::nullopt : std::optional(*found);
}

}  // namespace racer::economy
