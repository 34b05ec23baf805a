#pragma once

#include <functional>
#include <vector>

#include "engine/physics/contacts.h"
#include "engine/tween/tween.h"
#include "roster/model/soldier_run_base.h"

namespace racer::athletes {

// Where the claw moves, and from where animals drop.
struct CaptureParams {
  engine::Ref<engine::Transform> CenterPointAir, CenterPointGround;
  float CreateRadius = 1, ToolMoveRadius = 1;
  BOOST_DESCRIBE_CLASS(CaptureParams, (),
                       (CenterPointAir, CenterPointGround, CreateRadius, ToolMoveRadius), (), ())
};

// A packaged athlete that the claw can grab. Returns the model to its pool when destroyed.
class CaptureEntity : public engine::Component {
 public:
  static constexpr const char* Tag = "Animal";
  engine::Ref<roster::SoldierRunBase> AnimalRunBase;
  std::int32_t Id = 0;  // the ID of its CaptureData

  void OnDestroyed() override;

 private:
  BOOST_DESCRIBE_CLASS(CaptureEntity, (Component), (), (), ())
};

// Detects what is between the claw's fingers.
class ToolClawTrigger : public engine::Component, public engine::ContactListener {
 public:
  engine::Ref<athletes::CaptureEntity> CaptureEntity;

  void OnTriggerEnter(const engine::Contact& contact) override { OnTriggerStay(contact); }
  void OnTriggerStay(const engine::Contact& contact) override;
  void OnTriggerExit(const engine::Contact& contact) override;

 private:
  BOOST_DESCRIBE_CLASS(ToolClawTrigger, (Component), (), (), ())
};

// The claw. It can be steered, and grabs what is below it. Each movement cancels the one before.
class ToolClaw : public engine::Component {
 public:
  using Action = std::function<void()>;

  engine::Ref<engine::SceneObject> moveTransform;  // the part that moves

  void Setup(const CaptureParams& params);
  void ShowCaptureTool(Action onComplete);
  // Moves down, grabs, and moves up again. `releaseCompleted` runs at the bottom, before the claw
  // closes. `captureComplete` receives what was grabbed, or null.
  void Capture(Action releaseCompleted, std::function<void(CaptureEntity*)> captureComplete);
  void GiveUpCapture(Action onComplete);
  void CaptureFighting();
  void RecycleCaptureTool(Action onComplete);
  void DoToolMove(engine::Vector3 direction);

  void OnCreated() override;
  void OnDestroyed() override { animSeq.Kill(); }

 private:
  float GetGround() const;
  float GetNormalHeight() const { return GetGround() + maxHeightAboveGround; }
  float GetHiddenHeight() const { return GetGround() + 3 * maxHeightAboveGround; }
  void PlaceHidden();
  engine::Tween MoveTo(float height, float seconds);
  engine::Tween SetClawFinger(bool open, float seconds);
  engine::Tween& Begin();

  engine::Ref<engine::SceneObject> baseTransform;
  engine::Ref<ToolClawTrigger> clawTrigger;
  float moveSpeed = 5, maxHeightAboveGround = 1.6f;
  std::vector<engine::Ref<engine::SceneObject>> clawFingerTans;
  float fingerOpenAngle = -38, fingerCloseAngle = 8;
  std::vector<engine::Vector3> clawFingerEulers;
  engine::Tween animSeq;
  CaptureParams captureParams;

  BOOST_DESCRIBE_CLASS(ToolClaw, (Component), (), (),
                       (moveTransform, baseTransform, clawTrigger, moveSpeed, maxHeightAboveGround,
                        clawFingerTans, fingerOpenAngle, fingerCloseAngle))
};

}  // namespace racer::athletes
