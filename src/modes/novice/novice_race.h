#pragma once

namespace racer::modes {

// The race that a new player runs before he sees his home: no choice, no search for rivals. Its
// result leads him home.
struct NoviceRace {
  static void Start();
};

}  // namespace racer::modes
