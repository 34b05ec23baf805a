#pragma once

namespace racer::app {

// Whether a good player would blow the whistle now: outside of curves, while the athlete has breath
// left. Returns false if there is no race.
bool ShouldWhistle(bool isWhistling);
// Whether a careless player would blow the whistle now. Such a player always lets the athlete run
// out of breath.
bool ShouldWhistleCarelessly();

}  // namespace racer::app
