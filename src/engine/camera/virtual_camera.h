#pragma once

#include "engine/data/template_event.h"
#include "engine/scene/transform.h"

namespace racer::engine {

class Camera;
class TargetGroup;

// A view of the scene that a CameraBlender can show. Moves its own object: keeps an offset to the
// `follow` target and turns toward the `lookAt` target. Without `follow` or `lookAt`, its position
// or rotation does not change. Damping values are the seconds in which the camera covers 99% of a
// distance; 0 means no delay.
class VirtualCamera : public Component {
 public:
  // The enabled camera with the highest priority is live. If several have the same priority, it is
  // the camera that was enabled last.
  int priority = 0;
  float fieldOfView = 40;

  Ref<Transform> follow;
  Vector3 followOffset{0, 2, -5};
  bool turnsWithTarget = true;  // whether the offset and its axes turn with the target
  Vector3 positionDamping{1};   // along the axes of the offset
  Vector3 angleDamping{0};      // when turning with the target: pitch, yaw, roll

  Ref<Transform> lookAt;
  Vector3 lookAtOffset{0};  // in the target's space
  float lookAtDamping = 0.5f;
  float groupShare = 0.8f;  // share of the view that a TargetGroup in `lookAt` fills
  float groupAspect = 0;    // frames the group as if wider views had this aspect ratio; 0: no limit

  float zoomScale = 1;  // multiplies the field of view
  float tilt = 0;       // degrees added to the downward pitch

  // Raised when a CameraBlender starts to show this camera.
  TemplateEvent<> BecameLive;

  // All enabled virtual cameras, in the order in which they were enabled.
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
  // Advances by `seconds` and returns the view. The first call after enabling skips the damping.
  View Advance(float seconds, const Camera& camera);
  void Follow(float seconds);
  void LookAt(float seconds);
  void Frame(const TargetGroup& group, const Camera& camera, View& view);

  bool isFresh = true;
  // The damped position and rotation of the `follow` target.
  Vector3 followed{0};
  Quaternion turned{1, 0, 0, 0};

  BOOST_DESCRIBE_CLASS(VirtualCamera, (Component),
                       (priority, fieldOfView, follow, followOffset, turnsWithTarget,
                        positionDamping, angleDamping, lookAt, lookAtOffset, lookAtDamping,
                        groupShare, groupAspect, zoomScale, tilt, BecameLive),
                       (), ())
};

}  // namespace racer::engine
