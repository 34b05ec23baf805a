// Bodies to come.
#pragma GCC diagnostic ignored "-Wunused-parameter"
#include "race/engine/flow/settlement_cnd_view.h"

namespace racer::race {

void SettlementCndView::Setup(const std::vector<CompleteStarVm>& viewModels) {}

}  // namespace racer::race
