/*
 * Creates the tweens that move, turn and resize scene objects. Most of them pair a getter and a
 * setter of a transform and hand them to Tween::To, for the whole value or for one axis. Rotations
 * by quaternion use RotationMotion instead, which reads its start in Begin and computes each step
 * from it. The target is passed along as the owner, while the lambdas and motions hold plain
 * references to the transform.
 */
#include "engine/scene/rect_transform.h"
#include "engine/tween/tween.h"

namespace racer::engine {

// `target` is what the tween belongs to, `object` is where its transform is found. For a component
// they differ, so the tween belongs to the component although it changes the object.
TweenTarget::TweenTarget(SceneObject& object) : target(object), object(object) {}
TweenTarget::TweenTarget(Component& component) : target(component), object(component.GetObject()) {}

namespace {

// Fails when the tween is created, before any step could use a missing rectangle.
RectTransform& RectOf(const TweenTarget& target) {
  if (!target.object.GetRect()) throw MissingObject(target.object.GetName() + " has no rectangle");
  return *target.object.GetRect();
}

// Tweens a property of a component that lives as long as the target.
template <auto Get, auto Set, class T, class C>
Tween Property(const TweenTarget& target, C& component, T to, float seconds) {
  // The accessors are template arguments, so the lambdas capture only the component.
  return Tween::To(
      target.target, [&component]() -> T { return (component.*Get)(); },
      [&component](const T& value) { (component.*Set)(value); }, to, seconds);
}

// Tweens one axis of a property. Other code can change the other axes.
template <auto Get, auto Set, int Axis, class C>
Tween AxisOf(const TweenTarget& target, C& component, float to, float seconds) {
  return Tween::To(
      target.target, [&component] { return (component.*Get)()[Axis]; },
      [&component](float value) {
        // Reads the whole value again at each step, so tweens of x and y can run at the same time
        // without undoing each other.
        auto whole = (component.*Get)();
        whole[Axis] = value;
        (component.*Set)(whole);
      },
      to, seconds);
}

constexpr auto GetPosition = &Transform::GetPosition;
constexpr auto SetPosition = &Transform::SetPosition;
constexpr auto GetLocalPosition = &Transform::GetLocalPosition;
constexpr auto SetLocalPosition = &Transform::SetLocalPosition;
constexpr auto GetAnchored = &RectTransform::GetAnchoredPosition;
constexpr auto SetAnchored = &RectTransform::SetAnchoredPosition;
constexpr auto GetScale = &Transform::GetLocalScale;
// The cast picks the overload by its signature, which `auto` alone cannot do.
constexpr auto SetScale = static_cast<void (Transform::*)(Vector3)>(&Transform::SetLocalScale);
constexpr auto GetSize = &RectTransform::GetSize;
constexpr auto SetSize = &RectTransform::SetSize;

// Rotates from the rotation at the start. `Turn` returns the rotation for a fraction of the way.
template <class Turn>
class RotationMotion final : public detail::Motion {
 public:
  RotationMotion(Transform& transform, bool isLocal, Turn turn)
      : transform(transform), isLocal(isLocal), turn(std::move(turn)) {}
  // Must read from the same space that Apply writes to, or the object would jump at the first step
  // if its parent is rotated.
  void Begin() override { from = isLocal ? transform.GetLocalRotation() : transform.GetRotation(); }
  void Apply(float fraction, int loops) override {
    // Incremental loops continue the turn: a fraction of 0.25 in loop 2 becomes 2.25, which for a
    // RotateBy of 90 degrees is 202.5.
    const Quaternion rotation = turn(from, fraction + static_cast<float>(loops));
    isLocal ? transform.SetLocalRotation(rotation) : transform.SetRotation(rotation);
  }

