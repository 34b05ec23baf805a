/*
 * Turns touches and scrolling into events for interface objects. PointerSystem keeps a Finger from
 * press to release, and Follow leads its touches through Press, Move and Release. The press picks
 * the objects for the click, the drag and the up event, while the hovered object follows the
 * finger. FindHandler looks for a receiver from the touched object upwards, and Send calls its
 * handlers. The functions at the end give other code access to the selection, the input switch and
 * the touch search.
 */
#include "engine/ui/pointer_events.h"

#include "engine/base/cached_cast.h"
#include "engine/base/failure.h"
#include "engine/input/input.h"
#include "engine/loop/engine.h"
#include "engine/ui/canvas.h"
#include "engine/ui/canvas_content.h"
#include "engine/ui/screen_points.h"

namespace racer::engine {
namespace {

// How far a finger must move to start a drag, in canvas units.
constexpr float DragThreshold = 10;

// Inactive handlers don't count, so FindHandler goes on to the parent.
template <class Handler>
bool Handles(const SceneObject& object) {
  const auto& components = object.GetAllComponents();
  return std::ranges::any_of(components, [](Component* component) {
    return component->IsActiveAndEnabled() && CachedCast<Handler>(component);
  });
}

// Returns the object itself or its nearest ancestor that handles such events.
template <class Handler>
SceneObject* FindHandler(SceneObject* object) {
  while (object && !Handles<Handler>(*object)) object = object->GetParent();
  return object;
}

// Calls all active handlers on the object. Any of them may destroy the others, or the object.
template <class Handler, class... Args>
void Send(const Ref<SceneObject>& object, void (Handler::*method)(Args...),
          std::type_identity_t<Args>... args) {
  if (!object) return;
  const auto& components = object->GetAllComponents();
  // Iterates over a copy, because a handler may change the component list. The references reveal
  // destroyed components, and the test for active ones is repeated since an earlier handler may
  // have disabled a later one.
  for (const auto& component : std::vector<Ref<Component>>(components.begin(), components.end())) {
    if (!component || !component->IsActiveAndEnabled()) continue;
    if (auto* handler = CachedCast<Handler>(component.Get())) {
      Guard("pointer event", [&] { (handler->*method)(args...); });
    }
  }
}

// A finger from its press to its release.
struct Finger {
  PointerEvent event;
  Ref<SceneObject> clicked;               // receives the click, if one follows
  std::vector<Ref<SceneObject>> entered;  // the hovered element and its ancestors
};

class PointerSystem : public SystemOf<PointerSystem> {
 public:
  void OnPhase(Phase) override {
    // While input is off, fingers are released without a click, so no object stays pressed,
    // dragged or hovered. A finger that is still down when input returns is ignored until its next
    // press.
    if (!isOn) {
      for (Finger& finger : fingers) Release(finger, false);
      fingers.clear();
      return;
    }
    for (const Touch& touch : Input::GetTouches()) Follow(touch);
    if (Input::GetScroll() != Vector2(0)) Scroll();
  }

  void Select(SceneObject* object) {
    if (selected == object) return;
    // Changes the selection before the event, so OnDeselect already sees the new object and may
    // call Select itself.
    const Ref<SceneObject> earlier = std::exchange(selected, object);
    Send(earlier, &SelectHandler::OnDeselect);
    // OnDeselect may have selected another object.
    if (selected == object) Send(selected, &SelectHandler::OnSelect);
  }

  bool isOn = true;
  Ref<SceneObject> selected;

 private:
  void Follow(const Touch& touch) {
    const auto finger = std::ranges::find_if(
        fingers, [&](const Finger& f) { return f.event.finger == touch.finger; });
    if (touch.phase == TouchPhase::Began) {
      if (finger != fingers.end()) fingers.erase(finger);
      Press(fingers.emplace_back(), touch);
    } else if (finger != fingers.end()) {
      // Also runs for the last touch, so that Release judges the click by the final position.
      Move(*finger, touch);
      // Relies on the order of TouchPhase: Ended and later phases finish the finger, but only
      // Ended allows a click.
      if (touch.phase < TouchPhase::Ended) return;
      Release(*finger, touch.phase == TouchPhase::Ended);
      fingers.erase(finger);
    }
  }

  void Press(Finger& finger, const Touch& touch) {
    PointerEvent& event = finger.event;
    event.finger = touch.finger;
    event.position = event.pressPosition = touch.position;
    Hover(finger);
    SceneObject* touched = event.hovered.Get();
    // A press outside the selected object clears the selection. A press inside keeps it, but
    // doesn't select anything by itself.
    if (selected != FindHandler<SelectHandler>(touched)) Select(nullptr);
    event.dragged = FindHandler<DragHandler>(touched);
    finger.clicked = FindHandler<PointerClickHandler>(touched);
    event.pressed = FindHandler<PointerDownHandler>(touched);
    // An object that handles only clicks still counts as pressed, and so does its up event.
    if (!event.pressed) event.pressed = finger.clicked;
    Send(event.dragged, &PotentialDragHandler::OnPotentialDrag, event);
    Send(event.pressed, &PointerDownHandler::OnPointerDown, event);
  }

