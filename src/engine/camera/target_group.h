#pragma once

#include "engine/scene/transform.h"

namespace racer::engine {

struct GroupTarget {
  Ref<Transform> target;
  float weight = 1;  // how much it draws the middle towards itself
  float radius = 0;  // how much room it needs about its point
  BOOST_DESCRIBE_CLASS(GroupTarget, (), (target, weight, radius), (), ())
};

// Stands for several objects at once: its own object is kept in their middle. A virtual camera that
// looks at it keeps all of them in the picture.
class TargetGroup : public Component {
 public:
  std::vector<GroupTarget> targets;

  // Moves to the middle now; cameras do it by themselves.
  void Refresh();

 private:
  BOOST_DESCRIBE_CLASS(TargetGroup, (Component), (targets), (), ())
};

}  // namespace racer::engine
