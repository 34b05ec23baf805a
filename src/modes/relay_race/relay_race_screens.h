#pragma once

#include "modes/activity_race/activity_race_screens.h"
#include "modes/shared/finish_board_screens.h"

// The screens of a relay.
namespace racer::modes {

class RelayRaceMainDialog;  // medals, ranking, and the way to the next round
using RelayRaceMainCtx = ActivityRaceCtx;

class RelayRaceSelectDialog;  // selects the athlete for a round
using RelayRaceSelectCtx = ActivityRaceCtx;

class RelayRaceResultDialog;  // the finished athletes and their points
using RelayRaceResultCtx = FinishBoardCtx;

class RelayRaceCompleteDialog;  // the result of the last round over the podium
using RelayRaceCompleteCtx = ActivityCompleteCtx;

}  // namespace racer::modes
