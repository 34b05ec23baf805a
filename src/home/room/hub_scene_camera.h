#pragma once

#include "home/room/hub_scene_modules.h"

namespace racer::ui {
struct EventHubLeft;
}

namespace racer::home {

// Looks into the room. The player moves it sideways with a finger on free ground; it glides on a
// little, and follows a thing that is carried to the edge of the screen.
class HubSceneCamera : public HubSceneModuleBase {
 public:
  void ModuleReset() override;
  void ModuleInit() override;
  void ModuleUpdate() override;
  // Goes to that place along the room, as far as it may.
  void FollowPos(float x);
  // The same to show something there. The player finds the room as he is used to it when he comes
  // back from elsewhere, unless he has moved it himself meanwhile.
  void ShowPlace(float x);

  void OnCreated() override;

 protected:
  void InitData() override { Data->SceneCamera = sceneCamera; }

 private:
  void OnLeft(const ui::EventHubLeft&);
  void HandleMouseInput();
  void Glide();
  void CalDrag();
  void CalEdgeMovement();
  void MoveCamera();
  engine::Vector3 CalVirtualBounds(engine::Vector3 position) const;

  engine::Ref<engine::Camera> sceneCamera;
  engine::Ref<engine::Transform> virtualCameraTrans;
  engine::Ref<engine::BoxCollider> virtualCameraBounds;
  float dragSensitivity = 0.005f;  // units for each pixel
  float smoothTime = 0.15f, inertiaDuration = 0.5f;
  float edgePercentage = 0.15f;  // of the screen's width
  float maxEdgeSpeed = 0.1f;     // units a frame

  engine::Vector3 initialPosition{0}, virtualPosition{0}, velocity{0};
  float lastMouseX = 0, panSpeed = 0;
  bool isDragging = false, shouldApplyInertia = false;
  bool isShowing = false;  // a place, not what the player has chosen

  BOOST_DESCRIBE_CLASS(HubSceneCamera, (HubSceneModuleBase), (), (),
                       (sceneCamera, virtualCameraTrans, virtualCameraBounds, dragSensitivity,
                        smoothTime, inertiaDuration, edgePercentage, maxEdgeSpeed))
};

}  // namespace racer::home
