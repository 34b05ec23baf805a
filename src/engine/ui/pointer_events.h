#pragma once

#include <vector>

#include "engine/scene/scene_object.h"

// Touches on interface elements. A component handles an event by implementing its interface; the
// event goes to the touched object or the nearest ancestor that handles it.
namespace racer::engine {

// One finger, or the mouse as finger 0. Positions are pixels from the lower left.
struct PointerEvent {
  int finger = 0;
  Vector2 position{0};
  Vector2 delta{0};          // since the last frame
  Vector2 pressPosition{0};  // where it went down
  Vector2 scroll{0};         // of the wheel, in lines; for OnScroll
  bool isDragging = false;
  Ref<SceneObject> hovered;  // the uppermost element under it
  Ref<SceneObject> pressed;  // whose OnPointerDown or OnPointerClick took the press
  Ref<SceneObject> dragged;  // whose OnDrag gets the movement
};

// A press runs: enter, potential drag, down; then, when it moves far enough, begin drag and drags;
// then up, click, end drag. The pressed element gets its up wherever the finger is by then. The
// click needs the finger to end on the element, and none comes when another one was dragged.
class PointerEnterHandler {
 public:
  virtual ~PointerEnterHandler() = default;
  virtual void OnPointerEnter(PointerEvent& event) = 0;
};
class PointerExitHandler {
 public:
  virtual ~PointerExitHandler() = default;
  virtual void OnPointerExit(PointerEvent& event) = 0;
};
class PointerDownHandler {
 public:
  virtual ~PointerDownHandler() = default;
  virtual void OnPointerDown(PointerEvent& event) = 0;
};
class PointerUpHandler {
 public:
  virtual ~PointerUpHandler() = default;
  virtual void OnPointerUp(PointerEvent& event) = 0;
};
class PointerClickHandler {
 public:
  virtual ~PointerClickHandler() = default;
  virtual void OnPointerClick(PointerEvent& event) = 0;
};
// At the press, before it is known whether a drag follows: a moving list stops here.
class PotentialDragHandler {
 public:
  virtual ~PotentialDragHandler() = default;
  virtual void OnPotentialDrag(PointerEvent& event) = 0;
};
class BeginDragHandler {
 public:
  virtual ~BeginDragHandler() = default;
  virtual void OnBeginDrag(PointerEvent& event) = 0;
};
// Who wants any of the drag events implements this one.
class DragHandler {
 public:
  virtual ~DragHandler() = default;
  virtual void OnDrag(PointerEvent& event) = 0;
};
class EndDragHandler {
 public:
  virtual ~EndDragHandler() = default;
  virtual void OnEndDrag(PointerEvent& event) = 0;
};
class ScrollHandler {
 public:
  virtual ~ScrollHandler() = default;
  virtual void OnScroll(PointerEvent& event) = 0;
};
// The element that was chosen last, such as the text input being typed into.
class SelectHandler {
 public:
  virtual ~SelectHandler() = default;
  virtual void OnSelect() = 0;
  virtual void OnDeselect() = 0;
};

// Hands an event on to all active handlers on the object's ancestors, nearest first, so that a
// button in a list still lets the list scroll:
//   ForwardToAncestors(*this, &DragHandler::OnDrag, event);
template <class Handler>
void ForwardToAncestors(const Component& from, void (Handler::*method)(PointerEvent&),
                        PointerEvent& event);

// Turns all pointer events off and on. Fingers that are down when it goes off are let go without a
// click.
bool IsInterfaceInputOn();
void SetIsInterfaceInputOn(bool value);

// Elements under a point of the screen that catch touches, the uppermost first.
std::vector<SceneObject*> FindTouched(Vector2 screenPoint);
// The uppermost; null when there is none.
SceneObject* FindUppermostTouched(Vector2 screenPoint);
// True when a finger is down and the first one is over the interface; a mouse without a pressed
// button does not count.
bool IsTouchOverInterface();

SceneObject* GetSelectedObject();
void SelectObject(SceneObject* object);  // null selects none

template <class Handler>
void ForwardToAncestors(const Component& from, void (Handler::*method)(PointerEvent&),
                        PointerEvent& event) {
  std::vector<Ref<Component>> handlers;
  for (SceneObject* at = from.GetObject().GetParent(); at; at = at->GetParent()) {
    for (Component* component : at->GetAllComponents()) {
      if (component->IsActiveAndEnabled() && dynamic_cast<Handler*>(component)) {
        handlers.push_back(component);
      }
    }
  }
  for (const Ref<Component>& handler : handlers) {
    if (handler) (dynamic_cast<Handler&>(*handler).*method)(event);
  }
}

}  // namespace racer::engine
