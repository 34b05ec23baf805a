#pragma once

#include "engine/animation/clip.h"
#include "engine/data/template_event.h"
#include "engine/scene/transform.h"

namespace racer::engine {

struct PassedEvent;

// Plays a model's animation states by moving the child objects that have the names of its joints.
// The name of each state is also a trigger that blends into the state. Models and athletes add an
// Animator to their object unless the template has one.
class Animator : public Component {
 public:
  float speed = 1;
  std::string startState = "Idle";  // plays when the Animator is enabled, if the state exists
  bool keepsState = false;          // when enabled again, continues its state instead of restarting
  Ref<AnimationSet> animations;
  TemplateEvent<const std::string&> clipEvent;  // raised with the name of each clip event passed

  // Starts the state in the next animation phase, from its beginning if it is already playing.
  // Replaces a trigger that has not started its state yet.
  void SetTrigger(StateKey state) { trigger = state; }
  void ResetTrigger(StateKey state);
  bool IsTriggerSet(StateKey state) const { return trigger == state; }

  // Starts to blend into the state now. The blend lasts this fraction of the new clip's length.
  void CrossFade(StateKey state, float fraction);
  // Shows the state at once, without a blend. `part` is where the clip starts, from 0 to 1.
  void Play(StateKey state, float part = 0);
  // Returns to the rest pose, and clears the state and the trigger.
  void Rebind();

  // All states. Their names are also the triggers. Empty if the model has no animations.
  const std::vector<AnimationState>& GetStates() const;
  // Null before the first state starts.
  const AnimationState* GetState() const { return animations ? state : nullptr; }
  float GetClipLength(StateKey state) const;  // seconds; 0 if there is no such state

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  friend class AnimationSystem;
  enum Values : std::uint8_t { Nothing = 0, Position = 1, Rotation = 2, Scale = 4 };
  struct Bone {
    Ref<Transform> transform;
    std::uint8_t moved = Nothing;    // Values that any clip changes
    std::uint8_t written = Nothing;  // Values that the Animator sets; other code may set the rest
    JointPose shown, from;
  };

  void Advance(float seconds, std::vector<PassedEvent>& passed);
  void PassTime(float seconds, std::vector<PassedEvent>& passed);
  void PassEvents(float from, float to, std::vector<PassedEvent>& passed);
  void Bind();
  void Enter(const AnimationState& next, float startTime, float mixTime);
  void ShowRest();
  void ShowPose();
  void Write(const Bone& bone) const;

  Ref<AnimationSet> bound;  // the set that `bones` was made for
  std::vector<Bone> bones;
  const AnimationState* state = nullptr;
  StateKey trigger;
  float time = 0;
  float mixTime = 0, mixPassed = 0;
  bool isMixing = false;
  std::size_t place = 0;  // index in the AnimationSystem's list

  BOOST_DESCRIBE_CLASS(Animator, (Component),
                       (speed, startState, keepsState, animations, clipEvent), (), ())
};

}  // namespace racer::engine
