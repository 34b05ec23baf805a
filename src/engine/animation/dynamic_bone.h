#pragma once

#include <vector>

#include "engine/scene/transform.h"

namespace racer::engine {

// How a chain of joints swings.
struct DynamicBoneSettings {
  float damping = 0.25f;    // 0 swings forever, 1 returns without overshooting
  float elasticity = 2.5f;  // swings per second
  float stiffness = 0;      // 0 bends up to 45 degrees, 1 not at all
  float inertia = 0.5f;     // how much it lags behind when the body changes its speed
  float blendWeight = 1;    // how much of the swing is shown
  BOOST_DESCRIBE_CLASS(DynamicBoneSettings, (),
                       (damping, elasticity, stiffness, inertia, blendWeight), (), ())
};

// Makes an ear, a tail or a mane swing when the body starts, stops, turns or lands. Adds the swing
// to the pose of the current clip. Athletes add the dynamic bones that their species defines.
class DynamicBone : public Component {
 public:
  DynamicBoneSettings outside, inside;  // used outside and inside a race
  Ref<Transform> body;                  // carries the chain; not moved by clips
  std::vector<Ref<Transform>> joints;   // from the body outward
  std::vector<Vector3> ends;            // end of each joint, in the joint's space

  void SetIsOutsideRace(bool isOutside) { settings = isOutside ? &outside : &inside; }

  void OnEnabled() override;
  void OnDisabled() override;
  void OnLateUpdate() override;

 private:
  struct Link {
    // Displacement and speed of the joint's end, in world space.
    Vector3 way{0}, speed{0};
    Quaternion pose{1, 0, 0, 0}, shown{0, 0, 0, 0};  // rotation without and with the swing
  };

  void Swing(float seconds);
  void Bend(std::size_t index);

  const DynamicBoneSettings* settings = &outside;
  std::vector<Link> links;
  Vector3 place{0};  // rest position of the first joint's end, in the body's space
  Vector3 lastPosition{0}, lastSpeed{0};
  int framesSinceTeleport = 0;  // enabling the component counts as a teleport

  BOOST_DESCRIBE_CLASS(DynamicBone, (Component), (outside, inside, body, joints, ends), (), ())
};

}  // namespace racer::engine
