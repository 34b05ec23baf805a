#pragma once

#include "modes/activity_race/activity_race_screens.h"
#include "modes/shared/finish_board_screens.h"

// The screens around a relay.
namespace racer::modes {

class RelayRaceMainDialog;  // medals, ranking, and the way to the next round
using RelayRaceMainCtx = ActivityRaceCtx;

class RelayRaceSelectDialog;  // chooses the athlete of a round
using RelayRaceSelectCtx = ActivityRaceCtx;

class RelayRaceResultDialog;  // who has crossed the line, and the points
using RelayRaceResultCtx = FinishBoardCtx;

class RelayRaceCompleteDialog;  // the result of the last round over the podium
using RelayRaceCompleteCtx = ActivityCompleteCtx;

}  // namespace racer::modes
