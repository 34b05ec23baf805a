/*
 * Registers samples that open the two reward dialogs with fixed items. The ResDetailDialog samples
 * all go through Reveal() and differ in the item, the count and whether skipping is offered. The
 * athlete sample fills the sample roster before it opens the dialog, so keep that order.
 */
#include "core/dialog/samples.h"
#include "economy/resources/resources_screens.h"
#include "engine/data/localisation.h"
#include "roster/athletes/sample_roster.h"

namespace racer::economy {
namespace {

void Reveal(std::int32_t itemId, std::int32_t count = 1, bool canSkip = false) {
  ResDetailCtx ctx;
  ctx.RewardData = {itemId, count};
  // Holds a second item, so that skipping leads to a list with more than the item on the stage.
  ctx.RewardDataList = {ctx.RewardData, {202, 1}};
  ctx.ShowFlower = ctx.ShowSkip = canSkip;
  core::Open<ResDetailDialog>(std::move(ctx));
}

}  // namespace

// The one sample that turns on canSkip, and with it both the flower and the skip option.
RACER_SAMPLE(ResDetailDialog) { Reveal(1002, 1, true); }
RACER_SAMPLE(ResDetailDialog, Athlete) {
  roster::FillSampleRoster();
  Reveal(roster::SampleAthlete);
}
RACER_SAMPLE(ResDetailDialog, Skin) { Reveal(5020232); }
RACER_SAMPLE(ResDetailDialog, Hat) { Reveal(3420); }
RACER_SAMPLE(ResDetailDialog, Lollipop) { Reveal(33120); }
RACER_SAMPLE(ResDetailDialog, Pouch) { Reveal(83120); }
RACER_SAMPLE(ResDetailDialog, Gems) { Reveal(901, 300); }
RACER_SAMPLE(ResDetailDialog, Rocket) { Reveal(122, 3); }

RACER_SAMPLE(RewardListDialog) {
  // With ten rewards the last cell and the confirm button pop up together: both wait 0.2 * 9 = 1.8
  // seconds. The empty braces at either end are the base context and the confirm action.
  core::Open<RewardListDialog>(RewardListCtx{{},
                                             engine::Localise("label_gacha_skip_title"),
                                             {{103, 1},
                                              {901, 120},
                                              {1201, 5},
                                              {201, 4000},
                                              {101, 600},
                                              {122, 3},
                                              {1002, 1},
                                              {802, 1},
                                              {502, 1},
                                              {2102, 1}},
                                             {}});
}

}  // namespace racer::economy
