#pragma once

#include "net/config/player_records.h"

// A player's progress, and what it unlocks.
namespace racer::server {

class Player;

int GetPlayerLevel(Player& player);
bool IsConditionMet(Player& player, const net::ConditionCfg& condition);
// Whether the player has unlocked the module. The game uses the same table.
bool IsModuleOpen(Player& player, net::ModuleType module);

}  // namespace racer::server
