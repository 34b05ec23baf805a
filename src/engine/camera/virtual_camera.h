#pragma once

#include "engine/data/authored_event.h"
#include "engine/scene/transform.h"

namespace racer::engine {

class Camera;
class TargetGroup;

// A way to look at the scene, which a CameraBlender gives to its camera. It moves its own object:
// with a target to follow and at an offset from it, and turned towards a target to look at. Without
// one or the other it keeps its place or its direction. Dampings are the seconds in which nearly
// all of a distance is made up; 0 is stiff.
class VirtualCamera : public Component {
 public:
  int priority = 0;  // the highest of those that are enabled is live, among equals the newest
  float fieldOfView = 40;

  Ref<Transform> follow;
  Vector3 followOffset{0, 2, -5};
  bool turnsWithTarget = true;  // the offset and its axes turn with the target, else never
  Vector3 positionDamping{1};   // along these axes
  Vector3 angleDamping{0};      // of that turning: pitch, yaw, roll

  Ref<Transform> lookAt;
  Vector3 lookAtOffset{0};  // in the target's space
  float lookAtDamping = 0.5f;
  float groupShare = 0.8f;  // of the picture, filled by a TargetGroup that it looks at
  float groupAspect = 0;    // width by height of the part that it may fill at most; 0: all

  float zoomScale = 1;  // times the field of view
  float tilt = 0;       // degrees that it looks lower than it would

  // A blender begins to turn to this camera.
  AuthoredEvent<> BecameLive;

  // All that are enabled, in the order in which they were.
  static const std::vector<VirtualCamera*>& GetAll();

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  friend class CameraBlender;
  // What a camera shows.
  struct View {
    Vector3 position{0};
    Quaternion rotation{1, 0, 0, 0};
    float fieldOfView = 60, orthographicSize = 5;
  };
  // Moves on by the seconds. What changed while it was disabled it makes up at once.
  View Advance(float seconds, const Camera& camera);
  void Follow(float seconds);
  void LookAt(float seconds);
  void Frame(const TargetGroup& group, const Camera& camera, View& view);

  bool isFresh = true;
  Vector3 followed{0};  // the target's position and turning as far as they are made up
  Quaternion turned{1, 0, 0, 0};

  BOOST_DESCRIBE_CLASS(VirtualCamera, (Component),
                       (priority, fieldOfView, follow, followOffset, turnsWithTarget,
                        positionDamping, angleDamping, lookAt, lookAtOffset, lookAtDamping,
                        groupShare, groupAspect, zoomScale, tilt, BecameLive),
                       (), ())
};

}  // namespace racer::engine
