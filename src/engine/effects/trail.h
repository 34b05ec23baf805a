#pragma once

#include <vector>

#include "engine/effects/world_graphic.h"

namespace racer::engine {

// A ribbon that the object draws behind itself. It faces the camera, or lies flat in the object's
// own x direction.
class Trail : public WorldGraphic {
 public:
  float time = 0.5f;  // seconds until a piece is gone
  float width = 0.3f, endWidth = 0;
  Color color, endColor{1, 1, 1, 0};
  bool isFlat = false;
  bool isEmitting = true;
  // Forgets what is drawn: after a jump to another place.
  void Clear() { points.clear(); }

  static constexpr int executionOrder = 1000;  // after all that moves objects late
  void OnEnabled() override;
  void OnLateUpdate() override;

 protected:
  void Draw(const Camera& camera, GraphicMesh& mesh) override;
  Matrix4 GetMeshMatrix() const override { return Matrix4(1); }

 private:
  struct Point {
    Vector3 position, side;
    float age;
  };
  Point MakePoint() const;

  std::vector<Point> points;  // the oldest first

  BOOST_DESCRIBE_CLASS(Trail, (WorldGraphic),
                       (time, width, endWidth, color, endColor, isFlat, isEmitting), (), ())
};

}  // namespace racer::engine
