#pragma once

#include <memory>

#include "core/dialog/dialog.h"
#include "core/events/race_events.h"
#include "engine/base/delegate.h"
#include "engine/base/singleton.h"
#include "engine/render/light.h"
#include "race/room/battle_room_manager.h"
#include "race/room/unit_states.h"
#include "race/units/core_data.h"
#include "race/units/lasting_states.h"
#include "race/units/move_prediction.h"
#include "race/units/unit_types.h"

namespace racer::race {

class AnimalsRunUIContent;
class PlayerOperateView;
class VertexPath;

// Hands each applied frame to views that ask for it.
struct AnimalsRunListener {
  engine::Event<const UnitStateMap&> OnDesiredFrameUpdate;
};

// Replays the battle server's frames at a fixed step, guesses a few when none arrive, and moves all
// units smoothly after them. It stands in the race scene; without that scene there is none.
class AnimalsRunManager : public engine::MonoSingleton<AnimalsRunManager> {
 public:
  AthleteCoreData& GetAthleteCoreData() const;
  InteractCoreData& GetInteractCoreData() const;

  AnimalsRunListener Listener;
  MovePrediction Prediction;
  int GetFrameId() const { return FrameId; }
  // How many frames were guessed in this race, and how many more may be before the next one comes.
  int GetFrameInterpolationCount() const { return FrameInterpolationCount; }
  int GetAvailableFrameChaseCount() const { return AvailableFrameChaseCount; }
  GameCoreState GetCoreState() const { return CoreState; }
  bool IsRunning() const { return CoreState == GameCoreState::Running; }
  // Of the current frame; empty before the first.
  const UnitStateMap& GetUnitStateMap() const;

  // Asks the player whether to leave the race.
  void QuitClick();
  // What works on athletes ends here; the server tells again what still does.
  void OnConnectionLost();
  // The way of the track where it ends.
  engine::Vector3 GetPathEndDirection() const;

  void OnCreated() override;
  void OnFirstFrame() override;
  void OnFixedUpdate() override;
  void OnUpdate() override;

 protected:
  GameCoreState CoreState = GameCoreState::Prepare;
  int FrameId = 0;

 private:
  void InitData();
  void InitGame();
  void SetDirLightColor();
  void InitAnimalEffect();
  void ProcessCacheEvent();
  const VertexPath* GetCurrentPath() const;  // null without a map

  void FrameHandler();
  bool IsBehind() const;
  void SkipMissedFrames();
  void TakeUpEffects(LastingStates now);
  void StateDequeueThenUpdate();
  bool InterpolationValid() const;
  void InterpolationFrame();
  void InterpolationAthlete(response::UnitState& state, const VertexPath& path) const;
  void InterpolationInteract(response::SpecialObject& object, const VertexPath& path) const;

  void UpdateDesiredFrameState();
  void FixUpdateEventFrameData();
  void FixUpdateAthletePos();
  void FixUpdateAthleteOther();
  void CheckEffectState(const response::UnitState& unitState);
  void CompleteAnimalAdd(const AthleteUnitFullData& athlete);
  void FixedUpdateInteractUnit();
  void FixedUpdateEventTrigger();
  void CheckLandingAnimEvent();

  void StopGame(const core::EventStopGame&);
  void StopAllEntity();
  void CloseQuestion();
  void OnFinishResult(const core::EventReceiveFinishResult&) { CloseQuestion(); }

  engine::Ref<AnimalsRunUIContent> animalsRunUIContent;
  engine::Ref<PlayerOperateView> operateView;
  engine::Ref<engine::Light> mainDirLight;
  engine::Ref<core::Dialog<>> quitQuestion;

  int FrameInterpolationCount = 0, AvailableFrameChaseCount = 0;
  float frameIntervalTime = 0;                        // seconds until the next tick
  BattleRoomManager::FramePointer desiredFrameState;  // taken last; guesses move it on
  LastingStates lasting;
  // These are the first frames since the player looks on, maybe of a race that is long under way.
  bool isJoining = false;
  bool landingTriggered = false;
  UnitDistances animalsDistanceDic;

  BOOST_DESCRIBE_CLASS(AnimalsRunManager, (Component), (QuitClick), (),
                       (animalsRunUIContent, operateView, mainDirLight))
};

}  // namespace racer::race
