#pragma once

#include <optional>
#include <vector>

#include "athletes/capture/capture_by_fixed.h"
#include "athletes/capture/tool_claw.h"
#include "engine/task/load_ticket.h"

namespace racer::athletes {

// Lets animals fall into the claw's field, one after another.
class CaptureAnimalCreator : public engine::Component {
 public:
  void Setup(const CaptureParams& params, std::function<void()> createComplete);
  // In place of those that are there.
  void CreateAnimal(const std::vector<CaptureData>& records);
  void ClearAnimal();
  // Those that can't be caught any more leave.
  void RecycleCapturedAnim(const CapturePoolData& pool);
  // One that hangs in the claw already; nothing falls.
  void CreateCapturedEntity(const roster::AthleteBasicInfo& info, engine::SceneObject& entityParent,
                            std::function<void(CaptureEntity&)> onComplete);

  void OnDestroyed() override { ClearAnimal(); }

 private:
  void Spawn(const CaptureData& data, bool isLast);
  void Load(const roster::AthleteBasicInfo& info,
            std::function<void(roster::SoldierRunBase&)> complete);
  CaptureEntity& EntityPackaging(roster::SoldierRunBase& model, engine::SceneObject* parent);
  engine::Vector3 GetRandomPosition() const;
  engine::Quaternion GetRandomQuaternion() const;

  engine::Ref<engine::SceneObject> packagingPre;
  std::vector<engine::Color> packagingMaterials;  // each package gets one of these colours
  float animalLocalScale = 1;
  engine::Vector3 animalLocalPosition{0};
  float rateOverTime = 4;                            // a second
  engine::Vector3 rotationStart{0}, rotationEnd{0};  // degrees
  float rigidbodyDrag = 0.5f, rigidbodyAngularDrag = 0.5f, rigidbodyDownForce = 0;

  CaptureParams captureParams;
  std::function<void()> onCreateComplete;
  std::vector<engine::Ref<CaptureEntity>> animalList;
  engine::Tween spawning;
  std::uint32_t lives = 0;
  std::optional<engine::LoadTicket> life;  // for all models, since several may be on their way

  BOOST_DESCRIBE_CLASS(CaptureAnimalCreator, (Component), (), (),
                       (packagingPre, packagingMaterials, animalLocalScale, animalLocalPosition,
                        rateOverTime, rotationStart, rotationEnd, rigidbodyDrag,
                        rigidbodyAngularDrag, rigidbodyDownForce))
};

}  // namespace racer::athletes
