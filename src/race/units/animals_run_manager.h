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

// Passes each applied frame to the views that subscribe.
struct AnimalsRunListener {
  engine::Event<const UnitStateMap&> OnDesiredFrameUpdate;
};

// The frame engine: applies the battle server's frames at a fixed rate, extrapolates a few frames
// if none arrive, and moves all units smoothly. Only exists in the race scene.
class AnimalsRunManager : public engine::MonoSingleton<AnimalsRunManager> {
 public:
  AthleteCoreData& GetAthleteCoreData() const;
  InteractCoreData& GetInteractCoreData() const;

  AnimalsRunListener Listener;
  MovePrediction Prediction;
  int GetFrameId() const { return FrameId; }
  // Whether the current frame was extrapolated. Its finishes and ranks may still change.
  bool IsExtrapolated() const { return isExtrapolated; }
  // The number of frames extrapolated in this race.
  int GetFrameInterpolationCount() const { return FrameInterpolationCount; }
  // How many more frames may be extrapolated before the next frame arrives.
  int GetAvailableFrameChaseCount() const { return AvailableFrameChaseCount; }
  GameCoreState GetCoreState() const { return CoreState; }
  bool IsRunning() const { return CoreState == GameCoreState::Running; }
  // The units of the current frame; empty before the first frame.
  const UnitStateMap& GetUnitStateMap() const;

  // Asks the player whether to leave the race.
  void QuitClick();
  // Ends all lasting effects. After a reconnect, the server resends the effects that are still
  // active.
  void OnConnectionLost();
  // The direction of the track at its end.
  engine::Vector3 GetPathEndDirection() const;

  void OnCreated() override;
  void OnFirstFrame() override;
  void OnFixedUpdate() override;
  void OnUpdate() override;

 protected:
  GameCoreState CoreState = GameCoreState::Prepare;
  int FrameId = 0;
  BattleRoomManager::FramePointer desiredFrameState;  // the latest frame; modified by extrapolation
  bool isExtrapolated = false;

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
  void ApplyMissedEffects(LastingStates now);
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
  float frameIntervalTime = 0;  // seconds until the next frame is applied
  LastingStates lasting;
  // True for the first frame after the player has joined or returned. Units then jump to their
  // positions instead of moving there.
  bool isJoining = false;
  bool landingTriggered = false;
  UnitDistances animalsDistanceDic;

  BOOST_DESCRIBE_CLASS(AnimalsRunManager, (Component), (QuitClick), (),
                       (animalsRunUIContent, operateView, mainDirLight))
};

}  // namespace racer::race
