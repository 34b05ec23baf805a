#include "roster/model/drag_rotate_3d.h"

#include "engine/input/input.h"
#include "engine/render/camera.h"
#include "engine/ui/pointer_events.h"

namespace racer::roster {

using engine::Input;
using engine::Vector3;

RACER_COMPONENT(DragRotate3D);

bool DragRotate3D::CanCalDragState() const {
  return Input::WasPressed() && !engine::IsTouchOverInterface();
}

// Whether the finger is near the model's center, which is above its position. The model's distance
// from the camera counts, too: a distant model has to be touched closer to its center.
bool DragRotate3D::IsNearModel() const {
  if (!curCamera) return false;
  const Vector3 model = curCamera->WorldToScreen(GetTransform().GetPosition() + offset) +
                        Vector3(0, MousePosOffsetY, 0);
  return glm::distance(Vector3(Input::GetPosition(), 0), model) < maxDistance;
}

void DragRotate3D::OnUpdate() {
  constexpr float PixelsToAxis = 0.1f;
  if (CanCalDragState()) {
    isDragging = IsNearModel();
    return;  // the delta still contains the jump from the last touch
  }
  if (Input::WasReleased()) isDragging = false;
  if (!Input::IsHeld() || !CanRotate || !isDragging || GetObject().GetChildren().empty()) return;
  engine::Transform& model = GetObject().GetChildren().front()->GetTransform();
  const float degrees = -Input::GetDelta().x * PixelsToAxis * sensitivity;
  model.SetLocalRotation(model.GetLocalRotation() *
                         glm::angleAxis(glm::radians(degrees), Vector3(0, 1, 0)));
}

}  // namespace racer::roster
