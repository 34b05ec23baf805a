#pragma once

#include <optional>
#include <vector>

#include "athletes/capture/capture_by_fixed.h"
#include "athletes/capture/tool_claw.h"
#include "engine/task/load_ticket.h"

namespace racer::athletes {

// Drops animals into the field below the claw, one after another.
class CaptureAnimalCreator : public engine::Component {
 public:
  void Setup(const CaptureParams& params, std::function<void()> createComplete);
  // Replaces the current animals.
  void CreateAnimal(const std::vector<CaptureData>& records);
  void ClearAnimal();
  // Removes animals that can no longer be caught.
  void RecycleCapturedAnim(const CapturePoolData& pool);
  // Creates an animal that is already in the claw.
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
  std::vector<engine::Color> packagingMaterials;  // each package gets one of these colors
  float animalLocalScale = 1;
  engine::Vector3 animalLocalPosition{0};
  float rateOverTime = 4;                            // animals per second
  engine::Vector3 rotationStart{0}, rotationEnd{0};  // degrees
  float rigidbodyDrag = 0.5f, rigidbodyAngularDrag = 0.5f, rigidbodyDownForce = 0;

  CaptureParams captureParams;
  std::function<void()> onCreateComplete;
  std::vector<engine::Ref<CaptureEntity>> animalList;
  engine::Tween spawning;
  std::uint32_t modelTickets = 0;
  // Shared by all models, because several may be loading.
  std::optional<engine::LoadTicket> modelTicket;

  BOOST_DESCRIBE_CLASS(CaptureAnimalCreator, (Component), (), (),
                       (packagingPre, packagingMaterials, animalLocalScale, animalLocalPosition,
                        rateOverTime, rotationStart, rotationEnd, rigidbodyDrag,
                        rigidbodyAngularDrag, rigidbodyDownForce))
};

}  // namespace racer::athletes
