#pragma once

#include <deque>

#include "engine/scene/scene_object.h"
#include "engine/task/task.h"
#include "race/room/battle_room_manager.h"
#include "server/battle/announcer.h"

namespace racer::server {

// Runs a race in the game without a login or socket: the frames go directly to BattleRoomManager.
// For screenshots, tests and benchmarks.
class DirectRace : public engine::Component {
 public:
  struct Plan {
    int mapId = 101;
    std::vector<int> models{802, 202, 502, 2102, 1302, 2202, 102, 1502};  // eight at most
    std::uint64_t seed = 1;
    int firstFrame = 1;        // the frame to begin with; may be in the middle of the race
    int things = 0;            // minimum number of obstacles on the track
    std::vector<int> clothes;  // worn by every athlete
  };

  // Loads the room and the scene of the race. Frames start when both are loaded.
  void Begin(const Plan& plan);
  // Simulates this many frames in advance.
  void Prepare(int frames);
  // Simulates the next frame and returns it, so that the caller can change it.
  race::BattleRoomManager::FramePointer TakeFrame();
  void Pause(bool value) { isPaused = value; }  // no frames arrive in a pause

  // Ends the race with a result and shows the podium.
  void ShowPodium();

  RaceSimulation& GetSimulation() const { return *simulation; }
  bool IsShown() const;

  void OnUpdate() override;
  void OnDestroyed() override;

 private:
  engine::Task<> Load();
  void AddThings(response::InitRoomInfo& room, int number);
  void AnnounceStart() const;
  void AnnounceFinishes();

  std::unique_ptr<RaceSimulation> simulation;
  std::unique_ptr<Announcer> announcer;
  std::vector<response::SpecialObject> things;  // obstacles in addition to those of the simulation
  std::deque<race::BattleRoomManager::FramePointer> prepared;
  float untilFrame = 0;  // seconds until the next frame
  std::size_t announcedFinishes = 0;
  bool isPaused = false;

  BOOST_DESCRIBE_CLASS(DirectRace, (Component), (), (), ())
};

}  // namespace racer::server
