#pragma once

#include "engine/scene/rect_transform.h"

namespace racer::engine {

// Clips everything below its object to the rectangle, both for drawing and for touches.
class Mask : public Component {
 public:
  // Corner radius. Half of the rectangle or more makes it round.
  float radius = 0;

  float GetRoundness() const;  // the radius, limited to the rectangle
  bool Contains(Vector2 localPoint) const;

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  BOOST_DESCRIBE_CLASS(Mask, (Component), (radius), (), ())
};

}  // namespace racer::engine
