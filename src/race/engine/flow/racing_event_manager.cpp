// Bodies to come.
#pragma GCC diagnostic ignored "-Wunused-parameter"
#include "race/engine/flow/racing_event_manager.h"

namespace racer::race {

// Changes no event state, neither at initialization nor for a given frame index.
void RacingEventManager::Initialized() {}
void RacingEventManager::CheckChangeEventState(int frameIndex) {}

}  // namespace racer::race
