#pragma once

#include "engine/scene/rect_transform.h"

namespace racer::engine {

// Cuts off everything below its object that lies outside the rectangle, for eyes and touches.
class Mask : public Component {
 public:
  // Of the corners; more than half the rectangle makes it round.
  float radius = 0;

  float GetRoundness() const;  // the radius that fits
  bool Contains(Vector2 localPoint) const;

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  BOOST_DESCRIBE_CLASS(Mask, (Component), (radius), (), ())
};

}  // namespace racer::engine
