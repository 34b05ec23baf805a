#pragma once

#include "engine/data/authored_event.h"
#include "engine/scene/rect_transform.h"
#include "engine/ui/pointer_events.h"

namespace racer::engine {

// A window on a larger content that players drag and throw. The content runs on after a throw,
// gives way elastically at its ends and comes back. Positions along the content are told as
// fractions: 0 at the left and at the bottom, 1 at the right and at the top.
class ScrollView : public Component,
                   public PotentialDragHandler,
                   public BeginDragHandler,
                   public DragHandler,
                   public EndDragHandler,
                   public ScrollHandler {
 public:
  Ref<RectTransform> content;
  Ref<RectTransform> viewport;  // the own rectangle when left out
  bool horizontal = false, vertical = true;
  bool inertia = true;
  bool elastic = true;              // else it stops hard at its ends
  float elasticity = 0.1f;          // seconds in which it comes back
  float decelerationRate = 0.135f;  // part of its speed that a throw keeps for a second
  float wheelStep = 120;            // units a line of the mouse wheel
  AuthoredEvent<Vector2> changed;   // the position as fractions
  // Let go after a pull far beyond an end, which asks for more there: 1 at the start (left, top),
  // -1 at the end.
  AuthoredEvent<int> pulled;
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

  // Units a second.
  Vector2 GetVelocity() const { return velocity; }
  void SetVelocity(Vector2 value) { velocity = value; }
  void StopMovement() { velocity = Vector2(0); }
  bool IsDragging() const { return isDragging; }
  // How far the content was pulled away from its ends, in the direction of the pull.
  Vector2 GetOvershoot() const;
  // Which end would be told as pulled if the finger let go now; 0: none.
  int GetPulledEnd() const { return pulledEnd; }
  // Moves the content without a movement being seen: for lists that grow above what is visible.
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
  // Every movement of the content goes through here.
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
