#include "core/dialog/open.h"
#include "core/dialog/samples.h"
#include "race/flow/match_dialogs.h"
#include "race/results/pve_result_dialog.h"

namespace racer::race {

RACER_SAMPLE(WaitingMatchDialog) { core::Open<WaitingMatchDialog>(WaitingMatchContext()); }

RACER_SAMPLE(StartNowMatchDialog) { core::Open<StartNowMatchDialog>(StartNowMatchContext()); }

RACER_SAMPLE(CloudMatchDialog) { core::Open<CloudMatchDialog>(CloudMatchContext{{}, true}); }

RACER_SAMPLE(PveResultDialog) { core::Open<PveResultDialog>(PveResultCtx()); }

}  // namespace racer::race
