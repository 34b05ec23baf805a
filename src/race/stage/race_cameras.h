#pragma once

#include <vector>

#include "core/events/race_events.h"
#include "engine/base/singleton.h"
#include "engine/camera/camera_blender.h"
#include "engine/render/camera.h"
#include "engine/task/task.h"
#include "net/config/race_records.h"
#include "race/stage/follow_distance.h"

namespace racer::race {

using net::GameCameraType;

class AthleteUnitMono;

// A camera mode of the race.
class GameCameraBase : public engine::Component {
 public:
  GameCameraType cameraType = GameCameraType::None;

  virtual void Setup() = 0;
  virtual void EnableCamera() = 0;
  virtual void DisableCamera() = 0;

 private:
  BOOST_DESCRIBE_CLASS(GameCameraBase, (Component), (cameraType), (), ())
};

// Follows the tracked athlete. Uses the virtual camera on the same object.
class GameCameraRunning : public GameCameraBase {
 public:
  void Setup() override;
  void EnableCamera() override { virtualCamera->SetEnabled(true); }
  void DisableCamera() override { virtualCamera->SetEnabled(false); }
  engine::VirtualCamera& GetVirtualCamera() const { return *virtualCamera; }

  void OnCreated() override;
  void OnLateUpdate() override;

 protected:
  // The point of the athlete that the camera follows, and the camera's offset from it.
  virtual engine::Transform& GetTarget(const AthleteUnitMono& athlete) const = 0;
  virtual engine::Vector3 GetFollowOffset(engine::Vector3 initialPos,
                                          const AthleteUnitMono& athlete) const = 0;

  engine::Ref<engine::VirtualCamera> virtualCamera;

 private:
  void ChangeCameraFollow(const core::EventChangeFollow& event);

  BOOST_DESCRIBE_CLASS(GameCameraRunning, (GameCameraBase), (), (), ())
};

// Follows behind the athlete, at a greater distance when close rivals would be off the screen. The
// point it looks at drifts in bends.
class GameCameraPlayerFollow : public GameCameraRunning {
 public:
  // The camera looks at a point beside the athlete. In each frame, this point drifts towards
  // LookOffset, and then towards ExLookOffset, whose z is unused.
  engine::Vector2 LookOffset{0};
  engine::Vector3 ExLookOffset{0};
  float lookOffsetDelta = 0.6f;  // share of the remaining distance that is covered per second

  void Setup() override;
  void OnUpdate() override;

 private:
  engine::Transform& GetTarget(const AthleteUnitMono& athlete) const override;
  engine::Vector3 GetFollowOffset(engine::Vector3 initialPos,
                                  const AthleteUnitMono& athlete) const override;
  float GetHalfWidth(const engine::Camera& camera) const;
  float GetDistance(const engine::Camera& camera, bool isTallFinish);
  void DriftLook();
  // Turns the view toward the middle of the track, or back to the athlete.
  void LookToMiddle(bool isNeeded, const engine::Camera& camera);

  engine::Vector3 ownOffset{0};            // followOffset at the normal distance
  engine::Vector3 lookDrift{0}, aside{0};  // parts of lookAtOffset
  FollowDistance followDistance;

  BOOST_DESCRIBE_CLASS(GameCameraPlayerFollow, (GameCameraRunning), (LookOffset, lookOffsetDelta),
                       (), ())
};

// Keeps its angle relative to the athlete.
class GameCameraPlayerLockAngle : public GameCameraRunning {
 private:
  engine::Transform& GetTarget(const AthleteUnitMono& athlete) const override;
  engine::Vector3 GetFollowOffset(engine::Vector3 initialPos,
                                  const AthleteUnitMono&) const override {
    return initialPos;
  }

  BOOST_DESCRIBE_CLASS(GameCameraPlayerLockAngle, (GameCameraRunning), (), (), ())
};

// Presents the athletes before the race, unless the server's camera table has its own shots. Shows
// all athletes dropping in, then their faces, then the player's athlete from behind. If little time
// is left, the only face shown is that of the player's athlete. Uses the virtual camera on the same
// object.
class GameCameraParade : public GameCameraBase {
 public:
  void Setup() override;
  void EnableCamera() override;
  void DisableCamera() override;

  void OnLateUpdate() override;

 private:
  struct Shot {
    engine::Vector3 eye, target;
    float fieldOfView;  // degrees
  };
  static float GetSecondsLeft();
  void PlanTime();
  Shot GetFall(float way) const;
  Shot GetWalk(float way) const;
  Shot GetApproach(float way) const;
  void Show(const Shot& shot);

  engine::Ref<engine::VirtualCamera> virtualCamera;
  // Position and directions of the row of athletes.
  engine::Vector3 center{0}, forward{0, 0, 1}, right{1, 0, 0};
  float firstFace = 0, lastFace = 0;  // meters from the row's middle
  float halfWidth = 0, ownPlace = 0;
  float fieldOfView = 50;  // degrees; the approach changes it to that of the running camera
  float fallSeconds = 0, walkSeconds = 0,
        approachSeconds = 0;  // 0 until the time left is known
  float passed = 0;           // seconds

  BOOST_DESCRIBE_CLASS(GameCameraParade, (GameCameraBase), (), (), ())
};

// Presents the athletes with the server's shots: from their faces to a position behind them.
class GameCameraPresent : public GameCameraBase {
 public:
  void Setup() override;
  void EnableCamera() override;
  void DisableCamera() override;
  // Called when the camera has arrived behind the athletes.
  void OnCameraSecBlendComplete();

 private:
  engine::Ref<engine::VirtualCamera> presentAllCamera, presentAllSecCamera;

  BOOST_DESCRIBE_CLASS(GameCameraPresent, (GameCameraBase), (OnCameraSecBlendComplete), (),
                       (presentAllCamera, presentAllSecCamera))
};

// Reports when the blend to the virtual camera on the same object is complete.
class CameraBlendListener : public engine::Component {
 public:
  engine::TemplateEvent<> onBlendComplete;

  void OnCreated() override;
  void OnCameraBlendComplete() { onBlendComplete(); }

 private:
  void OnCameraLive();
  engine::Task<> WaitForBlend();

  engine::Ref<engine::CameraBlender> blender;
  engine::Ref<engine::VirtualCamera> virtualCamera;

  BOOST_DESCRIBE_CLASS(CameraBlendListener, (Component), (onBlendComplete, OnCameraBlendComplete),
                       (), (blender))
};

// Switches between the cameras of the race scene.
class GameCameraManager : public engine::MonoSingleton<GameCameraManager> {
 public:
  void Setup();
  void ChangeCamera(GameCameraType type);
  // Does nothing if a running camera is active.
  void ChangeToRunningCamera();
  // Skips the blend between cameras, for example after the athletes have jumped.
  void Cut();
  GameCameraBase* GetCameraBase(GameCameraType type) const;  // or null
  GameCameraType GetCurCameraType() const { return CurCameraType; }
  bool IsShown(const engine::VirtualCamera& camera) const { return blender->GetLive() == &camera; }
  // The camera that renders the race now; null if there is none.
  engine::Camera* GetCurrentUseCamera() const;

  static bool IsPresentFrame(int frameId);

 private:
  std::vector<engine::Ref<GameCameraBase>> virtualCameras;
  engine::Ref<engine::CameraBlender> blender;
  engine::Ref<engine::Camera> renderCamera, finishMatchCamera;
  GameCameraType CurCameraType = GameCameraType::None;

  BOOST_DESCRIBE_CLASS(GameCameraManager, (Component), (), (),
                       (virtualCameras, blender, renderCamera, finishMatchCamera))
};

}  // namespace racer::race
