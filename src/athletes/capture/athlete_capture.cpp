/*
 * Registers AthleteCapture as a player service; its logic is in the header.
 */
#include "athletes/capture/athlete_capture.h"

#include "core/services/player_services.h"

namespace racer::athletes {

RACER_PLAYER_SERVICE(AthleteCapture);

}  // namespace racer::athletes
