#pragma once

#include <memory>
#include <vector>

#include "race/track/vertex_path.h"
#include "server/battle/runner.h"

namespace racer::server {

// An object on the track. Changes the speed or the stamina of runners who touch it.
struct Obstacle {
  const ObstacleKind* kind;
  int unitId;
  float distance, side, moveSpeed;
  response::ObjectStatus status = response::Idle;
  std::vector<int> met = {};  // ids of the runners who have touched it
};

// Simulates a race: moves runners and obstacles along the track, frame by frame. The same seed and
// input give the same race. Does not depend on sockets or clocks.
class RaceSimulation {
 public:
  RaceSimulation(const net::MapData& map, std::vector<Entrant> entrants, std::uint64_t seed);

  // Describes the room before the first frame. The caller must set its id and rule.
  void Describe(response::InitRoomInfo& room) const;
  // Simulates the next frame and returns it.
  response::FrameState Step();

  int GetMapId() const { return mapId; }
  int GetFrameId() const { return frameId; }
  bool IsOver() const;
  // Sorted by place.
  const std::vector<response::SingleFinishState>& GetFinishes() const { return finishes; }
  const std::vector<std::unique_ptr<Runner>>& GetRunners() const { return runners; }
  Runner* FindRunner(int unitId) const;  // null if there is none

  // Points for each place in arena races and relays; otherwise empty.
  std::vector<int> pointsByRank;

  // Makes the attacker push a rival who is beside or in front. Players do this with a tap.
  void Attack(Runner& attacker);

 private:
  void PlaceObstacles(int theme);
  void Observe();  // updates what is around each runner
  void Steer(Runner& runner, float seconds);
  float GetPreferredSide(const Runner& runner) const;
  void ShareSkill(const Runner& runner);
  void Collide();
  void Meet(Runner& runner, Obstacle& obstacle);
  void MoveObstacles(float seconds);
  void Finish(float seconds);
  void DescribePlace(const Runner& runner, response::UnitState& state) const;
  void DescribeObstacle(const Obstacle& obstacle, response::SpecialObject& object) const;
  response::EventTrigger& AddTrigger(response::EventTriggerType type, int effectId, int triggerId);

  engine::Random random;
  const int mapId;
  const std::shared_ptr<const race::VertexPath> path;
  const float finishLine;
  std::vector<std::unique_ptr<Runner>> runners;
  std::vector<Obstacle> obstacles;
  std::vector<response::SingleFinishState> finishes;
  int frameId = 0;
  std::map<std::pair<int, int>, float> bumps;  // when two runners can collide again
  std::map<int, float> attacks;                // when a runner can push again
  std::vector<response::EventTrigger> events;  // of this frame
};

}  // namespace racer::server
