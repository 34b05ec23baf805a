#pragma once

#include "engine/camera/camera_blender.h"
#include "engine/scene/transform.h"

namespace racer::race {

// Turns its object to the camera that films the race.
class TowardsCamera : public engine::Component {
 public:
  bool reverse = false;  // it looks the way that the camera looks, as texts and sprites have to
  // Nearer than so many metres it shrinks, and looks no larger than from there.
  float largestAt = 0;

  static constexpr int executionOrder = engine::CameraBlender::executionOrder + 1;
  void OnLateUpdate() override;

 protected:
  // That much is left of its size at so many metres.
  float GetScale(float distance) const {
    return largestAt > 0 ? std::min(distance / largestAt, 1.0f) : 1;
  }

 private:
  BOOST_DESCRIBE_CLASS(TowardsCamera, (Component), (reverse, largestAt), (), ())
};

}  // namespace racer::race
