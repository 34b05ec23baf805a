/*
 * Declares a stage that is a single shared instance and also a sub-scene of type Athlete, so
 * general sub-scene code can switch it on and off and ask for its camera. Athletes are created on
 * it with an action that receives them, and the camera is either set at once or moved over a time.
 */
#pragma once

#include <functional>
#include <vector>

#include "engine/base/singleton.h"
#include "modes/shared/sub_scene.h"
#include "race/view/athlete/soldier_run_base.h"

namespace racer::race {

// The values count up from 0, so MidRightUp is 4; a name put in between shifts those after it.
enum class HomeCameraPos { BigCentor = 0, BigCentorUp, BigCentorUp2, BigCentorUp3, MidRightUp };

// A small stage on which athletes are shown outside races.
class SubSceneAthlete : public engine::MonoSingleton<SubSceneAthlete>, public modes::ISubScene {
 public:
  // Neither camera move takes this by default: a caller passes its duration itself.
  static constexpr float CameraMoveDuration = 2;

  std::vector<engine::Ref<SoldierRunBase>> RunBases;

  modes::SubSceneType GetSceneType() const override { return modes::SubSceneType::Athlete; }
  engine::Camera* GetSceneCamera() const override;
  // The interface and the engine spell this name differently; this joins the two.
  int GetInstanceID() const override { return GetInstanceId(); }
  void ActivateScene() override;
  void DeactivateScene() override;

  void CreateAnimal(const BigAnimalData& animalData, engine::Vector3 animalLocalPos,
                    engine::Vector3 contentLocalPos, std::function<void(SoldierRunBase&)> complete);
  void CreateAthlete(int athId, engine::Vector3 animalLocalPos, engine::Vector3 contentLocalPos,
                     std::function<void(SoldierRunBase&)> complete);
  void ClearAnimals();
  void ClearAthlete(SoldierRunBase& runBase);
  engine::Vector3 GetContentLocalPos() const;

  void SetCameraPos(engine::Vector3 localPos, engine::Vector3 localRotation, float cameraSize);
  void CameraAnimationChangePos(engine::Vector3 localPos, engine::Vector3 localRotation,
                                float cameraSize, float moveDuration,
                                std::function<void()> onComplete);
  void ChangeCameraPos(HomeCameraPos posType, float aniTime, std::function<void()> onComplete);
};

}  // namespace racer::race
