/*
 * Turns a model around its vertical axis during a drag, and judges at the end of the drag whether
 * it was a swipe.
 */
#include "ui/widgets/drag_rotate.h"

#include "engine/data/templates.h"

namespace racer::ui {

using namespace engine;

RACER_COMPONENT(DragRotate);

namespace {
constexpr float SwipeLength = 300;  // pixels; a swipe is wider than this, but less high
}

void DragRotate::OnDrag(PointerEvent& event) {
  if (dragRotateType != DragRotateType::Drag || !rotateTr) return;
  Vector3 angles = rotateTr->GetLocalEuler();
  angles.y -= event.delta.x * rotateSpeed;
  rotateTr->SetLocalEuler(angles);
}

void DragRotate::OnEndDrag(PointerEvent& event) {
  const Vector2 way = event.position - downPos;
  // A way of (-350, 40) reports 1, while a width of exactly 300 is still too short.
  if (std::abs(way.y) >= SwipeLength || std::abs(way.x) <= SwipeLength) return;
  onDirectionAction(dragRotateType, way.x < 0 ? 1 : -1);
}

}  // namespace racer::ui