  void Move(Finger& finger, const Touch& touch) {
    PointerEvent& event = finger.event;
    event.position = touch.position;
    event.delta = touch.delta;
    Hover(finger);
    if (!event.dragged) return;
    if (!event.isDragging) {
      // Measures from the press position, so slow movements add up to a drag too.
      if (glm::distance(event.position, event.pressPosition) <= GetDragThreshold()) return;
      event.isDragging = true;
      Send(event.dragged, &BeginDragHandler::OnBeginDrag, event);
      LeavePressed(finger);
    }
    if (event.delta != Vector2(0)) Send(event.dragged, &DragHandler::OnDrag, event);
  }

  // Called when a drag begins. If another element is dragged, the pressed element receives its up
  // event now, and no click.
  void LeavePressed(Finger& finger) {
    PointerEvent& event = finger.event;
    // The click survives a drag only if the same object receives both.
    if (finger.clicked != event.dragged) finger.clicked = nullptr;
    if (event.pressed == event.dragged) return;
    Send(event.pressed, &PointerUpHandler::OnPointerUp, event);
    // Keeps Release from sending a second up event.
    event.pressed = nullptr;
  }

  void Release(Finger& finger, bool canClick) {
    PointerEvent& event = finger.event;
    Send(event.pressed, &PointerUpHandler::OnPointerUp, event);
    // The finger must still be over the object that was to be clicked, or over a descendant that
    // leads to the same handler.
    if (canClick && finger.clicked &&
        finger.clicked == FindHandler<PointerClickHandler>(event.hovered.Get())) {
      Send(finger.clicked, &PointerClickHandler::OnPointerClick, event);
    }
    event.pressed = nullptr;
    if (event.isDragging) Send(event.dragged, &EndDragHandler::OnEndDrag, event);
    event.isDragging = false;
    // Sends exit events to everything still entered, after the up, click and end events.
    Enter(finger, nullptr);
  }

  void Hover(Finger& finger) { Enter(finger, FindUppermostTouched(finger.event.position)); }

  // An element counts as entered while the finger is over it or any of its descendants.
  void Enter(Finger& finger, SceneObject* hovered) {
    PointerEvent& event = finger.event;
    // If the hovered object was destroyed, its reference equals null as well. Its ancestors may
    // still be in the entered list and need their exit events, so null counts as unchanged only
    // when that list is empty.
    if (event.hovered == hovered && (hovered || finger.entered.empty())) return;
    event.hovered = hovered;
    std::vector<Ref<SceneObject>> now;
    for (SceneObject* at = hovered; at; at = at->GetParent()) now.push_back(at);
    // Stored before events are sent. Objects in both lists get none: when a finger moves between
    // two buttons of a panel, the panel is neither left nor entered.
    const auto before = std::exchange(finger.entered, now);
    for (const auto& object : before) {
      if (std::ranges::find(now, object) == now.end()) {
        Send(object, &PointerExitHandler::OnPointerExit, event);
      }
    }
    for (const auto& object : now) {
      if (std::ranges::find(before, object) == before.end()) {
        Send(object, &PointerEnterHandler::OnPointerEnter, event);
      }
    }
  }

  void Scroll() {
    PointerEvent event;
    event.position = Input::GetPosition();
    event.scroll = Input::GetScroll();
    event.hovered = FindUppermostTouched(event.position);
    Send<ScrollHandler>(FindHandler<ScrollHandler>(event.hovered.Get()), &ScrollHandler::OnScroll,
                        event);
  }

  static float GetDragThreshold() {
    // Converts canvas units to those of touch positions. With a screen width of 2000 and a canvas
    // width of 1000, the threshold is 20.
    return DragThreshold * Engine::Instance().GetHost().GetScreenSize().x /
           Canvas::GetScreenSize().x;
  }

  std::vector<Finger> fingers;
};
RACER_SYSTEM(PointerSystem, Phase::Pointer);

}  // namespace

bool IsInterfaceInputOn() { return PointerSystem::Instance().isOn; }
// Fingers aren't released here, but the next time PointerSystem runs.
void SetIsInterfaceInputOn(bool value) { PointerSystem::Instance().isOn = value; }

std::vector<SceneObject*> FindTouched(Vector2 screenPoint) {
  std::vector<SceneObject*> found;
  // Goes through the canvases from last to first, so objects of later canvases come first and
  // FindUppermostTouched can take the front.
  const std::vector<Canvas*>& canvases = Canvas::GetAll();
  for (auto canvas = canvases.rbegin(); canvas != canvases.rend(); ++canvas) {
    (*canvas)->GetContent().FindTouched(GetScreenRay((*canvas)->GetCamera(), screenPoint), found);
  }
  return found;
}

SceneObject* FindUppermostTouched(Vector2 screenPoint) {
  const std::vector<SceneObject*> found = FindTouched(screenPoint);
  return found.empty() ? nullptr : found.front();
}

bool IsTouchOverInterface() {
  const std::vector<Touch>& touches = Input::GetTouches();
  // Only the first touch counts, and the answer is no while input is off.
  return IsInterfaceInputOn() && !touches.empty() && FindUppermostTouched(touches[0].position);
}

SceneObject* GetSelectedObject() { return PointerSystem::Instance().selected.Get(); }
void SelectObject(SceneObject* object) { PointerSystem::Instance().Select(object); }

}  // namespace racer::engine
