#pragma once

#include "engine/scene/transform.h"

namespace racer::race {

// Turns its object to the camera that films the race.
class TowardsCamera : public engine::Component {
 public:
  bool reverse = false;  // it looks the way that the camera looks, as texts and sprites have to

  static constexpr int executionOrder = 500;  // after all that moves cameras and athletes late
  void OnLateUpdate() override;

 private:
  BOOST_DESCRIBE_CLASS(TowardsCamera, (Component), (reverse), (), ())
};

}  // namespace racer::race
