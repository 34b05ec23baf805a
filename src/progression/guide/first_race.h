#pragma once

#include <functional>

namespace racer::progression {

// The race that a new player runs before seeing their home.
struct FirstRace {
  static void Start(std::function<void()>);
  // Registers the function that starts the race. Called in the .cpp of the mode that runs it.
  static bool RegisterStart(void (*start)());
  // Takes the player home if the race does not take place.
  static void GiveUp();
};

}  // namespace racer::progression
