#pragma once

#include <cstdint>
#include <vector>

#include "engine/math/math.h"

namespace racer::home {

struct HubSceneShareData;
class MonoSpaceArea;

enum class HubAthleteAIState {
  None,
  Idle,
  Moving,
  Playing,
  PlayerInteract,  // held by the player
  Knock,
  KnockHeavy,
  KnockDown
};

// The AI state of an athlete in the living room. HubInteractAthlete turns it into movement.
struct HubAthleteAIData {
  std::int32_t AthleteId = 0;
  bool PositiveSelection = true;  // false while held over full furniture; colors the selection mark
  HubAthleteAIState AIState = HubAthleteAIState::None;
  bool ForceStateTrigger = false;  // whether to start AIState again if it is unchanged
  float StateTime = 0;             // remaining seconds of the state
  float StateAnimSpeed = 1, StateRunSpeed = 1;
  std::int32_t KnockCount = 0;                // recent taps
  std::vector<engine::Vector3> MovingTarget;  // the waypoints, in order
};

// The behavior of athletes in the living room. They stand around and wander, flinch when tapped,
// run away from visitors who tap them, and fall over at the fifth tap in a row.
struct HubAthleteAI {
  // Chooses the next state when the time of the current one is over.
  static void AutoCheck(const HubSceneShareData& shareData, HubAthleteAIData& aiData);
  static void ClickInteract(HubAthleteAIData& aiData, bool knockHeavy);
  static void DragInteract(HubAthleteAIData& aiData);
  static void DragInteractEnd(HubAthleteAIData& aiData);
  static void EnterPlay(HubAthleteAIData& aiData);
  static void ExitPlay(HubAthleteAIData& aiData);

  static void SetAIState(HubAthleteAIData& aiData, HubAthleteAIState state, float time,
                         float animSpeed = 1, float runSpeed = 1);
  static void SetKnockDown(HubAthleteAIData& aiData);
  static void SetRunAway(const HubSceneShareData& shareData, HubAthleteAIData& aiData);
  static void SetRandomState(const HubSceneShareData& shareData, HubAthleteAIData& aiData);

  // Returns a random walkable point near `center`, or `center` itself if there is none.
  static engine::Vector3 GetRandomPointOnNavMesh(engine::Vector3 center, float range);
  // Returns a random point on the area's floor.
  static engine::Vector3 GetRandomPointOnSpace(const MonoSpaceArea& spaceArea);
};

}  // namespace racer::home
