#pragma once

#include "engine/base/singleton.h"
#include "engine/math/math.h"
#include "net/config/race_records.h"
#include "race/engine/flow/race_events.h"

namespace racer::engine {
class Camera;
}

namespace racer::race {

using net::GameCameraType;

// A way in which the race is filmed.
class GameCameraBase : public engine::Component {
 public:
  GameCameraType cameraType = GameCameraType::None;

  virtual void Setup() = 0;
  virtual void EnableCamera() = 0;
  virtual void DisableCamera() = 0;
};

// Behind the athlete that the player follows.
class GameCameraPlayerFollow : public GameCameraBase {
 public:
  engine::Vector3 ExLookOffset{0};  // x and y are added to where it looks

  void Setup() override;
  void EnableCamera() override;
  void DisableCamera() override;
};

// Switches between the cameras of the race scene.
class GameCameraManager : public engine::MonoSingleton<GameCameraManager> {
 public:
  void Setup();
  void ChangeCamera(GameCameraType type);
  // Unless one of the running cameras is on.
  void ChangeToRunningCamera();
  GameCameraBase* GetCameraBase(GameCameraType type) const;  // or null
  GameCameraType GetCurCameraType() const { return CurCameraType; }
  // What the player looks through now; null when there is none.
  engine::Camera* GetCurrentUseCamera() const;

  static bool IsPresentFrame(int frameId);

 protected:
  GameCameraType CurCameraType = GameCameraType::None;
};

}  // namespace racer::race
