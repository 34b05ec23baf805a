#pragma once

#include "engine/base/delegate.h"
#include "engine/scene/transform.h"
#include "engine/ui/pointer_events.h"

namespace racer::ui {

enum class DragRotateType { Disable, Drag, Direction };
BOOST_DESCRIBE_ENUM(DragRotateType, Disable, Drag, Direction)

// Rotates a model by dragging, and reports long horizontal swipes.
class DragRotate : public engine::Component,
                   public engine::BeginDragHandler,
                   public engine::DragHandler,
                   public engine::EndDragHandler {
 public:
  // The direction is 1 for a swipe to the left and -1 to the right. Called for each DragRotateType,
  // even Disable.
  using DirectionAction = engine::Delegate<void(DragRotateType type, int direction)>;

  void InitRotateTr(engine::Transform& transform) { rotateTr = &transform; }
  void SetDragRotateType(DragRotateType type) { dragRotateType = type; }
  DragRotateType GetDragRotateType() const { return dragRotateType; }
  void SetDirectionAction(DirectionAction action) { onDirectionAction = std::move(action); }

  void OnBeginDrag(engine::PointerEvent& event) override { downPos = event.position; }
  void OnDrag(engine::PointerEvent& event) override;
  void OnEndDrag(engine::PointerEvent& event) override;

 private:
  float rotateSpeed = 1;  // degrees per pixel
  engine::Ref<engine::Transform> rotateTr;
  DragRotateType dragRotateType = DragRotateType::Drag;
  DirectionAction onDirectionAction;
  engine::Vector2 downPos{0};

  BOOST_DESCRIBE_CLASS(DragRotate, (engine::Component), (), (),
                       (rotateSpeed, rotateTr, dragRotateType))
};

}  // namespace racer::ui
