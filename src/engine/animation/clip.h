#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/object.h"
#include "engine/math/math.h"

namespace racer::engine {

// The hash of a state's name, so that the running game compares no strings. Names convert
// implicitly: animator.SetTrigger("Run").
struct StateKey {
  constexpr StateKey() = default;
  constexpr explicit StateKey(int value) : value(value) {}
  constexpr StateKey(const char* name) : StateKey(std::string_view(name)) {}
  constexpr StateKey(std::string_view name) {
    std::uint32_t hash = 2166136261u;
    for (const char letter : name) hash = (hash ^ static_cast<unsigned char>(letter)) * 16777619u;
    value = static_cast<int>(hash);
  }
  StateKey(const std::string& name) : StateKey(std::string_view(name)) {}
  friend constexpr bool operator==(StateKey a, StateKey b) = default;

  int value = 0;
};

// A joint's position, rotation and scale relative to its parent.
struct JointPose {
  Vector3 position{0};
  Quaternion rotation{1, 0, 0, 0};
  Vector3 scale{1};

  Matrix4 GetMatrix() const;
};
JointPose Mix(const JointPose& from, const JointPose& to, float fraction);

enum class ClipStyle {
  Values,  // interpolates linearly; values replace the rest pose, rotations are in degrees
  Offsets  // smooth curves; values are offsets from the rest pose
};
enum class TrackKind : std::uint8_t { Position, Rotation, Scale };

// One value of a joint over time: a vector or, for rotations in the style Offsets, a quaternion in
// the order x, y, z, w.
struct Track {
  struct Key {
    float time;
    Vector4 value, slope;
  };
  int joint = 0;  // index into the set's joints
  TrackKind kind = TrackKind::Position;
  std::vector<Key> keys;  // at least one

  Vector4 Sample(float time, ClipStyle style) const;
};

struct ClipEvent {
  float time;
  std::string name;
};

struct Clip {
  float length = 0;  // seconds
  bool loops = false;
  ClipStyle style = ClipStyle::Values;
  std::vector<Track> tracks;
  std::vector<ClipEvent> events;  // sorted by time
};

struct AnimationState {
  std::string name;
  StateKey key;
  std::shared_ptr<const Clip> clip;
  StateKey next;      // starts when the clip ends; if empty, the last pose stays
  float mixTime = 0;  // seconds to blend in from another state
  // If both the old and the new state have this set, the new clip starts at the fraction that the
  // old clip has reached.
  bool keepsProgress = false;
};

// The joints and states of a kind of model, shared by all its animators. Exists until it is passed
// to Destroy.
class AnimationSet : public Object {
 public:
  struct Joint {
    std::string name;
    JointPose rest;
  };

  AnimationSet(std::vector<Joint> joints, std::vector<AnimationState> states)
      : joints(std::move(joints)), states(std::move(states)) {}

  const std::vector<Joint>& GetJoints() const { return joints; }
  const std::vector<AnimationState>& GetStates() const { return states; }
  const AnimationState* Find(StateKey state) const;  // null if there is no such state

 private:
  std::vector<Joint> joints;
  std::vector<AnimationState> states;
};

}  // namespace racer::engine
