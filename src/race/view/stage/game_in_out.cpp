// Bodies to come.
#pragma GCC diagnostic ignored "-Wunused-parameter"
#include "race/view/stage/game_in_out.h"

namespace racer::race {

GameInOut::ETouchType GameInOut::Click() { return {}; }

}  // namespace racer::race
