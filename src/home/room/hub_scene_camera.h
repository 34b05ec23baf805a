#pragma once

#include "home/room/hub_scene_modules.h"

namespace racer::ui {
struct EventLivingRoomHidden;
}

namespace racer::home {

// The camera of the living room. The player moves it sideways by dragging the floor, after which it
// glides on a little. It also moves when an object is dragged to the edge of the screen.
class HubSceneCamera : public HubSceneModuleBase {
 public:
  void ModuleReset() override;
  void ModuleInit() override;
  void ModuleUpdate() override;
  // Moves to that position along the room, within the camera's bounds.
  void FollowPos(float x);
  // Moves to that position to show something. When the player leaves the room, the camera returns
  // to its initial position, unless the player has moved it in the meantime.
  void ShowPosition(float x);

  void OnCreated() override;

 protected:
  void InitData() override { Data->SceneCamera = sceneCamera; }

 private:
  void OnLeft(const ui::EventLivingRoomHidden&);
  void HandleMouseInput();
  void Glide();
  void CalDrag();
  void CalEdgeMovement();
  void MoveCamera();
  engine::Vector3 CalVirtualBounds(engine::Vector3 position) const;

  engine::Ref<engine::Camera> sceneCamera;
  engine::Ref<engine::Transform> virtualCameraTrans;
  engine::Ref<engine::BoxCollider> virtualCameraBounds;
  float dragSensitivity = 0.005f;  // units per pixel
  float smoothTime = 0.15f, inertiaDuration = 0.5f;
  float edgePercentage = 0.15f;  // of the screen's width
  float maxEdgeSpeed = 0.1f;     // units per frame

  engine::Vector3 initialPosition{0}, virtualPosition{0}, velocity{0};
  float lastMouseX = 0, panSpeed = 0;
  bool isDragging = false, shouldApplyInertia = false;
  bool isShowing = false;  // whether ShowPosition has set the position

  BOOST_DESCRIBE_CLASS(HubSceneCamera, (HubSceneModuleBase), (), (),
                       (sceneCamera, virtualCameraTrans, virtualCameraBounds, dragSensitivity,
                        smoothTime, inertiaDuration, edgePercentage, maxEdgeSpeed))
};

}  // namespace racer::home
