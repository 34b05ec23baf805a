#pragma once

#include <optional>
#include <string>
#include <vector>

#include "server/battle/race_simulation.h"

namespace racer::server {

// Talks through a race, one line at a time: what he says at which moment stands in battle.json.
class Announcer {
 public:
  explicit Announcer(const RaceSimulation& race) : race(race) {}

  // What he says to the frame that the race has just told.
  std::optional<response::BroadcastState> Listen(const response::FrameState& frame);

 private:
  using Names = std::vector<std::string>;  // that the line mentions

  std::optional<Names> Find(AnnouncerMoment moment, const response::FrameState& frame);
  std::optional<Names> FindNewLeader();
  std::optional<Names> FindFlight();
  std::optional<Names> FindHit(const response::FrameState& frame) const;
  std::optional<Names> FindFinish(AnnouncerMoment moment) const;
  // The first of the best three to whom it happens.
  std::optional<Names> FindOfThree(const response::FrameState& frame, race::EffectStateType type,
                                   int flag) const;
  const Runner& GetAt(int rank) const;

  const RaceSimulation& race;
  int begun = 0;                   // the first frame that was told
  int leader = 0, leadFrames = 0;  // who leads, and for how long
  int playerRank = 0;              // a second ago
  bool wasUphill = false;
  std::size_t finished = 0;  // before this frame
  int silentUntil = 0;       // a frame
  std::vector<int> said;     // lines that are said once
};

}  // namespace racer::server
