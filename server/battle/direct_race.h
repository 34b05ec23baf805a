#pragma once

#include <deque>

#include "engine/scene/scene_object.h"
#include "engine/task/task.h"
#include "race/room/battle_room_manager.h"
#include "server/battle/announcer.h"

namespace racer::server {

// A whole race in the game without a login and without a socket: its frames go straight to the room
// store. For pictures, tests and benchmarks.
class DirectRace : public engine::Component {
 public:
  struct Plan {
    int mapId = 101;
    std::vector<int> models{802, 202, 502, 2102, 1302, 2202, 102, 1502};  // eight at most
    std::uint64_t seed = 1;
    int firstFrame = 1;  // may be in the middle of the race
    int things = 0;      // on the track, at least
  };

  // Loads room and race scene. Frames begin once they are there.
  void Begin(const Plan& plan);
  // Simulates these frames now, so that it takes no time later.
  void Prepare(int frames);
  // The next frame, for whoever wants to change it.
  race::BattleRoomManager::FramePointer TakeFrame();
  void Pause(bool value) { isPaused = value; }  // nothing arrives meanwhile

  // Ends the race as its result does; the winners are honoured.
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
  std::vector<response::SpecialObject> things;  // beside those of the simulation
  std::deque<race::BattleRoomManager::FramePointer> prepared;
  float untilFrame = 0;  // seconds
  std::size_t toldFinishes = 0;
  bool isPaused = false;

  BOOST_DESCRIBE_CLASS(DirectRace, (Component), (), (), ())
};

}  // namespace racer::server
