/*
 * Turns object names into screen points by asking the engine what a touch there would hit. The
 * public FindTouchPoint and FindButtons walk the active objects of the scene through VisitAll; for
 * a match, the overload for objects chooses between the interface test with a RectTransform and
 * the 3D test with a BoxCollider. Both tests try five points and return the first that reaches the
 * object, so a result holds just for the current state of the scene.
 */
#include "app/touch_points.h"

#include "engine/loop/engine.h"
#include "engine/physics/collider.h"
#include "engine/physics/queries.h"
#include "engine/scene/scene.h"
#include "engine/ui/canvas.h"
#include "engine/ui/pointer_events.h"
#include "engine/ui/screen_points.h"

namespace racer::app {

using namespace engine;

namespace {

bool IsOnScreen(Vector2 point) {
  const Vector2 size = Engine::Instance().GetHost().GetScreenSize();
  return point.x >= 0 && point.y >= 0 && point.x < size.x && point.y < size.y;
}

// Whether a touch on `touched` counts for `object`. It counts for the touched object, its parents,
// and all parts of the same button.
bool IsTouchedBy(const SceneObject& object, const SceneObject& touched) {
  if (touched.IsDescendantOf(object)) return true;
  // Climbs to the nearest object that handles clicks. A touch on a button's icon thus counts for
  // its label too, since both lie below the same handler.
  const SceneObject* button = &touched;
  while (button && !button->GetComponent<PointerClickHandler>()) button = button->GetParent();
  return button && object.IsDescendantOf(*button);
}

// Returns the element's center, or a point near a corner if something covers the center.
std::optional<Vector2> FindTouchPoint(const RectTransform& rect) {
  const Canvas* const canvas = rect.GetComponentInParent<Canvas>();
  if (!canvas) return std::nullopt;
  const Rect area = rect.GetLocalRect();
  for (const Vector2& part :
       {Vector2(0.5f), {0.1f, 0.1f}, {0.9f, 0.1f}, {0.1f, 0.9f}, {0.9f, 0.9f}}) {
    // The parts are fractions of the area: with x = -50 and width 100, 0.1 gives -40 and 0.9 gives
    // 40.
    const Vector2 point{area.x + part.x * area.width, area.y + part.y * area.height};
    const Vector2 place = LocalToScreen(rect, canvas->GetRootCanvas().GetCamera(), point);
    const SceneObject* const touched = IsOnScreen(place) ? FindUppermostTouched(place) : nullptr;
    if (touched && IsTouchedBy(rect.GetObject(), *touched)) return place;
  }
  return std::nullopt;
}

bool IsHit(const BoxCollider& thing, const Ray& ray) {
  RayHit hit;
  // The ray tests the object's own layer alone, so colliders in other layers do not count as
  // cover.
  return Raycast(ray, hit, Unlimited, 1u << thing.GetObject().GetLayer()) && hit.collider == &thing;
}

// Returns the center of an object in the 3D scene, or a point beside it if another object or the
// interface covers the center.
std::optional<Vector2> FindTouchPoint(const BoxCollider& thing) {
  for (const Camera* camera : Camera::GetAll()) {
    if (camera->isOrthographic || camera->target) continue;
    for (const Vector3& part :
         {Vector3(0), {0, 0.4f, 0}, {-0.4f, 0, 0}, {0.4f, 0, 0}, {0, -0.4f, 0}}) {
      const Vector3 place = camera->WorldToScreen(
          thing.GetTransform().ToWorld(thing.GetCenter() + part * thing.GetSize()));
      // A point behind the camera can also project onto the screen, hence the test of z. The
      // interface lies above the scene, so a point where it takes the touch is rejected.
      if (place.z > 0 && IsOnScreen(place) && !FindUppermostTouched(place) &&
          IsHit(thing, camera->ScreenToRay(Vector2(place)))) {
        return Vector2(place);
      }
    }
  }
  return std::nullopt;
}

std::optional<Vector2> FindTouchPoint(const SceneObject& object) {
  if (const RectTransform* rect = object.GetRect()) return FindTouchPoint(*rect);
  const auto* const thing = object.GetComponent<BoxCollider>();
  return thing ? FindTouchPoint(*thing) : std::nullopt;
}

// Returns the name in the template, without the suffix of copies.
std::string_view GetOwnName(const SceneObject& object) {
  return std::string_view(object.GetName()).substr(0, object.GetName().find("(Clone)"));
}

bool IsBelow(const SceneObject& object, std::string_view ancestor) {
  // Starts at the parent, so an object is not below itself: "shop/shop" needs two nested objects.
  for (const SceneObject* at = object.GetParent(); at; at = at->GetParent()) {
    if (GetOwnName(*at) == ancestor) return true;
  }
  return false;
}

// Visits parents before their children, until the visitor returns true.
template <class Visitor>
bool Visit(const SceneObject& object, const Visitor& visitor) {
  // An inactive object ends the walk into its subtree, but not the walk over its siblings.
  if (!object.IsActiveInHierarchy()) return false;
  if (visitor(object)) return true;
  return std::ranges::any_of(object.GetChildren(),
                             [&](const SceneObject* child) { return Visit(*child, visitor); });
}
template <class Visitor>
void VisitAll(const Visitor& visitor) {
  for (const SceneObject* root : Scene::Instance().GetRoots()) {
    if (Visit(*root, visitor)) return;
  }
}

}  // namespace

std::optional<Vector2> FindTouchPoint(std::string_view name) {
  const std::size_t slash = name.find('/');
  const std::string_view ancestor = slash == name.npos ? "" : name.substr(0, slash);
  const std::string_view own = slash == name.npos ? name : name.substr(slash + 1);
  std::optional<Vector2> place;
  VisitAll([&](const SceneObject& object) {
    if (GetOwnName(object) != own || (!ancestor.empty() && !IsBelow(object, ancestor)))
      return false;
    // A match that is covered or off the screen does not end the search; the next object of that
    // name gets its turn.
    place = FindTouchPoint(object);
    return place.has_value();
  });
  return place;
}

std::vector<Button> FindButtons() {
  std::vector<Button> buttons;
  VisitAll([&](const SceneObject& object) {
    if (!object.GetComponent<PointerClickHandler>()) return false;
    if (const std::optional<Vector2> place = FindTouchPoint(object)) {
      const SceneObject* const parent = object.GetParent();
      buttons.push_back(
          {fmt::format("{}/{}", parent ? GetOwnName(*parent) : "", GetOwnName(object)), *place,
           &object});
    }
    // Returning false keeps the walk going, so buttons inside other buttons are found as well.
    return false;
  });
  return buttons;
}

}  // namespace racer::app
