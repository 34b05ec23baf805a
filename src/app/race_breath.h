#pragma once

namespace racer::app {

// Whether a player who races well blows the whistle now: outside of curves, as long as the breath
// of his athlete lasts. Never outside a race.
bool ShouldWhistle(bool isWhistling);

}  // namespace racer::app
