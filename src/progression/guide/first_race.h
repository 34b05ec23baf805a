#pragma once

#include <functional>

namespace racer::progression {

// The race that a new player runs before he sees his home.
struct FirstRace {
  static void Start(std::function<void()>);
  // The mode that runs it tells how, in its .cpp.
  static bool Tell(void (*start)());
  // When it does not come about, he is led home at once.
  static void GiveUp();
};

}  // namespace racer::progression
