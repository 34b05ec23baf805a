#pragma once

#include <vector>

#include "engine/physics/contacts.h"

namespace racer::athletes {

// One side of the glass. While enabled, it pushes back whatever touches it.
class CaptureGachaWall : public engine::Component, public engine::ContactListener {
 public:
  bool TriggerEnable = false;
  float ForceAmountMin = 0, ForceAmountMax = 0;

  float ForceAmount() const;
  void OnCollisionEnter(const engine::Contact& contact) override { Push(contact); }
  void OnCollisionStay(const engine::Contact& contact) override { Push(contact); }

 private:
  void Push(const engine::Contact& contact) const;

  BOOST_DESCRIBE_CLASS(CaptureGachaWall, (Component), (), (), ())
};

// Keeps the capsules in the machine jumping. All box colliders below the root become walls.
class CaptureGachaWallControl : public engine::Component {
 public:
  void EnableTrigger(float min, float max) { Set(true, min, max); }
  void DisableTrigger() { Set(false, 0, 0); }

  void OnCreated() override;

 private:
  void Set(bool enable, float min, float max);

  engine::Ref<engine::SceneObject> wallRoot;
  std::vector<engine::Ref<CaptureGachaWall>> wallList;

  BOOST_DESCRIBE_CLASS(CaptureGachaWallControl, (Component), (), (), (wallRoot))
};

}  // namespace racer::athletes
