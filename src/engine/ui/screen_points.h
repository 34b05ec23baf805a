#pragma once

#include <optional>

#include "engine/render/camera.h"
#include "engine/scene/rect_transform.h"

namespace racer::engine {

// From points of the screen (pixels from the lower left) to rectangles of the interface and back.

// The way of sight through a point of the screen. Without a camera the screen lies around the
// world's origin, as for a canvas without one.
Ray GetScreenRay(const Camera* camera, Vector2 screenPoint);

// Where a line of sight meets the rectangle's plane, seen from its pivot; none when it is seen from
// the edge or has no size.
std::optional<Vector2> MeetRect(const RectTransform& rect, const Ray& ray);
std::optional<Vector2> ScreenToLocal(const RectTransform& rect, const Camera* camera,
                                     Vector2 screenPoint);
bool IsOnScreenPoint(const RectTransform& rect, const Camera* camera, Vector2 screenPoint);
Vector2 LocalToScreen(const RectTransform& rect, const Camera* camera, Vector2 localPoint);

}  // namespace racer::engine
