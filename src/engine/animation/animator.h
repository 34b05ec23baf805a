#pragma once

#include "engine/animation/clip.h"
#include "engine/data/authored_event.h"
#include "engine/scene/transform.h"

namespace racer::engine {

struct PassedEvent;

// Plays the states of a model: moves the objects below its own that bear the names of the model's
// joints. Each state is also a trigger, and a state that is asked for takes over softly. Models and
// athletes bring their animator with them, unless the template has one already.
class Animator : public Component {
 public:
  float speed = 1;
  std::string startState = "Idle";  // nothing moves by itself when there is none of that name
  bool keepsState = false;  // while inactive or disabled; otherwise it begins anew after that
  Ref<AnimationSet> animations;
  AuthoredEvent<const std::string&> clipEvent;  // a clip has passed one of its named moments

  // A set trigger starts its state in the next animation phase and is consumed by that; asking for
  // the running state starts it again. At most one is set: the last one counts.
  void SetTrigger(StateKey state) { trigger = state; }
  void ResetTrigger(StateKey state);
  bool IsTriggerSet(StateKey state) const { return trigger == state; }

  // Takes over from now on, within a part of the new state's length.
  void CrossFade(StateKey state, float fraction);
  // Shows the state at once, from a part of its clip on.
  void Play(StateKey state, float part = 0);
  // Back to rest, without state and trigger.
  void Rebind();

  // All states, and with them all triggers; empty without animations.
  const std::vector<AnimationState>& GetStates() const;
  // Null before the first.
  const AnimationState* GetState() const { return animations ? state : nullptr; }
  float GetClipLength(StateKey state) const;  // 0 when there is none

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  friend class AnimationSystem;
  enum Values : std::uint8_t { Nothing = 0, Position = 1, Rotation = 2, Scale = 4 };
  struct Bone {
    Ref<Transform> transform;
    std::uint8_t moved = Nothing;    // by any clip
    std::uint8_t written = Nothing;  // in this state; code may move the rest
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

  Ref<AnimationSet> bound;  // whose joints the bones are
  std::vector<Bone> bones;
  const AnimationState* state = nullptr;
  StateKey trigger;
  float time = 0;
  float mixTime = 0, mixPassed = 0;
  bool isMixing = false;
  std::size_t place = 0;  // in the list of all that play

  BOOST_DESCRIBE_CLASS(Animator, (Component),
                       (speed, startState, keepsState, animations, clipEvent), (), ())
};

}  // namespace racer::engine
