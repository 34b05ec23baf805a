#pragma once

#include "engine/scene/transform.h"

namespace racer::engine {

struct GroupTarget {
  Ref<Transform> target;
  float weight = 1;  // how much the target counts for the group's center
  float radius = 0;  // space to keep in view around the target
  BOOST_DESCRIBE_CLASS(GroupTarget, (), (target, weight, radius), (), ())
};

// Keeps its object at the center of several targets. A virtual camera whose `lookAt` is this object
// keeps all targets in view.
class TargetGroup : public Component {
 public:
  std::vector<GroupTarget> targets;

  // Moves the object to the center now. Called by the virtual cameras that look at it.
  void Refresh();

 private:
  BOOST_DESCRIBE_CLASS(TargetGroup, (Component), (targets), (), ())
};

}  // namespace racer::engine
