#pragma once

#include <memory>

#include "engine/base/object.h"
#include "race/room/game_client.h"

namespace racer::race {

// Creates the client for a battle room's socket.
std::unique_ptr<IGameClient> CreateBattleClient(IGameClientReceiver& receiver);

}  // namespace racer::race
