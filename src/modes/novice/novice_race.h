#pragma once

#include "core/services/manager.h"

namespace racer::core {
struct EventAthleteReachFinish;
struct EventHomeLoadEnd;
struct EventStateTold;
}  // namespace racer::core
namespace racer::race {
struct EventRaceResult;
}  // namespace racer::race
namespace racer::modes {

// The race that a new player runs before he sees his home: no choice, no search for rivals. Its
// result leads him home. Who loses the game in it is led into it again by the next launch, unless
// it has ended meanwhile: then the lobby shows its result.
class NoviceRace : public core::Manager {
 public:
  static void Start();
  void Init() override;

 private:
  void OnStateTold(const core::EventStateTold&);
  void OnAthleteReachFinish(const core::EventAthleteReachFinish& event);
  void OnRaceResult(const race::EventRaceResult&);
  void OnHomeLoadEnd(const core::EventHomeLoadEnd&);
};

}  // namespace racer::modes
