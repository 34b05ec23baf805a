/*
 * Holds the arithmetic of poses: samples a track at a given time, blends two poses, and turns a
 * pose into a matrix.
 */
#include "engine/animation/clip.h"

#include <algorithm>

namespace racer::engine {

Matrix4 JointPose::GetMatrix() const {
  const glm::mat3 turn = glm::mat3_cast(rotation);
  return Matrix4(Vector4(turn[0] * scale.x, 0), Vector4(turn[1] * scale.y, 0),
                 Vector4(turn[2] * scale.z, 0), Vector4(position, 1));
}

JointPose Mix(const JointPose& from, const JointPose& to, float fraction) {
  // A quaternion and its negative are the same rotation. Flipping one when the dot product is
  // negative makes the blend take the shorter way.
  const Quaternion nearer = glm::dot(from.rotation, to.rotation) < 0 ? -to.rotation : to.rotation;
  return {glm::mix(from.position, to.position, fraction),
          glm::normalize(from.rotation * (1 - fraction) + nearer * fraction),
          glm::mix(from.scale, to.scale, fraction)};
}

Vector4 Track::Sample(float time, ClipStyle style) const {
  // Keys must be sorted by time. Returning early at both ends means that the search below finds a
  // key with another before it, so `from` exists and span is above 0.
  if (time <= keys.front().time) return keys.front().value;
  if (time >= keys.back().time) return keys.back().value;
  const Key& to = *std::lower_bound(keys.begin(), keys.end(), time,
                                    [](const Key& key, float t) { return key.time < t; });
  const Key& from = *(&to - 1);
  const float span = to.time - from.time, u = (time - from.time) / span;
  if (style == ClipStyle::Values) return glm::mix(from.value, to.value, u);
  // A cubic Hermite curve. Slopes are per second but u runs from 0 to 1, hence the factor span.
  const float u2 = u * u, u3 = u2 * u;
  return (2 * u3 - 3 * u2 + 1) * from.value + (u3 - 2 * u2 + u) * span * from.slope +
         (3 * u2 - 2 * u3) * to.value + (u3 - u2) * span * to.slope;
}

const AnimationState* AnimationSet::Find(StateKey state) const {
  const auto found =
      std::ranges::find_if(states, [&](const AnimationState& s) { return s.key == state; });
  return found == states.end() ? nullptr : &*found;
}

}  // namespace racer::engine
