/*
 * Decides what an athlete does next by writing a state, its duration, speeds and waypoints into
 * HubAthleteAIData; the model and the walking agent are left to HubInteractAthlete, which picks up
 * the change in OnFrame. AutoCheck chooses a successor once StateTime has run out, while taps,
 * drags and play on furniture set a state at once. Playing and PlayerInteract are set with a time
 * of 0, but AutoCheck skips them, so they last until another call such as ExitPlay or
 * DragInteractEnd.
 */
#include "home/room/hub_athlete_ai.h"

#include "core/audio/audio_controller.h"
#include "core/kits/collection_kit.h"
#include "engine/navigation/walk_surface.h"
#include "home/room/hub_interact_athlete.h"
#include "home/room/hub_scene_share_data.h"

namespace racer::home {

using engine::Vector3;
using State = HubAthleteAIState;

namespace {

constexpr int MaxKnocks = 5;

float GetRandomTime(float shortest, float longest) {
  return engine::Random::Shared().Range(shortest, longest);
}

// Each waypoint is within `range` of the one before it.
void AddWaypoints(HubAthleteAIData& aiData, Vector3 start, int count, float range) {
  for (int i = 0; i < count; ++i) {
    start = HubAthleteAI::GetRandomPointOnNavMesh(start, range);
    aiData.MovingTarget.push_back(start);
  }
}

}  // namespace

void HubAthleteAI::SetAIState(HubAthleteAIData& aiData, State state, float time, float animSpeed,
                              float runSpeed) {
  aiData.AIState = state;
  aiData.StateTime = time;
  aiData.StateAnimSpeed = animSpeed;
  aiData.StateRunSpeed = runSpeed;
}

void HubAthleteAI::SetKnockDown(HubAthleteAIData& aiData) {
  constexpr float Seconds = 4;
  aiData.MovingTarget.clear();
  // Without this reset, AutoCheck would find the count still at the limit after four seconds and
  // knock the athlete down again.
  aiData.KnockCount = 0;
  SetAIState(aiData, State::KnockDown, Seconds);
}

void HubAthleteAI::SetRunAway(const HubSceneShareData& shareData, HubAthleteAIData& aiData) {
  constexpr float Seconds = 3, RunSpeed = 5, Range = 10;
  aiData.MovingTarget.clear();
  // KnockCount is kept, so taps from before the run still count towards the knock-down. If the
  // athlete is not found below, the state has no waypoints, and HubInteractAthlete::CheckMoving
  // ends it early.
  SetAIState(aiData, State::Moving, Seconds, 1, RunSpeed);
  const auto athlete = shareData.AthleteDict.find(aiData.AthleteId);
  if (athlete == shareData.AthleteDict.end()) return;
  AddWaypoints(aiData, athlete->second->GetTransform().GetPosition(), 3, Range);
}

void HubAthleteAI::SetRandomState(const HubSceneShareData& shareData, HubAthleteAIData& aiData) {
  constexpr float Leisure = 0.6f;
  // Taps add up only until a random state is chosen, so each must come before the reaction to the
  // last one is over.
  aiData.KnockCount = 0;
  aiData.MovingTarget.clear();
  const int choice = engine::Random::Shared().Range(0, 4);
  if (choice >= 2) return SetAIState(aiData, State::Idle, GetRandomTime(3, 5), Leisure);
  // The goal is only the center of the search: AddWaypoints stores walkable points found around
  // it, and the goal itself just when there is none.
  const Vector3 goal = GetRandomPointOnSpace(*shareData.SceneSpaceArea);
  if (choice == 1) {
    SetAIState(aiData, State::Moving, 2, Leisure);
    AddWaypoints(aiData, goal, 2, 2);
  } else {
    SetAIState(aiData, State::Moving, GetRandomTime(1.5f, 2.5f), Leisure);
    AddWaypoints(aiData, goal, 1, 6);
  }
}

void HubAthleteAI::AutoCheck(const HubSceneShareData& shareData, HubAthleteAIData& aiData) {
  if (aiData.AIState == State::Playing || aiData.AIState == State::PlayerInteract) return;
  if (aiData.StateTime > 0) return;
  // Comes before the KnockHeavy case, so that a fifth heavy tap ends in a fall and not in another
  // run.
  if (aiData.KnockCount >= MaxKnocks) {
    SetKnockDown(aiData);
  } else if (aiData.AIState == State::KnockHeavy) {
    SetRunAway(shareData, aiData);
  } else {
    SetRandomState(shareData, aiData);
  }
}

void HubAthleteAI::ClickInteract(HubAthleteAIData& aiData, bool knockHeavy) {
  constexpr float Seconds = 0.4f;
  if (aiData.AIState == State::Playing) return;
  ++aiData.KnockCount;
  aiData.MovingTarget.clear();
  // A second tap during Knock leaves AIState unchanged, and only this flag makes the impact
  // animation start again.
  aiData.ForceStateTrigger = true;
  SetAIState(aiData, knockHeavy ? State::KnockHeavy : State::Knock, Seconds);
  core::AudioController::PlayShotWithLoad(
      core::CollectionKit::GetRandomValue(core::AudioConstant::SfxHitPlayers));
}

void HubAthleteAI::DragInteract(HubAthleteAIData& aiData) {
  aiData.MovingTarget.clear();
  SetAIState(aiData, State::PlayerInteract, 0);
}

void HubAthleteAI::DragInteractEnd(HubAthleteAIData& aiData) {
  aiData.MovingTarget.clear();
  // With no time left, the next AutoCheck chooses a new state right away, or the knock-down if
  // enough taps have gathered.
  SetAIState(aiData, State::Idle, 0);
}

void HubAthleteAI::EnterPlay(HubAthleteAIData& aiData) { SetAIState(aiData, State::Playing, 0); }
void HubAthleteAI::ExitPlay(HubAthleteAIData& aiData) { SetAIState(aiData, State::Idle, 0); }

Vector3 HubAthleteAI::GetRandomPointOnNavMesh(Vector3 center, float range) {
  auto* const surface = engine::WalkSurface::Current();
  if (!surface) return center;
  // The random offset also has a height, so the candidate may lie above or below the floor until
  // FindNearest brings it onto the surface.
  const Vector3 candidate = center + engine::Random::Shared().InsideUnitSphere() * range;
  return surface->FindNearest(candidate, range).value_or(center);
}

Vector3 HubAthleteAI::GetRandomPointOnSpace(const MonoSpaceArea& spaceArea) {
  const Vector3 point = spaceArea.GetRandomPoint();
  return {point.x, 0, point.z};
}

}  // namespace racer::home
