/*
 * Moves a claw that is steered over a circle, drops to the ground and reports what lies between
 * its fingers. Setup must come first, since every height is measured from the ground point in its
 * parameters. Each animated move is a sequence started by Begin, while DoToolMove shifts the claw
 * directly. The trigger remembers one entity, which Capture hands over at the end.
 */
#include "athletes/capture/tool_claw.h"

#include "engine/loop/time.h"

namespace racer::athletes {

using engine::Tween;
using engine::Vector3;

RACER_COMPONENT(CaptureEntity);
RACER_COMPONENT(ToolClawTrigger);
RACER_COMPONENT(ToolClaw);

void CaptureEntity::OnDestroyed() {
  if (AnimalRunBase) AnimalRunBase->ResetSoldier();
}

void ToolClawTrigger::OnTriggerStay(const engine::Contact& contact) {
  const engine::SceneObject& other = contact.GetOtherObject();
  // The first entity to enter is kept until it leaves. As this also runs on stay, another one
  // already inside can then take its place.
  if (!CaptureEntity && other.GetTag() == CaptureEntity::Tag) {
    CaptureEntity = other.GetComponent<athletes::CaptureEntity>();
  }
}

void ToolClawTrigger::OnTriggerExit(const engine::Contact& contact) {
  // Other objects that leave must not clear the entity being held.
  if (CaptureEntity && &CaptureEntity->GetObject() == &contact.GetOtherObject()) {
    CaptureEntity = nullptr;
  }
}

// Makes the trigger move together with the fingers.
void ToolClaw::OnCreated() {
  clawTrigger->GetObject().SetParent(moveTransform.Get(), false);
  for (const auto& finger : clawFingerTans) {
    // SetClawFinger reads these angles by finger index, so this must run before Setup.
    clawFingerEulers.push_back(finger->GetTransform().GetLocalEuler());
  }
}

float ToolClaw::GetGround() const { return captureParams.CenterPointGround->GetPosition().y; }

void ToolClaw::Setup(const CaptureParams& params) {
  captureParams = params;
  animSeq.Kill();
  PlaceHidden();
  SetClawFinger(false, 0);
}

void ToolClaw::PlaceHidden() {
  Vector3 place = captureParams.CenterPointGround->GetPosition();
  // With the default height of 1.6, this is 4.8 above the ground, against 1.6 while steering.
  place.y = GetHiddenHeight();
  baseTransform->GetTransform().SetPosition(place);
  moveTransform->GetTransform().SetPosition(place);
}

Tween& ToolClaw::Begin() {
  animSeq.Kill();
  return animSeq = engine::Sequence(*this);
}

Tween ToolClaw::MoveTo(float height, float seconds) {
  return Tween::MoveY(*moveTransform, height, seconds);
}

Tween ToolClaw::SetClawFinger(bool open, float seconds) {
  Tween together = engine::Sequence(*this);
  // Only the X angle changes. Y and Z keep their initial values, so each finger bends in its own
  // direction.
  for (std::size_t i = 0; i < clawFingerTans.size(); ++i) {
    const Vector3 rest = clawFingerEulers[i];
    together.Join(Tween::LocalRotate(
        *clawFingerTans[i], {open ? fingerOpenAngle : fingerCloseAngle, rest.y, rest.z}, seconds));
  }
  return together;
}

void ToolClaw::ShowCaptureTool(Action onComplete) {
  Begin()
      .AppendInterval(0.5f)
      .Append(MoveTo(GetNormalHeight(), 1))
      .Join(SetClawFinger(true, 1))
      .OnComplete(std::move(onComplete));
}

void ToolClaw::Capture(Action releaseCompleted,
                       std::function<void(CaptureEntity*)> captureComplete) {
  // The fingers finish opening at 0.5 s, before the claw lands at 0.8 s. They close by 1.8 s, and
  // the claw is back up at 3.8 s.
  Begin()
      .Append(MoveTo(GetGround(), 0.8f))
      .Join(SetClawFinger(true, 0.5f))
      .AppendCallback(std::move(releaseCompleted))
      .Append(SetClawFinger(false, 1))
      .Append(MoveTo(GetNormalHeight(), 2))
      .OnComplete([this, captureComplete = std::move(captureComplete)] {
        // Read only after the ascent, so an animal that slipped out on the way up is not reported.
        captureComplete(clawTrigger->CaptureEntity.Get());
      });
}

void ToolClaw::GiveUpCapture(Action onComplete) {
  Begin()
      .Append(MoveTo(GetNormalHeight(), 0.5f))
      .Join(SetClawFinger(true, 0.5f))
      .OnComplete(std::move(onComplete));
}

// Starting an empty sequence cancels the current movement and leaves the claw where it is.
void ToolClaw::CaptureFighting() { Begin(); }

void ToolClaw::RecycleCaptureTool(Action onComplete) {
  // Moves back over the center once out of sight, so that the next appearance starts there.
  Begin().Append(MoveTo(GetHiddenHeight(), 0.5f)).OnComplete([this, onComplete] {
    PlaceHidden();
    onComplete();
  });
}

void ToolClaw::DoToolMove(Vector3 direction) {
  if (glm::dot(direction, direction) < 1e-10f) return;
  engine::Transform& place = moveTransform->GetTransform();
  const Vector3 center = captureParams.CenterPointGround->GetPosition();
  const Vector3 to = place.GetPosition() + direction * moveSpeed * engine::Time::Delta();
  Vector3 way(to.x - center.x, 0, to.z - center.z);
  const float distance = glm::length(way);
  // Pulls a point outside the circle back to its edge along the same direction. With radius 1, an
  // offset of (3, 4) has length 5 and becomes (0.6, 0.8).
  if (distance > captureParams.ToolMoveRadius) way *= captureParams.ToolMoveRadius / distance;
  place.SetPosition({center.x + way.x, to.y, center.z + way.z});
}

}  // namespace racer::athletes
