#pragma once

#include <memory>
#include <vector>

#include "race/track/vertex_path.h"
#include "server/battle/runner.h"

namespace racer::server {

// Something on the track: it hinders, feeds or speeds up who runs into it.
struct Obstacle {
  const ObstacleKind* kind;
  int unitId;
  float distance, side, moveSpeed;
  response::ObjectStatus status = response::Idle;
  std::vector<int> met = {};  // by these runners
};

// One race as the server knows it: moves runners and things along the track, frame by frame. The
// same seed and inputs give the same race. It knows nothing of sockets and clocks.
class RaceSimulation {
 public:
  RaceSimulation(const net::MapData& map, std::vector<Entrant> entrants, std::uint64_t seed);

  // The room as it stands before the first frame; its id and rule are the caller's.
  void Describe(response::InitRoomInfo& room) const;
  // Runs the next frame and tells it.
  response::FrameState Step();

  int GetMapId() const { return mapId; }
  int GetFrameId() const { return frameId; }
  bool IsOver() const;
  // In the order of their places.
  const std::vector<response::SingleFinishState>& GetFinishes() const { return finishes; }
  const std::vector<std::unique_ptr<Runner>>& GetRunners() const { return runners; }
  Runner* FindRunner(int unitId) const;  // or null

  std::vector<int> pointsByRank;  // that places bring, where sides or rounds are compared

  // The player's tap: a push for the nearest rival beside or in front.
  void Attack(Runner& attacker);

 private:
  void PlaceObstacles(int theme);
  void Observe();  // tells each runner what is around it
  void Steer(Runner& runner, float seconds);
  float GetLane(const Runner& runner) const;
  float GetCompany(const Runner& runner) const;
  void ShareSkill(const Runner& runner);
  void Collide();
  void Meet(Runner& runner, Obstacle& obstacle);
  void MoveObstacles(float seconds);
  void Finish(float seconds);
  void DescribePlace(const Runner& runner, response::UnitState& state) const;
  void DescribeObstacle(const Obstacle& obstacle, response::SpecialObject& object) const;
  response::EventTrigger& Tell(response::EventTriggerType type, int effectId, int triggerId);

  engine::Random random;
  const int mapId;
  const std::shared_ptr<const race::VertexPath> path;
  const float finishLine;
  std::vector<std::unique_ptr<Runner>> runners;
  std::vector<Obstacle> obstacles;
  std::vector<response::SingleFinishState> finishes;
  int frameId = 0;
  std::map<std::pair<int, int>, float> bumps;  // when two last touched
  std::map<int, float> attacks;                // when one may push again
  std::vector<response::EventTrigger> events;  // of this frame
};

}  // namespace racer::server
