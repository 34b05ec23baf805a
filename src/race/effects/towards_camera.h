#pragma once

#include "engine/camera/camera_blender.h"
#include "engine/scene/transform.h"

namespace racer::race {

// Keeps its object turned towards the race camera.
class TowardsCamera : public engine::Component {
 public:
  bool reverse = false;  // looks where the camera looks, as texts and sprites must
  // The distance from the camera, in meters, at which the object looks largest. If it is nearer, it
  // shrinks. 0: it never shrinks.
  float largestAt = 0;

  static constexpr int executionOrder = engine::CameraBlender::executionOrder + 1;
  void OnLateUpdate() override;

 protected:
  // The scale at a distance in meters.
  float GetScale(float distance) const {
    return largestAt > 0 ? std::min(distance / largestAt, 1.0f) : 1;
  }

 private:
  BOOST_DESCRIBE_CLASS(TowardsCamera, (Component), (reverse, largestAt), (), ())
};

}  // namespace racer::race
