#pragma once

#include "engine/base/singleton.h"

namespace racer::race {

class RunningCampManager;

// What a camp scene is directed by.
class CampManager : public engine::MonoSingleton<CampManager> {};

// The podium: places the athletes after a race, lights them and moves the camera there.
class RunningCampManager : public CampManager {
 public:
  static RunningCampManager* InsRunning();  // null outside a race's camp

  void ShowTopThreeAndOtherAnimal();
  void ShowPlayerOnly(bool success);
  void ShowPlayerThree(bool success);
};

}  // namespace racer::race
