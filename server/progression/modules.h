#pragma once

#include "net/config/player_records.h"

// How far a player has come, and what that opens.
namespace racer::server {

class Player;

int GetPlayerLevel(Player& player);
bool IsConditionMet(Player& player, const net::ConditionCfg& condition);
// The parts of the game open by the same table as on the player's screen.
bool IsModuleOpen(Player& player, net::ModuleType module);

}  // namespace racer::server
