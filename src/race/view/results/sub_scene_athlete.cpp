// Bodies to come.
#pragma GCC diagnostic ignored "-Wunused-parameter"
#include "race/view/results/sub_scene_athlete.h"

namespace racer::race {

// The stage has no camera to give, so this is null and callers test it. Activating, clearing and
// moving the camera leave the stage as it is, and the content position is the default vector.
engine::Camera* SubSceneAthlete::GetSceneCamera() const { return {}; }
void SubSceneAthlete::ActivateScene() {}
void SubSceneAthlete::DeactivateScene() {}
// Both create calls return nothing: an athlete is handed over only through the action, which is
// not run here, so code after the call must not count on one.
void SubSceneAthlete::CreateAnimal(const BigAnimalData& animalData, engine::Vector3 animalLocalPos,
                                   engine::Vector3 contentLocalPos,
                                   std::function<void(SoldierRunBase&)> complete) {}
void SubSceneAthlete::CreateAthlete(int athId, engine::Vector3 animalLocalPos,
                                    engine::Vector3 contentLocalPos,
                                    std::function<void(SoldierRunBase&)> complete) {}
void SubSceneAthlete::ClearAnimals() {}
void SubSceneAthlete::ClearAthlete(SoldierRunBase& runBase) {}
engine::Vector3 SubSceneAthlete::GetContentLocalPos() const { return {}; }
void SubSceneAthlete::SetCameraPos(engine::Vector3 localPos, engine::Vector3 localRotation,
                                   float cameraSize) {}
// Returns without running onComplete, as ChangeCameraPos does.
void SubSceneAthlete::CameraAnimationChangePos(engine::Vector3 localPos,
                                               engine::Vector3 localRotation, float cameraSize,
                                               float moveDuration,
                                               std::function<void()> onComplete) {}
void SubSceneAthlete::ChangeCameraPos(HomeCameraPos posType, float aniTime,
                                      std::function<void()> onComplete) {}

}  // namespace racer::race
