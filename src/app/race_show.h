#pragma once

namespace racer::engine {
class Engine;
struct Theme;
}  // namespace racer::engine

namespace racer::app {

// One in that land.
int FindMap(const engine::Theme& theme);

// Brings a race in that land up to so many seconds after its first picture: the athletes are
// presented, run from the 13th on, and stand on the podium once all have arrived.
void ShowRace(engine::Engine& engine, const engine::Theme& theme, double seconds);

}  // namespace racer::app
