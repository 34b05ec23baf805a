/*
 * Converts screen points to local points by casting a ray onto the rectangle's plane, and goes
 * back by projecting. The branches without a camera in GetScreenRay and LocalToScreen are
 * inverses, so a change to one needs the same change in the other.
 */
#include "engine/ui/screen_points.h"

#include "engine/loop/engine.h"
#include "engine/ui/canvas.h"

namespace racer::engine {

Ray GetScreenRay(const Camera* camera, Vector2 screenPoint) {
  if (camera) return camera->ScreenToRay(screenPoint);
  const Vector2 pixels = Engine::Instance().GetHost().GetScreenSize();
  // On a screen 1920 pixels wide, pixel 1440 gives 0.75 - 0.5, a quarter of the canvas width right
  // of the center.
  const Vector2 place = (screenPoint / pixels - 0.5f) * Canvas::GetScreenSize();
  return {Vector3(place * Canvas::DefaultScale, -Canvas::Distance), {0, 0, 1}};
}

std::optional<Vector2> IntersectRect(const RectTransform& rect, const Ray& ray) {
  const Matrix4& matrix = rect.GetMatrix();
  const Vector3 x(matrix[0]), y(matrix[1]), origin(matrix[3]);
  const Vector3 normal = glm::cross(x, y);
  const float slope = glm::dot(normal, ray.direction);
  // The normal is not normalized and shrinks with the square of the rectangle's scale, so a larger
  // limit would reject small canvases.
  if (std::abs(slope) < 1e-12f) return std::nullopt;
  const Vector3 met = ray.At(glm::dot(normal, origin - ray.origin) / slope) - origin;
  // The axes are not always at right angles, because rotated children of stretched parents are
  // skewed.
  const float xx = glm::dot(x, x), xy = glm::dot(x, y), yy = glm::dot(y, y);
  // Solves met = a * x + b * y. With x = (2, 0), y = (1, 1) and met = (3, 1), the area is 4 * 2 -
  // 2 * 2 = 4 and both results are 1.
  const float area = xx * yy - xy * xy;
  const float alongX = glm::dot(met, x), alongY = glm::dot(met, y);
  return Vector2(alongX * yy - alongY * xy, alongY * xx - alongX * xy) / area;
}

std::optional<Vector2> ScreenToLocal(const RectTransform& rect, const Camera* camera,
                                     Vector2 screenPoint) {
  return IntersectRect(rect, GetScreenRay(camera, screenPoint));
}

bool IsOnScreenPoint(const RectTransform& rect, const Camera* camera, Vector2 screenPoint) {
  const std::optional<Vector2> point = ScreenToLocal(rect, camera, screenPoint);
  return point && rect.GetLocalRect().Contains(*point);
}

Vector2 LocalToScreen(const RectTransform& rect, const Camera* camera, Vector2 localPoint) {
  const Vector3 world = rect.ToWorld(Vector3(localPoint, 0));
  if (camera) return Vector2(camera->WorldToScreen(world));
  const Vector2 pixels = Engine::Instance().GetHost().GetScreenSize();
  return (Vector2(world) / Canvas::DefaultScale / Canvas::GetScreenSize() + 0.5f) * pixels;
}

}  // namespace racer::engine
