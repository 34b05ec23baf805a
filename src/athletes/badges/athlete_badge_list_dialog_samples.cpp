/*
 * Fills the sample roster before opening the badge list, so that the dialog finds its athlete.
 */
#include "athletes/badges/badge_screens.h"
#include "core/dialog/samples.h"
#include "roster/athletes/sample_roster.h"

namespace racer::athletes {

RACER_SAMPLE(AthleteBadgeListDialog) {
  roster::FillSampleRoster(4);
  core::Open<AthleteBadgeListDialog>(AthleteBadgeListCtx{{}, roster::SampleAthlete});
}

}  // namespace racer::athletes
