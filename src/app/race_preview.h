#pragma once

namespace racer::engine {
class Engine;
struct Theme;
}  // namespace racer::engine

namespace racer::app {

// Returns the id of a map with that theme, or 0.
int FindMap(const engine::Theme& theme);

// Runs a race with that theme for the given number of seconds. The athletes are presented first,
// run from second 13 on, and are on the podium after all have finished.
void ShowRace(engine::Engine& engine, const engine::Theme& theme, double seconds);

}  // namespace racer::app
