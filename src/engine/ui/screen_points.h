#pragma once

#include <optional>

#include "engine/render/camera.h"
#include "engine/scene/rect_transform.h"

namespace racer::engine {

// Converts between points on the screen (pixels from the lower left) and rectangles of the
// interface.

// Returns the ray through a point on the screen. Without a camera, the screen is centered on the
// world's origin, like a canvas without one.
Ray GetScreenRay(const Camera* camera, Vector2 screenPoint);

// Returns where a ray meets the rectangle's plane, relative to the pivot. Nothing if they are
// parallel or the rectangle has no size.
std::optional<Vector2> IntersectRect(const RectTransform& rect, const Ray& ray);
std::optional<Vector2> ScreenToLocal(const RectTransform& rect, const Camera* camera,
                                     Vector2 screenPoint);
bool IsOnScreenPoint(const RectTransform& rect, const Camera* camera, Vector2 screenPoint);
Vector2 LocalToScreen(const RectTransform& rect, const Camera* camera, Vector2 localPoint);

}  // namespace racer::engine
