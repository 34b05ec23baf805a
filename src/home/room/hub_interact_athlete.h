#pragma once

#include <functional>

#include "engine/task/load_ticket.h"
#include "home/room/hub_athlete_ai.h"
#include "home/room/hub_element.h"

namespace racer::roster {
class SoldierRunBase;
}  // namespace racer::roster
namespace racer::engine {
class WalkAgent;
}

namespace racer::home {

// An athlete in the living room. Holds the model and moves it as AIData demands.
class HubInteractAthlete : public engine::Component,
                           public ui::IHubInteract,
                           public ui::IHubInteractDrag {
 public:
  HubAthleteAIData AIData;
  HubInteractPlayData PlayData;  // animations while playing on furniture

  void Init(const roster::AthleteInfo& athInfo);
  // Call it when the athlete's clothes have changed.
  void UpdateAnimal(const roster::AthleteInfo& athInfo);
  // Runs the action once the model has loaded.
  void CallOnCreateComplete(std::function<void()> action);
  void OnFrame();
  // Stops playing, and returns the model to its pool.
  void Clear();
  void ClearInteractPlay();

  engine::Transform& GetContent() const { return content->GetTransform(); }
  roster::SoldierRunBase& GetRunBase() const { return *RunBase; }
  // Adds an object that the athlete uses while playing.
  engine::SceneObject& SetExObj(const engine::SceneObject& source, engine::SceneObject& parent);

  void OnClickInteract() override;
  void EnterSelect() override;
  void ExitSelect() override;
  void OnDragStart() override;
  void OnDragging() override;
  void OnDragEnd() override;
  engine::Bounds CalBounds() const override { return Require<MonoOverlapping>().CalculateBounds(); }
  std::span<engine::Collider* const> OverlappingObjects() override {
    return Require<MonoOverlapping>().OverlappingObjects();
  }

  void OnDestroyed() override { Clear(); }

 private:
  void SetNavMeshAgent(bool isEnabled, bool isStopped);
  void CheckAIStateChange();
  void ApplyState();
  void CheckMoving();
  bool TryMoveToNextWaypoint();
  void ResetInteractStatus();

  engine::Ref<engine::SceneObject> content;
  engine::Ref<engine::WalkAgent> agent;
  engine::Ref<MonoSelection> selectedMark;
  engine::Ref<roster::SoldierRunBase> RunBase;
  HubAthleteAIState LocalAIState = HubAthleteAIState::None;
  std::vector<std::function<void()>> onCreateComplete;
  std::vector<engine::Ref<engine::SceneObject>> InteractExObjs;
  std::uint32_t loads = 0;

  BOOST_DESCRIBE_CLASS(HubInteractAthlete, (Component), (), (), (content, agent, selectedMark))
};

}  // namespace racer::home
