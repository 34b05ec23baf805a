/*
 * Turns experience into a level by a search through the configured level rows.
 */
#include "progression/player/player_level_handler.h"

#include "economy/resources/currency_manager.h"
#include "net/config/boot_config_manager.h"
#include "net/config/range.h"

namespace racer::progression {

std::optional<net::PlayerLevelExp> PlayerLevelHandler::GetLevel(std::int32_t exp) {
  const auto& rows = net::BootConfigManager::PlayerLevel->PlayerLevel;
  // Searches from the end, so that the last matching row wins if ranges overlap.
  const auto found = std::find_if(rows.rbegin(), rows.rend(),
                                  [&](const auto& row) { return net::InRange(row, exp); });
  return found == rows.rend() ? std::nullopt : std::optional(*found);
}

std::int32_t PlayerLevelHandler::GetPlayerLevel() {
  const auto level = GetLevel(economy::ResHandler::GetResCnt(core::ResType::PlayerExp));
  // Level 0 stands for experience that no row covers.
  return level ? level->Level : 0;
}

}  // namespace racer::progression