 private:
  Transform& transform;
  bool isLocal;
  Turn turn;
  Quaternion from{1, 0, 0, 0};
};

// Unlike Slerp, this continues beyond both ends, for easings that overshoot.
auto SlerpTo(Vector3 degrees) {
  // Converts the angles once, when the tween is created, not at each step.
  return [to = FromEuler(degrees)](const Quaternion& from, float fraction) {
    // Returns both ends exactly, without the rounding of the interpolation.
    if (fraction == 0 || fraction == 1) return fraction == 0 ? from : to;
    // Takes the shorter way around, so a target 270 degrees away is reached by turning 90 degrees
    // in the other direction. Normalizing keeps rounding errors out of the rotation.
    return glm::normalize(glm::slerp(from, to, fraction));
  };
}

}  // namespace

Tween Tween::Move(TweenTarget target, Vector3 to, float seconds) {
  return Property<GetPosition, SetPosition>(target, target.object.GetTransform(), to, seconds);
}
// This is the world axis. Under a rotated parent, a step can change several local coordinates.
Tween Tween::MoveX(TweenTarget target, float to, float seconds) {
  return AxisOf<GetPosition, SetPosition, 0>(target, target.object.GetTransform(), to, seconds);
}
Tween Tween::MoveY(TweenTarget target, float to, float seconds) {
  return AxisOf<GetPosition, SetPosition, 1>(target, target.object.GetTransform(), to, seconds);
}
Tween Tween::MoveZ(TweenTarget target, float to, float seconds) {
  return AxisOf<GetPosition, SetPosition, 2>(target, target.object.GetTransform(), to, seconds);
}

// Relative to the parent, so the object still follows a parent that moves during the tween.
Tween Tween::LocalMove(TweenTarget target, Vector3 to, float seconds) {
  return Property<GetLocalPosition, SetLocalPosition>(target, target.object.GetTransform(), to,
                                                      seconds);
}
Tween Tween::LocalMoveX(TweenTarget target, float to, float seconds) {
  return AxisOf<GetLocalPosition, SetLocalPosition, 0>(target, target.object.GetTransform(), to,
                                                       seconds);
}
Tween Tween::LocalMoveY(TweenTarget target, float to, float seconds) {
  return AxisOf<GetLocalPosition, SetLocalPosition, 1>(target, target.object.GetTransform(), to,
                                                       seconds);
}

// Throws if the target has no rectangle, as do the other tweens that use RectOf.
Tween Tween::AnchoredMove(TweenTarget target, Vector2 to, float seconds) {
  return Property<GetAnchored, SetAnchored>(target, RectOf(target), to, seconds);
}
Tween Tween::AnchoredMoveX(TweenTarget target, float to, float seconds) {
  return AxisOf<GetAnchored, SetAnchored, 0>(target, RectOf(target), to, seconds);
}
Tween Tween::AnchoredMoveY(TweenTarget target, float to, float seconds) {
  return AxisOf<GetAnchored, SetAnchored, 1>(target, RectOf(target), to, seconds);
}

Tween Tween::Rotate(TweenTarget target, Vector3 degrees, float seconds) {
  return Start(&target.target,
               std::make_unique<RotationMotion<decltype(SlerpTo(degrees))>>(
                   target.object.GetTransform(), false, SlerpTo(degrees)),
               seconds);
}
Tween Tween::LocalRotate(TweenTarget target, Vector3 degrees, float seconds) {
  return Start(&target.target,
               std::make_unique<RotationMotion<decltype(SlerpTo(degrees))>>(
                   target.object.GetTransform(), true, SlerpTo(degrees)),
               seconds);
}
// Blends the angles as plain numbers instead of taking the shorter way. From 0 to 720 degrees it
// makes two full turns, where LocalRotate would end where it began without turning.
Tween Tween::LocalRotateThrough(TweenTarget target, Vector3 degrees, float seconds) {
  Transform& transform = target.object.GetTransform();
  return To(
      target.target, [&transform] { return transform.GetLocalEuler(); },
      [&transform](Vector3 value) { transform.SetLocalEuler(value); }, degrees, seconds);
}
Tween Tween::RotateBy(TweenTarget target, Vector3 degrees, float seconds) {
  const auto turn = [degrees](const Quaternion& from, float fraction) {
    // Scales the angles before converting them, so turns of more than 360 degrees are kept: half
    // of 720 is one full turn. Multiplied on the left, the turn is around the world axes, not
    // those of the object.
    return FromEuler(degrees * fraction) * from;
  };
  return Start(
      &target.target,
      std::make_unique<RotationMotion<decltype(turn)>>(target.object.GetTransform(), false, turn),
      seconds);
}

Tween Tween::Scale(TweenTarget target, float to, float seconds) {
  // Uses the same factor for all three axes, so an object that was stretched ends up uniform.
  return Scale(target, Vector3(to), seconds);
}
Tween Tween::Scale(TweenTarget target, Vector3 to, float seconds) {
  return Property<GetScale, SetScale>(target, target.object.GetTransform(), to, seconds);
}
Tween Tween::ScaleX(TweenTarget target, float to, float seconds) {
  return AxisOf<GetScale, SetScale, 0>(target, target.object.GetTransform(), to, seconds);
}
Tween Tween::ScaleY(TweenTarget target, float to, float seconds) {
  return AxisOf<GetScale, SetScale, 1>(target, target.object.GetTransform(), to, seconds);
}
Tween Tween::Size(TweenTarget target, Vector2 to, float seconds) {
  return Property<GetSize, SetSize>(target, RectOf(target), to, seconds);
}
// Writes the height back as it was read, so Width and Height can run together.
Tween Tween::Width(TweenTarget target, float to, float seconds) {
  return AxisOf<GetSize, SetSize, 0>(target, RectOf(target), to, seconds);
}
Tween Tween::Height(TweenTarget target, float to, float seconds) {
  return AxisOf<GetSize, SetSize, 1>(target, RectOf(target), to, seconds);
}

}  // namespace racer::engine
