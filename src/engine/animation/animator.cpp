/*
 * Plays clips on a tree of child objects. In the animation phase, Advance takes up a waiting
 * trigger or the start state, moves the time on, and samples the clip into the bones, which are
 * then written to the transforms. Bind must run before Enter, since it rebuilds the bones and
 * drops the state of an earlier set. Enter saves the shown pose as the start of a blend.
 */
#include "engine/animation/animator.h"

#include "engine/data/templates.h"
#include "engine/loop/system.h"
#include "engine/loop/time.h"

namespace racer::engine {

RACER_COMPONENT(Animator);
RACER_TEMPLATE_CHECK(Animator, [](const Animator& animator) {
  // A missing start state is accepted if it has the default name. Advance then waits for a
  // trigger.
  const bool isGood = !animator.animations || animator.startState == Animator().startState ||
                      animator.animations->Find(animator.startState);
  return isGood ? std::string() : "there is no state \"" + animator.startState + "\"";
});

struct PassedEvent {
  Animator* animator;
  const std::string* name;
};

// Advances all animators before it raises the events of their clips, because handlers may start,
// stop and destroy any animator.
class AnimationSystem : public SystemOf<AnimationSystem> {
 public:
  void OnPhase(Phase) override {
    for (Animator* animator : playing) {
      Guard("animator", [&] { animator->Advance(Time::Delta(), passed); });
    }
    for (const PassedEvent& event : passed) {
      if (event.animator->IsActiveAndEnabled()) event.animator->clipEvent.Raise(*event.name);
    }
    passed.clear();
  }

  void Add(Animator& animator) {
    animator.place = playing.size();
    playing.push_back(&animator);
  }
  // Fills the gap with the last entry instead of shifting the list: removing A from A, B, C leaves
  // C, B, and C's place becomes 0.
  void Remove(Animator& animator) {
    playing[animator.place] = playing.back();
    playing[animator.place]->place = animator.place;
    playing.pop_back();
  }

