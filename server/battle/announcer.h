#pragma once

#include <optional>
#include <string>
#include <vector>

#include "server/battle/race_simulation.h"

namespace racer::server {

// Comments on a race, one line at a time. battle.json defines what is said when.
class Announcer {
 public:
  explicit Announcer(const RaceSimulation& race) : race(race) {}

  // Returns what is said at this frame, if anything. `frame` must be the latest frame of the race.
  std::optional<response::BroadcastState> Listen(const response::FrameState& frame);

 private:
  using Names = std::vector<std::string>;  // the names that a line mentions

  std::optional<Names> Find(AnnouncerMoment moment, const response::FrameState& frame);
  std::optional<Names> FindNewLeader();
  std::optional<Names> FindOvertaking();
  std::optional<Names> FindHit(const response::FrameState& frame) const;
  std::optional<Names> FindFinish(AnnouncerMoment moment) const;
  // Finds one of the top three runners for whom such an effect begins. `isIt` checks its id.
  std::optional<Names> FindOfThree(const response::FrameState& frame, bool (*isIt)(int)) const;
  const Runner& GetAt(int rank) const;
  // Whether the last line names a leader who no longer leads.
  bool IsOutdated() const { return isAboutLead && leader != namedLeader; }

  const RaceSimulation& race;
  int begun = 0;  // the first frame that was passed to Listen
  // The id of the leading runner, and for how many frames they have led.
  int leader = 0, leadFrames = 0;
  int namedLeader = 0;       // the id of the runner who was last announced as leading
  bool isAboutLead = false;  // whether the last line announced a new leader
  int playerRank = 0;        // the player's place at the last full second
  bool wasUphill = false;
  std::size_t finished = 0;  // number of runners who had finished before this frame
  int silentUntil = 0;       // until this frame, only lines that cannot wait are said
  int spokenUntil = 0;       // the frame when the last line has been spoken
  std::vector<int> said;     // ids of the lines that were used
};

}  // namespace racer::server
