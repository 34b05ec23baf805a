#pragma once

#include <memory>

#include "engine/base/delegate.h"
#include "engine/base/singleton.h"
#include "race/engine/battle/unit_states.h"
#include "race/engine/core/core_data.h"
#include "race/engine/core/unit_types.h"

namespace racer::race {

class AnimalsRunUIContent;
class PlayerOperateView;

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
  int GetFrameId() const { return FrameId; }
  int GetFrameInterpolationCount() const { return FrameInterpolationCount; }
  int GetAvailableFrameChaseCount() const { return AvailableFrameChaseCount; }
  GameCoreState GetCoreState() const { return CoreState; }
  bool IsRunning() const { return CoreState == GameCoreState::Running; }
  // Of the current frame; empty before the first.
  const UnitStateMap& GetUnitStateMap() const;

  // Asks the player whether to leave the race.
  void QuitClick();
  // The way of the track where it ends.
  engine::Vector3 GetPathEndDirection() const;

 protected:
  int FrameId = 0, FrameInterpolationCount = 0, AvailableFrameChaseCount = 0;
  GameCoreState CoreState = GameCoreState::Prepare;
  engine::Ref<AnimalsRunUIContent> animalsRunUIContent;
  engine::Ref<PlayerOperateView> operateView;
};

}  // namespace racer::race
