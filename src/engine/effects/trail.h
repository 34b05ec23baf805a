#pragma once

#include <vector>

#include "engine/effects/world_graphic.h"

namespace racer::engine {

// A ribbon that the object leaves behind. It faces the camera or, if isFlat, its width lies along
// the object's own x axis.
class Trail : public WorldGraphic {
 public:
  float time = 0.5f;  // seconds until a piece disappears
  float width = 0.3f, endWidth = 0;
  Color color, endColor{1, 1, 1, 0};
  bool isFlat = false;
  bool isEmitting = true;
  // Removes the ribbon, for instance after the object was teleported.
  void Clear() { points.clear(); }

  static constexpr int executionOrder = 1000;  // after the late hooks that move objects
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

  std::vector<Point> points;  // oldest first

  BOOST_DESCRIBE_CLASS(Trail, (WorldGraphic),
                       (time, width, endWidth, color, endColor, isFlat, isEmitting), (), ())
};

}  // namespace racer::engine
