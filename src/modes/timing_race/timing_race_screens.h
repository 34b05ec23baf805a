#pragma once

#include "modes/activity_race/activity_race_screens.h"

// The screens of a time trial.
namespace racer::modes {

class TimingRaceMainDialog;  // medals, ranking, and the way to the race
using TimingRaceMainCtx = ActivityRaceCtx;

class TimingRaceSelectDialog;  // selects the athlete
using TimingRaceSelectCtx = ActivityRaceCtx;

class TimingRaceCompleteDialog;  // the result over the podium
using TimingRaceCompleteCtx = ActivityCompleteCtx;

}  // namespace racer::modes
