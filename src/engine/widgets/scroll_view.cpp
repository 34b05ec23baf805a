/*
 * Moves a content rectangle inside a viewport in answer to drags, the wheel and calls from code.
 * Both rectangles are reduced to a minimum and maximum per axis, and GetOffset turns these into
 * the correction that brings the content back over the view; dragging, scrolling and gliding build
 * on it. The pointer handlers move the content at once, whereas OnLateUpdate glides content that
 * is not dragged, measures the speed of a drag for the flick after it, and raises `changed` at
 * most once per frame. OnDrag measures from dragStart and contentStart, so it does nothing until
 * OnBeginDrag has accepted the drag.
 */
#include "engine/widgets/scroll_view.h"

#include "engine/loop/time.h"
#include "engine/ui/canvas.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/screen_points.h"

namespace racer::engine {
namespace {

constexpr float SlowestSpeed = 1;  // units per second; slower content stops

// Returns how far content follows a drag beyond its end: ever less, and never by a whole view.
float RubberDelta(float overStretching, float viewSize) {
  // In a view of 100, a drag 100 too far shows as about 35, and one 1000 too far as about 85.
  const float resistance = 1 - 1 / (std::abs(overStretching) * 0.55f / viewSize + 1);
  return std::copysign(resistance * viewSize, overStretching);
}

}  // namespace

RACER_COMPONENT(ScrollView);

// Spans are relative to the viewport's pivot.
ScrollView::Span ScrollView::GetViewSpan(int axis) const {
  const Rect view = GetViewport().GetLocalRect();
  return axis == 0 ? Span{view.x, view.x + view.width} : Span{view.y, view.y + view.height};
}

ScrollView::Span ScrollView::GetContentSpan(int axis) const {
  const Rect rect = content->GetLocalRect();
  // Position and scale lead into the space of the content's parent, so the content must be a
  // direct child of the viewport for both spans to be comparable. Rotation is not considered.
  const float scale = content->GetLocalScale()[axis], at = content->GetLocalPosition()[axis];
  const float start = axis == 0 ? rect.x : rect.y, size = axis == 0 ? rect.width : rect.height;
  Span span{at + start * scale, at + (start + size) * scale};
  // Content smaller than the view cannot move. It counts as large as the view, extended around its
  // pivot.
  const Span view = GetViewSpan(axis);
  const float missing = (view.max - view.min) - (span.max - span.min);
  if (missing > 0) {
    const float pivot = content->GetPivot()[axis];
    // With a view from -50 to 50 and content from 10 to 50 whose pivot is 1, 60 are missing. All
    // of it goes below, which gives -50 to 50 and thus no offset.
    span.min -= missing * pivot;
    span.max += missing * (1 - pivot);
  }
  return span;
}

// Returns how far the content must still move to cover the view, if it has moved by `moved`.
float ScrollView::GetOffset(int axis, float moved) const {
  const Span view = GetViewSpan(axis), span = GetContentSpan(axis);
  // With a view from 0 to 100 and content from 0 to 300, moving by 20 gives -20 and moving by -250
  // gives 50. Both ends cannot be short at once, because the content span is at least as large as
  // the view. The tolerance turns rounding errors into exactly 0, which callers compare with.
  const float before = view.min - (span.min + moved), after = view.max - (span.max + moved);
  if (before < -0.001f) return before;
  return after > 0.001f ? after : 0;
}

Vector2 ScrollView::GetOvershoot() const {
  return content ? -Vector2(GetOffset(0, 0), GetOffset(1, 0)) : Vector2(0);
}

Vector2 ScrollView::GetNormalizedPosition() const {
  Vector2 position(0);
  if (!content) return position;
  for (int axis = 0; axis < 2; ++axis) {
    const Span view = GetViewSpan(axis), span = GetContentSpan(axis);
    const float hidden = (span.max - span.min) - (view.max - view.min);
    // With a view from 0 to 100 and content from -50 to 250, 200 are hidden and the result is 50 /
    // 200 = 0.25. If nothing is hidden, the content counts as being at the left and top.
    position[axis] = hidden > 0.001f ? (view.min - span.min) / hidden : (axis == 0 ? 0.0f : 1.0f);
  }
  return position;
}

void ScrollView::SetNormalizedPosition(Vector2 value) {
  if (!content) return;
  Vector2 position = content->GetAnchoredPosition();
  for (int axis = 0; axis < 2; ++axis) {
    const Span view = GetViewSpan(axis), span = GetContentSpan(axis);
    const float hidden = (span.max - span.min) - (view.max - view.min);
    // Solves GetNormalizedPosition for the content's minimum and shifts by the difference. Values
    // outside 0 to 1 are not clamped here, and an axis with nothing hidden stays put.
    if (hidden > 0.001f) position[axis] += view.min - value[axis] * hidden - span.min;
  }
  velocity = Vector2(0);
  SetContentPosition(position);
}

void ScrollView::SetContentPosition(Vector2 position) {
  const Vector2 current = content->GetAnchoredPosition();
  // Callers compute both axes; a locked one is dropped here.
  if (!horizontal) position.x = current.x;
  if (!vertical) position.y = current.y;
  if (position != current) content->SetAnchoredPosition(position);
}

void ScrollView::ShiftContent(Vector2 step) {
  if (!content) return;
  content->SetAnchoredPosition(content->GetAnchoredPosition() + step);
  // Moving the drag's origin along keeps the next OnDrag from undoing the shift. Moving
  // lastPosition keeps OnLateUpdate from taking the shift for speed or raising `changed` for it.
  contentStart += step;
  lastPosition += step;
}

Vector2 ScrollView::ToViewport(const PointerEvent& event) const {
  const Canvas* canvas = GetComponentInParent<Canvas>();
  // If the pointer cannot be projected, it counts as being where the drag began, so the content
  // goes back to contentStart.
  return ScreenToLocal(GetViewport(), canvas ? canvas->GetCamera() : nullptr, event.position)
      .value_or(dragStart);
}

void ScrollView::OnPotentialDrag(PointerEvent&) { velocity = Vector2(0); }

void ScrollView::OnBeginDrag(PointerEvent& event) {
  if (!content || !CanvasGroup::IsInteractable(GetObject())) return;
  isDragging = true;
  dragStart = ToViewport(event);
  contentStart = content->GetAnchoredPosition();
}

void ScrollView::OnDrag(PointerEvent& event) {
  if (!isDragging || !content) return;
  // Computed from the start of the drag, not from the last event, so that the resistance below
  // does not add up from event to event.
  Vector2 position = contentStart + ToViewport(event) - dragStart;
  const Vector2 current = content->GetAnchoredPosition();
  for (int axis = 0; axis < 2; ++axis) {
    const float offset = GetOffset(axis, position[axis] - current[axis]);
    // First puts the content exactly at its end, then lets it out again by the damped distance.
    position[axis] += offset;
    const Span view = GetViewSpan(axis);
    if (elastic && offset != 0) position[axis] -= RubberDelta(offset, view.max - view.min);
  }
  SetContentPosition(position);
  WatchPull();
}

// Remembers a pull that went far enough, until the content is back at its end.
void ScrollView::WatchPull() {
  const Vector2 overshoot = GetOvershoot();
  // Positive at the start: content pulled right from the left end, or down from the top, where y
  // is negative.
  const float pull = vertical ? -overshoot.y : overshoot.x;
  // An elastic pull is measured after damping and stays below the view's size, so a pullDistance
  // as large as the view is never reached. Easing back below the distance keeps the pull; only
  // reaching the end or crossing to the other side clears it.
  if (std::abs(pull) > pullDistance) {
    pulledEnd = pull > 0 ? 1 : -1;
  } else if (pull * static_cast<float>(pulledEnd) <= 0) {
    pulledEnd = 0;
  }
}

void ScrollView::OnEndDrag(PointerEvent&) {
  isDragging = false;
  // Cleared before the event, so handlers already get 0 from GetPulledEnd.
  if (const int end = std::exchange(pulledEnd, 0)) pulled.Raise(end);
}

void ScrollView::OnScroll(PointerEvent& event) {
  if (!content || !CanvasGroup::IsInteractable(GetObject())) return;
  // A view that only moves sideways also follows the vertical wheel.
  const Vector2 lines = vertical ? event.scroll : Vector2(event.scroll.y + event.scroll.x, 0);
  Vector2 step(lines.x, -lines.y);
  step *= wheelStep;
  // Stops at the ends even if elastic, so the wheel does not pull content beyond them.
  for (int axis = 0; axis < 2; ++axis) step[axis] += GetOffset(axis, step[axis]);
  velocity = Vector2(0);
  SetContentPosition(content->GetAnchoredPosition() + step);
}

void ScrollView::OnDisabled() {
  isDragging = false;
  pulledEnd = 0;
  velocity = Vector2(0);
}

// Moves content that is not dragged: back from beyond its end, or onward after a flick.
void ScrollView::Glide(int axis, float overshoot, float deltaTime, Vector2& position) {
  if (elastic && overshoot != 0) {
    // Despite its name, `overshoot` is the correction from GetOffset, so the sum is the resting
    // place. The velocity is passed on from frame to frame, which lets a flick run smoothly into
    // the spring.
    position[axis] = SmoothDamp(position[axis], position[axis] + overshoot, velocity[axis],
                                elasticity, deltaTime);
    if (std::abs(velocity[axis]) < SlowestSpeed) velocity[axis] = 0;
  } else if (inertia) {
    // The power makes the slowdown independent of the frame rate: at 0.135, a speed of 1000 is 135
    // after one second, however many frames that took.
    velocity[axis] *= std::pow(decelerationRate, deltaTime);
    if (std::abs(velocity[axis]) < SlowestSpeed) velocity[axis] = 0;
    position[axis] += velocity[axis] * deltaTime;
  } else {
    velocity[axis] = 0;
  }
}

void ScrollView::OnLateUpdate() {
  if (!content) return;
  const float deltaTime = Time::UnscaledDelta();
  const Vector2 offset(GetOffset(0, 0), GetOffset(1, 0));
  if (!isDragging && (offset != Vector2(0) || velocity != Vector2(0))) {
    Vector2 position = content->GetAnchoredPosition();
    for (int axis = 0; axis < 2; ++axis) Glide(axis, offset[axis], deltaTime, position);
    if (!elastic) {
      const Vector2 step = position - content->GetAnchoredPosition();
      // Cuts the step off at the end, where elastic content would run past and spring back.
      for (int axis = 0; axis < 2; ++axis) position[axis] += GetOffset(axis, step[axis]);
    }
    SetContentPosition(position);
  }
  const Vector2 position = content->GetAnchoredPosition();
  if (isDragging && inertia && deltaTime > 0) {
    // Blends the measured speed in gradually, by a fifth in a frame of 0.02 seconds, so that one
    // uneven frame does not decide the flick. It needs the lastPosition of the previous frame,
    // which is replaced only below.
    velocity = Lerp(velocity, (position - lastPosition) / deltaTime, deltaTime * 10);
  }
  if (position == lastPosition) return;
  lastPosition = position;
  changed.Raise(GetNormalizedPosition());
}

}  // namespace racer::engine
