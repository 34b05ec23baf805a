#include "athletes/badges/badge_screens.h"
#include "athletes/roster/sample_roster.h"
#include "core/dialog/samples.h"

namespace racer::athletes {

RACER_SAMPLE(AthleteBadgeListDialog) {
  FillSampleRoster(4);
  core::Open<AthleteBadgeListDialog>(AthleteBadgeListCtx{{}, SampleAthlete});
}

}  // namespace racer::athletes
