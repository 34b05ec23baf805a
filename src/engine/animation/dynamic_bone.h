#pragma once

#include <vector>

#include "engine/scene/transform.h"

namespace racer::engine {

// How a chain of joints swings.
struct DynamicBoneSettings {
  float damping = 0.25f;    // 0 swings for ever, 1 comes back without a swing
  float elasticity = 2.5f;  // swings a second
  float stiffness = 0;      // 0 bends up to 45 degrees, 1 not at all
  float inertia = 0.5f;     // how much stays behind when the body changes its way
  float blendWeight = 1;    // how much of it shows
  BOOST_DESCRIBE_CLASS(DynamicBoneSettings, (),
                       (damping, elasticity, stiffness, inertia, blendWeight), (), ())
};

// Lets an ear, a tail or a mane swing when its body starts, stops, turns or lands, of which clips
// know nothing. It bends joints on from the pose that the clip gives them. Athletes bring theirs
// with them, as their species tells.
class DynamicBone : public Component {
 public:
  DynamicBoneSettings outside, inside;  // a race
  Ref<Transform> body;                  // what carries it; no clip moves that
  std::vector<Ref<Transform>> joints;   // from the body outwards …
  std::vector<Vector3> ends;            // … and where each of them ends, seen from itself

  void UseSettings(bool isOutside) { settings = isOutside ? &outside : &inside; }

  void OnEnabled() override;
  void OnDisabled() override;
  void OnLateUpdate() override;

 private:
  struct Link {
    Vector3 way{0}, speed{0};                        // of its end, in the world
    Quaternion pose{1, 0, 0, 0}, shown{0, 0, 0, 0};  // without the swing and with it
  };

  void Swing(float seconds);
  void Bend(std::size_t index);

  const DynamicBoneSettings* settings = &outside;
  std::vector<Link> links;
  Vector3 place{0};  // of the first end, in the body's space
  Vector3 lastPosition{0}, lastSpeed{0};
  int framesHere = 0;  // since it was put where it is

  BOOST_DESCRIBE_CLASS(DynamicBone, (Component), (outside, inside, body, joints, ends), (), ())
};

}  // namespace racer::engine
