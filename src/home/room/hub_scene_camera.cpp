/*
 * Keeps a target position apart from the camera's real one. On each update, touches may shift the
 * target, by a drag, a glide or a push at the screen's edge, and then the camera moves smoothly
 * towards it. These shifts go through FollowPos, which keeps the target within the bounds.
 * ModuleInit has to run before a reset, because it records the position to return to.
 */
#include "home/room/hub_scene_camera.h"

#include "core/events/event_bus.h"
#include "engine/input/input.h"
#include "engine/loop/time.h"
#include "engine/ui/pointer_events.h"
#include "home/room/hub_scene_interact.h"
#include "ui/home/home_events.h"

namespace racer::home {

using engine::Input;
using engine::Time;
using engine::Vector3;

RACER_COMPONENT(HubSceneCamera);

void HubSceneCamera::OnCreated() {
  core::Bus().Subscribe<ui::EventLivingRoomHidden>(engine::Bind<&HubSceneCamera::OnLeft>(this));
}

void HubSceneCamera::ModuleInit() {
  initialPosition = virtualPosition = virtualCameraTrans->GetPosition();
}

void HubSceneCamera::ModuleReset() {
  isShowing = false;
  virtualPosition = initialPosition;
  virtualCameraTrans->SetPosition(initialPosition);
}

void HubSceneCamera::ModuleUpdate() {
  // A lock stops input only, so the camera still reaches a target that was set before or by
  // ShowPosition.
  if (!Data->LockInteract) HandleMouseInput();
  MoveCamera();
}

void HubSceneCamera::ShowPosition(float x) {
  FollowPos(x);
  // Must come after FollowPos, which clears the flag. That is how a later move by the player
  // cancels the return in OnLeft.
  isShowing = true;
}

void HubSceneCamera::OnLeft(const ui::EventLivingRoomHidden&) {
  if (isShowing) ModuleReset();
}

void HubSceneCamera::FollowPos(float x) {
  isShowing = false;
  virtualPosition.x = x;
  virtualPosition = CalVirtualBounds(virtualPosition);
}

void HubSceneCamera::HandleMouseInput() {
  if (Input::WasPressed() && !engine::IsTouchOverInterface()) {
    isDragging = true;
    lastMouseX = Input::GetPosition().x;
    shouldApplyInertia = false;
  } else if (isDragging && Input::IsHeld()) {
    if (HubSceneInteract::ExistsDragObject(*Data)) {
      CalEdgeMovement();
    } else {
      CalDrag();
    }
  } else if (isDragging) {
    isDragging = false;
    shouldApplyInertia = true;
  }
  if (!isDragging) Glide();
}

void HubSceneCamera::Glide() {
  constexpr float Slowest = 0.1f;
  if (!shouldApplyInertia || std::abs(panSpeed) <= Slowest) {
    shouldApplyInertia = false;
    return;
  }
  FollowPos(virtualPosition.x + panSpeed * Time::Delta());
  // At a speed of 2, a frame of 0.1 seconds moves the target by 0.2, and the speed drops by a
  // fifth to 1.6.
  panSpeed = engine::Lerp(panSpeed, 0, Time::Delta() / inertiaDuration);
}

// The room follows the finger: if it moves to the right, the camera moves to the left, where x is
// higher.
void HubSceneCamera::CalDrag() {
  const float before = virtualPosition.x, finger = Input::GetPosition().x;
  FollowPos(before + (finger - std::exchange(lastMouseX, finger)) * dragSensitivity);
  // Measured after the bounds are applied, so a drag against them leaves no speed to glide with. A
  // frame without duration keeps the old speed.
  if (Time::Delta() > 0) panSpeed = (virtualPosition.x - before) / Time::Delta();
}

void HubSceneCamera::CalEdgeMovement() {
  const float width = sceneCamera->GetPixelSize().x, edge = edgePercentage * width;
  const float left = Input::GetPosition().x, right = width - left;
  if (left < edge) {
    // The push grows towards the border. On a screen 1000 pixels wide the edge is 150, so a finger
    // at 75 moves the target by half of maxEdgeSpeed.
    FollowPos(virtualPosition.x + (1 - left / edge) * maxEdgeSpeed);
  } else if (right < edge) {
    FollowPos(virtualPosition.x - (1 - right / edge) * maxEdgeSpeed);
  }
}

void HubSceneCamera::MoveCamera() {
  constexpr float Near = 0.01f;
  const Vector3 position = virtualCameraTrans->GetPosition();
  if (glm::length(virtualPosition - position) <= Near) return;
  virtualCameraTrans->SetPosition(
      engine::SmoothDamp(position, virtualPosition, velocity, smoothTime, Time::Delta()));
}

Vector3 HubSceneCamera::CalVirtualBounds(Vector3 position) const {
  const engine::Transform& box = virtualCameraBounds->GetTransform();
  const Vector3 center = virtualCameraBounds->GetCenter(),
                half = virtualCameraBounds->GetSize() / 2.0f;
  // Clamps in the box's own space, so the bounds also hold if the box is rotated or scaled.
  return box.ToWorld(glm::clamp(box.ToLocal(position), center - half, center + half));
}

}  // namespace racer::home
