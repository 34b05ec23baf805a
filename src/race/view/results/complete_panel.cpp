// Bodies to come.
#pragma GCC diagnostic ignored "-Wunused-parameter"
#include "race/view/results/complete_panel.h"

namespace racer::race {

void CompletePanel::SetUp(CompletePanelVm vm) {}

}  // namespace racer::race
