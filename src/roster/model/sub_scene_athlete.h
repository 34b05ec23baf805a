#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <vector>

#include "core/screen/sub_scene.h"
#include "engine/base/singleton.h"
#include "engine/task/load_ticket.h"
#include "engine/tween/tween.h"
#include "roster/model/soldier_run_base.h"

namespace racer::roster {

// How the stage's camera frames an athlete.
enum class HomeCameraPos { BigCentor = 0, BigCentorUp, BigCentorUp2, BigCentorUp3, MidRightUp };

// The home's small stage on which screens show athletes. It owns the models on it.
class SubSceneAthlete : public engine::MonoSingleton<SubSceneAthlete>, public core::ISubScene {
 public:
  static constexpr float CameraMoveDuration = 2;
  static constexpr engine::Vector3 AnimalContentLocalPos{0, 0, 6}, DefCameraLocalPos{0, 3, 21},
      DefCameraLocalRotation{10, 180, 0}, DressUpCameraLocalRotation{12, 180, 0};

  std::vector<engine::Ref<SoldierRunBase>> RunBases;

  core::SubSceneType GetSceneType() const override { return core::SubSceneType::Athlete; }
  engine::Camera* GetSceneCamera() const override;
  int GetInstanceID() const override { return GetInstanceId(); }
  void ActivateScene() override;
  void DeactivateScene() override;

  void OnCreated() override;

  // `complete` receives the model once it has loaded, unless the stage has been destroyed.
  void CreateAnimal(const BigAnimalData& animalData, engine::Vector3 animalLocalPos,
                    engine::Vector3 contentLocalPos, std::function<void(SoldierRunBase&)> complete);
  // Shows one of the player's athletes. Does nothing for any other ID.
  void CreateAthlete(int athId, engine::Vector3 animalLocalPos, engine::Vector3 contentLocalPos,
                     std::function<void(SoldierRunBase&)> complete);
  void ClearAnimals();
  void ClearAthlete(SoldierRunBase& runBase);
  engine::Vector3 GetContentLocalPos() const;

  void SetCameraPos(engine::Vector3 localPos, engine::Vector3 localRotation, float cameraSize);
  void CameraAnimationChangePos(engine::Vector3 localPos, engine::Vector3 localRotation,
                                float cameraSize, float moveDuration,
                                std::function<void()> onComplete);
  // If `aniTime` is 0, the camera jumps there and `onComplete` is not called.
  void ChangeCameraPos(HomeCameraPos posType, float aniTime, std::function<void()> onComplete);

 private:
  // Wraps `complete` to add the model to RunBases first.
  std::function<void(SoldierRunBase&)> Keep(std::function<void(SoldierRunBase&)> complete);

  engine::Ref<engine::Camera> sceneCamera;
  engine::Ref<engine::SceneObject> animalContent;
  engine::Tween cameraSizeTweener;
  std::uint32_t modelTickets = 0;
  // Used for all models, because a new ticket would cancel the models that are still loading.
  std::optional<engine::LoadTicket> modelTicket;

  BOOST_DESCRIBE_CLASS(SubSceneAthlete, (Component), (), (), (sceneCamera, animalContent))
};

}  // namespace racer::roster
