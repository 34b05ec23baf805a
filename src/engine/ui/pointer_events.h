#pragma once

#include <vector>

#include "engine/scene/scene_object.h"

// Pointer events of interface elements. A component handles an event by implementing its interface.
// The event goes to the touched object or the nearest ancestor that handles it.
namespace racer::engine {

// A finger, or the mouse as finger 0. Positions are pixels from the lower left.
struct PointerEvent {
  int finger = 0;
  Vector2 position{0};
  Vector2 delta{0};          // movement since the last frame
  Vector2 pressPosition{0};  // where the finger went down
  Vector2 scroll{0};         // of the mouse wheel, in lines; for OnScroll
  bool isDragging = false;
  Ref<SceneObject> hovered;  // the uppermost element under the finger
  Ref<SceneObject> pressed;  // receives OnPointerUp
  Ref<SceneObject> dragged;  // receives OnDrag
};

// Order of events: enter, potential drag, down; if the finger moves far enough, begin drag, drag;
// then up, click, end drag. The pressed element receives the up event wherever the finger is. It
// receives a click only if the finger is over it and no other element was dragged.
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
// Called when the finger goes down, before it is known whether a drag follows. Lists that are still
// moving stop then.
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
// Components that handle any of the drag events must implement this one.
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
// For elements that can be selected, such as text inputs. Only one element is selected at a time.
class SelectHandler {
 public:
  virtual ~SelectHandler() = default;
  virtual void OnSelect() = 0;
  virtual void OnDeselect() = 0;
};

// Forwards an event to all active handlers on the object's ancestors, nearest first, so that a
// button in a list still lets the list scroll:
//   ForwardToAncestors(*this, &DragHandler::OnDrag, event);
template <class Handler>
void ForwardToAncestors(const Component& from, void (Handler::*method)(PointerEvent&),
                        PointerEvent& event);

// Whether elements receive pointer events. Turning them off releases all fingers without a click.
bool IsInterfaceInputOn();
void SetIsInterfaceInputOn(bool value);

// Returns the elements under a point on the screen that catch touches, uppermost first.
std::vector<SceneObject*> FindTouched(Vector2 screenPoint);
// Returns the uppermost element under the point that catches touches, or null.
SceneObject* FindUppermostTouched(Vector2 screenPoint);
// Whether the first finger on the screen is over the interface. The mouse counts as a finger only
// while a button is pressed.
bool IsTouchOverInterface();

SceneObject* GetSelectedObject();
void SelectObject(SceneObject* object);  // null clears the selection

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
