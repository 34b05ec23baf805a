#pragma once

#include "core/services/manager.h"

namespace racer::core {
struct EventAthleteReachFinish;
struct EventHomeLoadEnd;
struct EventStateReceived;
}  // namespace racer::core
namespace racer::race {
struct EventRaceResult;
}  // namespace racer::race
namespace racer::modes {

// The race that new players run before they see their home, without selection or matchmaking. If
// the game is closed during the race, the next launch starts it again, unless it has ended by then.
// In that case the lobby shows its result.
class NoviceRace : public core::Manager {
 public:
  static void Start();
  void Init() override;

 private:
  void OnStateReceived(const core::EventStateReceived&);
  void OnAthleteReachFinish(const core::EventAthleteReachFinish& event);
  void OnRaceResult(const race::EventRaceResult&);
  void OnHomeLoadEnd(const core::EventHomeLoadEnd&);
};

}  // namespace racer::modes
