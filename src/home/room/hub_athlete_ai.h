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
  PlayerInteract,  // in the player's hand
  Knock,
  KnockHeavy,
  KnockDown
};

// What an athlete of the living room is about to do. Its element turns it into movement.
struct HubAthleteAIData {
  std::int32_t AthleteId = 0;
  bool PositiveSelection = true;  // the colour of its mark
  HubAthleteAIState AIState = HubAthleteAIState::None;
  bool ForceStateTrigger = false;  // the same state begins anew
  float StateTime = 0;             // seconds that are left of it
  float StateAnimSpeed = 1, StateRunSpeed = 1;
  std::int32_t KnockCount = 0;                // taps that it still remembers
  std::vector<engine::Vector3> MovingTarget;  // where it walks, one after the other
};

// Athletes stand about, wander, wince when they are tapped, run away from visitors who tap them,
// and fall over at the fifth tap in a row.
struct HubAthleteAI {
  // Chooses what comes next when the time of the present state is over.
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

  // Somewhere near, where one can stand; the centre itself when there is no such place.
  static engine::Vector3 GetRandomPointOnNavMesh(engine::Vector3 center, float range);
  // Anywhere on the area's floor.
  static engine::Vector3 GetRandomPointOnSpace(const MonoSpaceArea& spaceArea);
};

}  // namespace racer::home
