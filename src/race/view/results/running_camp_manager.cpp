// Bodies to come.
#pragma GCC diagnostic ignored "-Wunused-parameter"
#include "race/view/results/running_camp_manager.h"

namespace racer::race {

// InsRunning gives null, so a caller tests the pointer before it asks for a podium layout; the
// three layouts change nothing.
RunningCampManager* RunningCampManager::InsRunning() { return {}; }
void RunningCampManager::ShowTopThreeAndOtherAnimal() {}
void RunningCampManager::ShowPlayerOnly(bool success) {}
void RunningCampManager::ShowPlayerThree(bool success) {}

}  // namespace racer::race
