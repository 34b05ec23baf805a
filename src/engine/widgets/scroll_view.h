#pragma once

#include "engine/data/template_event.h"
#include "engine/scene/rect_transform.h"
#include "engine/ui/pointer_events.h"

namespace racer::engine {

// A view of larger content that players drag and flick. The content keeps moving after a flick, and
// springs back from beyond its ends. Normalized positions are 0 at the left and bottom, 1 at the
// right and top.
class ScrollView : public Component,
                   public PotentialDragHandler,
                   public BeginDragHandler,
                   public DragHandler,
                   public EndDragHandler,
                   public ScrollHandler {
 public:
  Ref<RectTransform> content;
  Ref<RectTransform> viewport;  // this object's rectangle if not set
  bool horizontal = false, vertical = true;
  bool inertia = true;
  bool elastic = true;              // if false, it stops hard at its ends
  float elasticity = 0.1f;          // seconds to spring back
  float decelerationRate = 0.135f;  // fraction of its speed left after a second
  float wheelStep = 120;            // units per line of the mouse wheel
  TemplateEvent<Vector2> changed;   // raised with the normalized position
  // Raised when the player lets go after a pull of more than pullDistance beyond an end, for lists
  // that load more there. The argument is 1 for the start (left, top), -1 for the end.
  TemplateEvent<int> pulled;
  float pullDistance = 150;

  Vector2 GetNormalizedPosition() const;
  void SetNormalizedPosition(Vector2 value);
  float GetHorizontalPosition() const { return GetNormalizedPosition().x; }
  void SetHorizontalPosition(float value) {
    SetNormalizedPosition({value, GetNormalizedPosition().y});
  }
  float GetVerticalPosition() const { return GetNormalizedPosition().y; }
  void SetVerticalPosition(float value) {
    SetNormalizedPosition({GetNormalizedPosition().x, value});
  }

  // In units per second.
  Vector2 GetVelocity() const { return velocity; }
  void SetVelocity(Vector2 value) { velocity = value; }
  void StopMovement() { velocity = Vector2(0); }
  bool IsDragging() const { return isDragging; }
  // How far the content is pulled beyond its ends, in the direction of the pull.
  Vector2 GetOvershoot() const;
  // Returns the value with which `pulled` would be raised on release, or 0.
  int GetPulledEnd() const { return pulledEnd; }
  // Moves the content without interrupting a drag or flick, for lists that grow above the visible
  // part.
  void ShiftContent(Vector2 step);
  RectTransform& GetViewport() const { return viewport ? *viewport : GetRect(); }

  void OnPotentialDrag(PointerEvent& event) override;
  void OnBeginDrag(PointerEvent& event) override;
  void OnDrag(PointerEvent& event) override;
  void OnEndDrag(PointerEvent& event) override;
  void OnScroll(PointerEvent& event) override;
  void OnDisabled() override;
  void OnLateUpdate() override;

 protected:
  // Called for all movements by the player, and by SetNormalizedPosition.
  virtual void SetContentPosition(Vector2 position);

 private:
  struct Span {
    float min, max;
  };
  Span GetContentSpan(int axis) const;
  Span GetViewSpan(int axis) const;
  float GetOffset(int axis, float moved) const;
  Vector2 ToViewport(const PointerEvent& event) const;
  void WatchPull();
  void Glide(int axis, float overshoot, float deltaTime, Vector2& position);

  Vector2 velocity{0}, dragStart{0}, contentStart{0}, lastPosition{0};
  bool isDragging = false;
  int pulledEnd = 0;

  BOOST_DESCRIBE_CLASS(ScrollView, (Component),
                       (content, viewport, horizontal, vertical, inertia, elastic, elasticity,
                        decelerationRate, wheelStep, changed, pulled, pullDistance),
                       (), ())
};

}  // namespace racer::engine
