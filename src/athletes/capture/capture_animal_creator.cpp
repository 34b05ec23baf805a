/*
 * Fills the field with packaged animals and packages the one that the claw has won. CreateAnimal()
 * clears the field and spawns one record after another; each model loads asynchronously, gets its
 * package and then falls from a random spot. Setup() must come first, because loading and placing
 * use its parameters and the end of a round calls its callback. CreateCapturedEntity() shares the
 * loading and packaging, but leaves the result to the caller.
 */
#include "athletes/capture/capture_animal_creator.h"

#include "core/kits/collection_kit.h"
#include "engine/base/find_value.h"
#include "engine/math/random.h"
#include "engine/physics/rigid_body.h"
#include "engine/render/mesh_renderer.h"
#include "engine/scene/copy.h"
#include "roster/model/anim_hero_anim.h"
#include "roster/model/soldier_util.h"

namespace racer::athletes {

using engine::Random;
using engine::Vector3;
using roster::SoldierRunBase;

RACER_COMPONENT(CaptureAnimalCreator);

void CaptureAnimalCreator::Setup(const CaptureParams& params,
                                 std::function<void()> createComplete) {
  captureParams = params;
  onCreateComplete = std::move(createComplete);
}

void CaptureAnimalCreator::CreateAnimal(const std::vector<CaptureData>& records) {
  ClearAnimal();
  // Comes after ClearAnimal(), which has raised the number, and before the check for an empty
  // list, because Load() dereferences the ticket even if only a won athlete is loaded.
  modelTicket.emplace(*this, modelTickets);
  // Without animals there is no last one to report completion, so this does it at once.
  if (records.empty()) return onCreateComplete();
  spawning = engine::Sequence(*this);
  for (const CaptureData& data : records) {
    // The record is copied, because the list may be gone when the callback runs. The last one is
    // found by its address, so equal records are not confused. With a rate of 4, the animals are
    // 0.25 seconds apart.
    spawning
        .AppendCallback([this, data, isLast = &data == &records.back()] { Spawn(data, isLast); })
        .AppendInterval(1 / rateOverTime);
  }
}

// Stops the spawns that are still to come before it destroys the animals, so that none is added
// afterwards by the old sequence. Entries may be null if their object is already gone.
void CaptureAnimalCreator::ClearAnimal() {
  spawning.Kill();
  ++modelTickets;
  for (const auto& animal : std::exchange(animalList, {})) {
    if (animal) engine::Destroy(&animal->GetObject());
  }
}

void CaptureAnimalCreator::Spawn(const CaptureData& data, bool isLast) {
  Load(data.BasicInfo, [this, id = data.Id, isLast](SoldierRunBase& model) {
    CaptureEntity& entity = EntityPackaging(model, &GetObject());
    // RecycleCapturedAnim() later finds the animal's record by this ID.
    entity.Id = id;
    entity.GetTransform().SetPosition(GetRandomPosition());
    entity.GetTransform().SetRotation(GetRandomQuaternion());
    auto& body = entity.GetObject().AddComponent<engine::RigidBody>();
    body.SetDrag(rigidbodyDrag);
    body.SetAngularDrag(rigidbodyAngularDrag);
    body.AddForce({0, -rigidbodyDownForce, 0});
    animalList.emplace_back(&entity);
    // Only one record per round is the last, so the claw is not shown once for each animal.
    if (isLast) onCreateComplete();
  });
}

void CaptureAnimalCreator::Load(const roster::AthleteBasicInfo& info,
                                std::function<void(SoldierRunBase&)> complete) {
  const roster::BigAnimalData data{.ModelId = info.ModelId, .TraitDict = info.TraitDict};
  roster::SoldierUtil::CreateAnimal(data, Vector3(0),
                                    captureParams.CenterPointAir->GetObject().GetParent(), false,
                                    *modelTicket, std::move(complete));
}

// Puts a model into a package. It stands still inside.
CaptureEntity& CaptureAnimalCreator::EntityPackaging(SoldierRunBase& model,
                                                     engine::SceneObject* parent) {
  model.anim->StopRandomIdleCoroutine();
  engine::SceneObject& package = engine::Instantiate(*packagingPre, parent);
  // Chosen once, before the loop, so that all parts of a package have the same color.
  const engine::Color color = core::CollectionKit::GetRandomValue(packagingMaterials);
  for (auto* part : package.GetComponentsInChildren<engine::MeshRenderer>()) {
    for (std::size_t i = 0; i < part->materials.size(); ++i) part->GetOwnMaterial(i).color = color;
  }
  package.SetTag(CaptureEntity::Tag);
  auto& entity = package.AddComponent<CaptureEntity>();
  entity.AnimalRunBase = &model;
  model.GetObject().SetParent(&package, false);
  model.GetTransform().SetLocalPosition(animalLocalPosition);
  model.GetTransform().SetLocalScale(animalLocalScale);
  return entity;
}

// Keeps an animal only if the pool still has a record with its ID and the state of that record is
// 0. A missing record counts as caught, so an empty pool removes all animals.
void CaptureAnimalCreator::RecycleCapturedAnim(const CapturePoolData& pool) {
  std::erase_if(animalList, [&](const engine::Ref<CaptureEntity>& animal) {
    if (!animal) return true;
    const auto* const record = engine::FindValue(pool.AnimalDict, animal->Id);
    if (record && record->CanCatch()) return false;
    engine::Destroy(&animal->GetObject());
    return true;
  });
}

// The entity gets no rigid body, because it hangs on its parent. It is not added to animalList
// either, so ClearAnimal() leaves it alone and the caller must destroy it.
void CaptureAnimalCreator::CreateCapturedEntity(const roster::AthleteBasicInfo& info,
                                                engine::SceneObject& entityParent,
                                                std::function<void(CaptureEntity&)> onComplete) {
  Load(info, [this, parent = engine::Ref(&entityParent),
              onComplete = std::move(onComplete)](SoldierRunBase& model) {
    CaptureEntity& entity = EntityPackaging(model, parent.Get());
    entity.GetTransform().SetLocalPosition(Vector3(0));
    entity.GetTransform().SetLocalRotation(GetRandomQuaternion());
    onComplete(entity);
  });
}

// Spreads the animals over a flat circle around the center point. With a radius of 2, the spot
// (0.5, -0.5) becomes an offset of (1, 0, -1).
Vector3 CaptureAnimalCreator::GetRandomPosition() const {
  const engine::Vector2 spot = Random::Shared().InsideUnitCircle() * captureParams.CreateRadius;
  return captureParams.CenterPointAir->GetPosition() + Vector3(spot.x, 0, spot.y);
}

// Each axis is drawn on its own. Equal start and end values fix an axis.
engine::Quaternion CaptureAnimalCreator::GetRandomQuaternion() const {
  Random& random = Random::Shared();
  return engine::FromEuler({random.Range(rotationStart.x, rotationEnd.x),
                            random.Range(rotationStart.y, rotationEnd.y),
                            random.Range(rotationStart.z, rotationEnd.z)});
}

}  // namespace racer::athletes
