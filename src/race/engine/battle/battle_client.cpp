// Bodies to come.
#pragma GCC diagnostic ignored "-Wunused-parameter"
#include "race/engine/battle/battle_client.h"

namespace racer::race {

std::unique_ptr<IGameClient> CreateBattleClient(IGameClientReceiver& receiver) { return {}; }

}  // namespace racer::race
