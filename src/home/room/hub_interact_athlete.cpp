/*
 * Turns an athlete's AI data into walking and animation on a model that arrives through a load
 * callback. OnFrame first applies a changed state, then hands the next waypoint to the agent, then
 * colors the selection mark. LocalAIState remembers the state applied last. RunBase is null before
 * the model has loaded and after Clear, and until it is set, state changes wait and no waypoints
 * are used.
 */
#include "home/room/hub_interact_athlete.h"

#include "engine/navigation/walk_agent.h"
#include "engine/scene/copy.h"
#include "home/room/mono_anim.h"
#include "roster/athletes/athlete_info.h"
#include "roster/model/anim_hero_anim.h"
#include "roster/model/dress_up_handler.h"
#include "roster/model/soldier_run_base.h"
#include "roster/model/soldier_util.h"

namespace racer::home {

using roster::SoldierRunBase;
using State = HubAthleteAIState;

RACER_COMPONENT(HubInteractAthlete);

void HubInteractAthlete::Init(const roster::AthleteInfo& athInfo) {
  AIData.AthleteId = athInfo.Id;
  SetNavMeshAgent(false, false);
  roster::SoldierUtil::CreateAnimal(
      athInfo, engine::Vector3(0), content.Get(), engine::LoadTicket(*this, loads),
      [this](SoldierRunBase& model) {
        RunBase = &model;
        model.Require<engine::Collider>().SetEnabled(false);  // this object has a collider itself
        model.anim->GetAnimator().keepsState = true;
        // RunBase is already set here, so an action that calls CallOnCreateComplete again runs its
        // own action at once and does not touch the list being walked.
        for (const auto& action : std::exchange(onCreateComplete, {})) action();
      });
}

void HubInteractAthlete::UpdateAnimal(const roster::AthleteInfo& athInfo) {
  if (RunBase) RunBase->DressAs(athInfo);
}

void HubInteractAthlete::CallOnCreateComplete(std::function<void()> action) {
  if (RunBase) {
    action();
  } else {
    onCreateComplete.push_back(std::move(action));
  }
}

void HubInteractAthlete::Clear() {
  // Must come before RunBase is dropped, because stopping the play also kills the model's tweens
  // and resets its transform.
  ClearInteractPlay();
  if (RunBase) RunBase->ResetSoldier();
  RunBase = nullptr;
}

void HubInteractAthlete::ClearInteractPlay() {
  PlayData.Clear();
  ResetInteractStatus();
}

void HubInteractAthlete::ResetInteractStatus() {
  // These objects are removed even if there is no model; the steps after the check need one.
  for (const auto& object : std::exchange(InteractExObjs, {})) engine::Destroy(object);
  if (!RunBase) return;
  engine::Tween::KillAll(RunBase->GetObject());
  RunBase->GetTransform().Reset();
  // The athlete may still have been turning to its place on the furniture.
  content->GetTransform().SetLocalEuler(engine::Vector3(0));
}

engine::SceneObject& HubInteractAthlete::SetExObj(const engine::SceneObject& source,
                                                  engine::SceneObject& parent) {
  engine::SceneObject& object = engine::Instantiate(source, &parent);
  // Hands the removal to ResetInteractStatus, so the caller need not destroy the object.
  InteractExObjs.push_back(&object);
  return object;
}

// Walking needs an agent that is enabled and not stopped. Idle and knocked athletes keep it
// enabled but stopped, and while an athlete plays or is held it is disabled, so that it does not
// work against whatever moves the athlete.
void HubInteractAthlete::SetNavMeshAgent(bool isEnabled, bool isStopped) {
  agent->SetEnabled(isEnabled);
  agent->isStopped = isStopped;
}

void HubInteractAthlete::OnFrame() {
  CheckAIStateChange();
  CheckMoving();
  selectedMark->SetColor(AIData.PositiveSelection);
}

void HubInteractAthlete::CheckAIStateChange() {
  // Before the model has loaded, neither LocalAIState nor the trigger is touched, so the latest
  // state is applied as soon as there is a model.
  if ((AIData.AIState == LocalAIState && !AIData.ForceStateTrigger) || !RunBase) return;
  LocalAIState = AIData.AIState;
  AIData.ForceStateTrigger = false;
  // Set before ApplyState, which may send the agent off to a waypoint at once.
  agent->speed = AIData.StateRunSpeed;
  ApplyState();
}

void HubInteractAthlete::ApplyState() {
  roster::AnimHeroAnim& anim = *RunBase->anim;
  switch (LocalAIState) {
    case State::None:
      return;
    case State::Idle:
      SetNavMeshAgent(true, true);
      anim.Idle();
      return anim.UpdateAnimSpeed(AIData.StateAnimSpeed);
    case State::Moving:
      SetNavMeshAgent(true, false);
      anim.Run();
      // The result can be ignored: if there is no waypoint, CheckMoving ends the state once the
      // agent has no path.
      TryMoveToNextWaypoint();
      return anim.UpdateAnimSpeed(AIData.StateAnimSpeed);
    case State::Playing:
      return SetNavMeshAgent(false, true);  // the furniture moves the athlete
    case State::PlayerInteract:
      SetNavMeshAgent(false, true);
      return anim.IdleA();
    case State::Knock:
    case State::KnockHeavy:
      SetNavMeshAgent(true, true);
      return anim.Impact();
    case State::KnockDown:
      SetNavMeshAgent(true, true);
      return anim.KnockOut();
  }
}

// Ends the state after the last waypoint.
void HubInteractAthlete::CheckMoving() {
  // A new destination may not have a path yet, so the pending check keeps waypoints from being
  // skipped while it is computed.
  if (AIData.AIState != State::Moving || !RunBase || agent->IsPathPending() || agent->HasPath()) {
    return;
  }
  // Lets AutoCheck choose the next state early. If StateTime runs out first, AutoCheck does so
  // mid-walk, and the remaining waypoints are cleared.
  if (!TryMoveToNextWaypoint()) AIData.StateTime = 0;
}

bool HubInteractAthlete::TryMoveToNextWaypoint() {
  auto& targets = AIData.MovingTarget;
  if (targets.empty()) return false;
  agent->SetDestination(targets.front());
  // A waypoint leaves the list when the walk to it begins. With three waypoints, the fourth call
  // returns false.
  targets.erase(targets.begin());
  return true;
}

void HubInteractAthlete::OnClickInteract() { MonoAnim::Click(GetContent()); }

void HubInteractAthlete::EnterSelect() {
  MonoAnim::Click(GetContent());
  selectedMark->GetObject().SetActive(true);
}

void HubInteractAthlete::ExitSelect() { selectedMark->GetObject().SetActive(false); }

void HubInteractAthlete::OnDragStart() {
  MonoAnim::DragStart(GetContent());
  HubAthleteAI::DragInteract(AIData);
}

// Unlike furniture, the athlete does not set the mark's color here, because OnFrame takes it from
// AIData.PositiveSelection.
void HubInteractAthlete::OnDragging() { selectedMark->UpdateFitter(); }

void HubInteractAthlete::OnDragEnd() {
  MonoAnim::DragAnimalEnd(GetContent());
  HubAthleteAI::DragInteractEnd(AIData);
}

}  // namespace racer::home
