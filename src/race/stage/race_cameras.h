#pragma once

#include <vector>

#include "core/events/race_events.h"
#include "engine/base/singleton.h"
#include "engine/camera/camera_blender.h"
#include "engine/render/camera.h"
#include "engine/task/task.h"
#include "net/config/race_records.h"
#include "race/stage/lead_view.h"

namespace racer::race {

using net::GameCameraType;

class AthleteUnitMono;

// A way in which the race is filmed.
class GameCameraBase : public engine::Component {
 public:
  GameCameraType cameraType = GameCameraType::None;

  virtual void Setup() = 0;
  virtual void EnableCamera() = 0;
  virtual void DisableCamera() = 0;

 private:
  BOOST_DESCRIBE_CLASS(GameCameraBase, (Component), (cameraType), (), ())
};

// Goes along with the athlete that the player follows. It stands beside its virtual camera.
class GameCameraRunning : public GameCameraBase {
 public:
  void Setup() override;
  void EnableCamera() override { virtualCamera->SetEnabled(true); }
  void DisableCamera() override { virtualCamera->SetEnabled(false); }
  engine::VirtualCamera& GetVirtualCamera() const { return *virtualCamera; }

  void OnCreated() override;
  void OnLateUpdate() override;

 protected:
  // The point of the athlete that it goes along with, and where it stands seen from there.
  virtual engine::Transform& GetTarget(const AthleteUnitMono& athlete) const = 0;
  virtual engine::Vector3 GetFollowOffset(engine::Vector3 initialPos,
                                          const AthleteUnitMono& athlete) const = 0;

  engine::Ref<engine::VirtualCamera> virtualCamera;

 private:
  void ChangeCameraFollow(const core::EventChangeFollow& event);

  BOOST_DESCRIBE_CLASS(GameCameraRunning, (GameCameraBase), (), (), ())
};

// Behind the athlete, further away while that leads. Where it looks drifts with the turning of the
// track.
class GameCameraPlayerFollow : public GameCameraRunning {
 public:
  engine::Vector2 LookOffset{0};
  engine::Vector3 ExLookOffset{0};  // x and y are added to where it looks
  float lookOffsetDelta = 0.6f;     // how fast it drifts, a second

  void Setup() override;
  void OnUpdate() override;

 private:
  engine::Transform& GetTarget(const AthleteUnitMono& athlete) const override;
  engine::Vector3 GetFollowOffset(engine::Vector3 initialPos,
                                  const AthleteUnitMono& athlete) const override;
  void DriftLook();

  engine::Vector3 ownOffset{0};  // where it stands behind an athlete that does not lead
  LeadView leadView;

  BOOST_DESCRIBE_CLASS(GameCameraPlayerFollow, (GameCameraRunning), (LookOffset, lookOffsetDelta),
                       (), ())
};

// Keeps its angle to the athlete, wherever that turns.
class GameCameraPlayerLockAngle : public GameCameraRunning {
 private:
  engine::Transform& GetTarget(const AthleteUnitMono& athlete) const override;
  engine::Vector3 GetFollowOffset(engine::Vector3 initialPos,
                                  const AthleteUnitMono&) const override {
    return initialPos;
  }

  BOOST_DESCRIBE_CLASS(GameCameraPlayerLockAngle, (GameCameraRunning), (), (), ())
};

// Before the race, unless the server's table tells its own shots: shows the field as it falls in,
// passes along the faces and comes up behind the player's athlete, all in the time that the
// presentation has left. When that is short, it looks into his face alone. It stands beside its
// virtual camera.
class GameCameraParade : public GameCameraBase {
 public:
  void Setup() override;
  void EnableCamera() override;
  void DisableCamera() override;

  void OnLateUpdate() override;

 private:
  struct Shot {
    engine::Vector3 eye, target;
  };
  void PlanTime();
  Shot GetFall(float way) const;
  Shot GetWalk(float way) const;
  Shot GetApproach(float way) const;
  void Show(const Shot& shot);

  engine::Ref<engine::VirtualCamera> virtualCamera;
  engine::Vector3 center{0}, forward{0, 0, 1}, right{1, 0, 0};  // of the row
  float firstFace = 0, lastFace = 0;                            // metres from its middle
  float halfWidth = 0, ownPlace = 0;
  float fallSeconds = 0, walkSeconds = 0,
        approachSeconds = 0;  // once it is known how long it lasts
  float passed = 0;           // seconds

  BOOST_DESCRIBE_CLASS(GameCameraParade, (GameCameraBase), (), (), ())
};

// Before the race: flies from a look at the athletes' faces to the place behind them.
class GameCameraPresent : public GameCameraBase {
 public:
  void Setup() override;
  void EnableCamera() override;
  void DisableCamera() override;
  // The flight is over.
  void OnCameraSecBlendComplete();

 private:
  engine::Ref<engine::VirtualCamera> presentAllCamera, presentAllSecCamera;

  BOOST_DESCRIBE_CLASS(GameCameraPresent, (GameCameraBase), (OnCameraSecBlendComplete), (),
                       (presentAllCamera, presentAllSecCamera))
};

// Tells when the picture has wholly come over to the virtual camera beside it.
class CameraBlendListener : public engine::Component {
 public:
  engine::AuthoredEvent<> onBlendComplete;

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
  // Unless one of the running cameras is on.
  void ChangeToRunningCamera();
  // Shows what the cameras see now without a flight, as after the athletes have jumped.
  void Cut();
  GameCameraBase* GetCameraBase(GameCameraType type) const;  // or null
  GameCameraType GetCurCameraType() const { return CurCameraType; }
  bool IsShown(const engine::VirtualCamera& camera) const { return blender->GetLive() == &camera; }
  // What the player looks through now; null when there is none.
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