 private:
  std::vector<Animator*> playing;
  std::vector<PassedEvent> passed;
};
RACER_SYSTEM(AnimationSystem, Phase::Animation);

// Shows the first pose now, because new objects are drawn before the next animation phase.
void Animator::OnEnabled() {
  AnimationSystem::Instance().Add(*this);
  if (state) return;
  ShowRest();
  Play(startState);
  // Only the pose was wanted. With no state, the next Advance enters the start state at time 0 and
  // passes its first events, or enters a triggered state without a blend.
  state = nullptr;
}

void Animator::OnDisabled() {
  AnimationSystem::Instance().Remove(*this);
  // The state, its time and an unused trigger survive, so OnEnabled can return early and the clip
  // goes on.
  if (keepsState) return;
  state = nullptr;
  trigger = StateKey();
}

const std::vector<AnimationState>& Animator::GetStates() const {
  static const std::vector<AnimationState> none;
  return animations ? animations->GetStates() : none;
}

float Animator::GetClipLength(StateKey key) const {
  const AnimationState* found = animations ? animations->Find(key) : nullptr;
  return found ? found->clip->length : 0;
}

void Animator::ResetTrigger(StateKey key) {
  if (trigger == key) trigger = StateKey();
}

void Animator::CrossFade(StateKey key, float fraction) {
  Bind();
  const AnimationState* next = animations ? animations->Find(key) : nullptr;
  // A fraction of 0.25 for a 2-second clip gives a blend of 0.5 seconds. The pose changes only in
  // the next Advance.
  if (next) Enter(*next, 0, fraction * next->clip->length);
}

void Animator::Play(StateKey key, float part) {
  Bind();
  const AnimationState* next = animations ? animations->Find(key) : nullptr;
  if (!next) return;
  Enter(*next, part * next->clip->length, 0);
  ShowPose();
}

void Animator::Rebind() {
  state = nullptr;
  trigger = StateKey();
  ShowRest();
}

void Animator::ShowRest() {
  Bind();
  for (std::size_t i = 0; i < bones.size(); ++i) {
    bones[i].shown = animations->GetJoints()[i].rest;
    // Covers the values that any clip of the set moves, not just those of the last state.
    bones[i].written = bones[i].moved;
    Write(bones[i]);
  }
}

void Animator::Bind() {
  if (bound == animations) return;
  bound = animations;
  // The state points into the old set, so it must be dropped with it. The trigger is only a hash
  // and stays.
  state = nullptr;
  bones.clear();
  if (!animations) return;
  for (const AnimationSet::Joint& joint : animations->GetJoints()) {
    SceneObject* object = GetObject().Find(joint.name);
    // Keeps an entry even if no child has the name, because tracks address bones by joint index.
    // Write skips the null transform.
    bones.push_back({object ? &object->GetTransform() : nullptr, Nothing, Nothing, joint.rest, {}});
  }
  for (const AnimationState& each : animations->GetStates()) {
    for (const Track& track : each.clip->tracks) {
      // Kinds 0, 1 and 2 become the bits 1, 2 and 4 of Values, so both enums must keep the same
      // order.
      bones[track.joint].moved |= 1 << static_cast<int>(track.kind);
    }
  }
}

void Animator::Enter(const AnimationState& next, float startTime, float newMixTime) {
  for (Bone& bone : bones) {
    bone.from = bone.shown;
    // During the blend, values that only the old state moved must be written too, to bring them
    // back to rest.
    bone.written = bone.moved;
  }
  state = &next;
  time = startTime;
  mixTime = newMixTime;
  mixPassed = 0;
  isMixing = true;
}

void Animator::Advance(float seconds, std::vector<PassedEvent>& passed) {
  Bind();
  if (!animations) return;
  const AnimationState* next = trigger == StateKey() ? nullptr : animations->Find(trigger);
  // The trigger is used up even if no state has its key.
  trigger = StateKey();
  if (next) {
    const bool keepsProgress = state && state->keepsProgress && next->keepsProgress;
    // At 0.5 seconds of a 1-second clip, a 2-second clip starts at 1 second.
    const float start = keepsProgress ? time / state->clip->length * next->clip->length : 0;
    Enter(*next, start, state ? next->mixTime : 0);
  } else if (!state) {
    next = animations->Find(startState);
    if (!next) return;
    Enter(*next, 0, 0);
  }
  PassTime(seconds * speed, passed);
  ShowPose();
}

void Animator::PassTime(float seconds, std::vector<PassedEvent>& passed) {
  constexpr float NextStateMixTime = 0.1f;  // seconds to blend into AnimationState::next
  mixPassed += seconds;
  time += seconds;
  PassEvents(time - seconds, time, passed);
  const Clip& clip = *state->clip;
  if (time < clip.length) return;
  if (clip.loops) {
    // With a length of 1, going from 0.9 to 1.2 passes the events up to the end above, then those
    // from 0 to 0.2 here. The check for a length of 0 prevents an endless loop.
    while (clip.length > 0 && time >= clip.length) {
      time -= clip.length;
      PassEvents(0, time, passed);
    }
  } else if (const AnimationState* next = animations->Find(state->next)) {
    // The time beyond the end goes to the next clip: 1.1 seconds of a 1-second clip start it at
    // 0.1. If that clip ends too, its own successor waits for the next frame.
    const float rest = std::min(time - clip.length, next->clip->length);
    Enter(*next, rest, NextStateMixTime);
    PassEvents(0, rest, passed);
  }
}

void Animator::PassEvents(float from, float to, std::vector<PassedEvent>& passed) {
  for (const ClipEvent& event : state->clip->events) {
    // Includes `from` but not `to`, so an event on the border between two frames is not passed
    // twice.
    if (event.time >= from && event.time < to) passed.push_back({this, &event.name});
  }
}

void Animator::ShowPose() {
  const Clip& clip = *state->clip;
  const auto& joints = animations->GetJoints();
  for (std::size_t i = 0; i < bones.size(); ++i) {
    // Starts from rest again, because offsets would otherwise add up frame after frame, and values
    // without a track must return to rest.
    if (bones[i].written) bones[i].shown = joints[i].rest;
  }
  for (const Track& track : clip.tracks) {
    JointPose& pose = bones[track.joint].shown;
    const Vector4 value = track.Sample(time, clip.style);
    const bool isOffset = clip.style == ClipStyle::Offsets;
    switch (track.kind) {
      case TrackKind::Position:
        pose.position = isOffset ? pose.position + Vector3(value) : Vector3(value);
        break;
      case TrackKind::Rotation:
        pose.rotation =
            isOffset
                ? glm::normalize(pose.rotation * Quaternion(value.w, value.x, value.y, value.z))
                : FromEuler(Vector3(value));
        break;
      case TrackKind::Scale:
        pose.scale = isOffset ? pose.scale * Vector3(value) : Vector3(value);
        break;
    }
  }
  // Without a blend, mixTime is 0, and the comparison avoids dividing by it.
  const float fraction = mixPassed < mixTime ? mixPassed / mixTime : 1;
  for (Bone& bone : bones) {
    if (!bone.written) continue;
    if (fraction < 1) bone.shown = Mix(bone.from, bone.shown, fraction);
    Write(bone);
  }
  // The exchange lets the steps below run once after each Enter.
  if (fraction < 1 || !std::exchange(isMixing, false)) return;
  // The blend is over. From now on, writes only the values that the new state moves. The others
  // have returned to rest, and other code may change them.
  for (Bone& bone : bones) bone.written = Nothing;
  for (const Track& track : clip.tracks) {
    bones[track.joint].written |= 1 << static_cast<int>(track.kind);
  }
}

void Animator::Write(const Bone& bone) const {
  if (!bone.transform) return;
  if (bone.written & Position) bone.transform->SetLocalPosition(bone.shown.position);
  if (bone.written & Rotation) bone.transform->SetLocalRotation(bone.shown.rotation);
  if (bone.written & Scale) bone.transform->SetLocalScale(bone.shown.scale);
}

}  // namespace racer::engine
