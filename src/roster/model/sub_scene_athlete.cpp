/*
 * Puts athletes on a stage and moves the camera that films it. Models are requested from
 * SoldierUtil, and the callback from Keep records each in RunBases on arrival, which is where the
 * Clear methods look for them. Camera changes go through a preset or explicit values, and either
 * jump or run as tweens. OnCreated must run before a model is requested, because it creates the
 * ticket that the requests share.
 */
#include "roster/model/sub_scene_athlete.h"

#include <algorithm>

#include "core/services/context.h"
#include "engine/render/camera.h"
#include "roster/athletes/athlete.h"
#include "roster/model/soldier_util.h"

namespace racer::roster {

using engine::Ease;
using engine::Tween;
using engine::Vector3;

RACER_COMPONENT(SubSceneAthlete);

namespace {

// One camera preset. The rotation is in Euler angles, and the size is the orthographic one, so a
// larger value shows more and makes the athlete look smaller.
struct Framing {
  Vector3 position, rotation;
  float size;
};

Framing GetFraming(HomeCameraPos posType) {
  constexpr Vector3 Place = SubSceneAthlete::DefCameraLocalPos;
  switch (posType) {
    case HomeCameraPos::BigCentorUp:
      return {Place, SubSceneAthlete::DressUpCameraLocalRotation, 2};
    case HomeCameraPos::BigCentorUp2:
      return {{0, 2.2f, 21}, {8.56f, 180, 0}, 2};
    case HomeCameraPos::BigCentorUp3:
      return {{0, 2.6f, 21}, {7.69f, 180, 0}, 2};
    case HomeCameraPos::MidRightUp:
      // The only preset that also turns sideways and widens the view: 2.4 shows 1.2 times as much
      // as the 2 of the others.
      return {Place, {13.6f, 178.3f, 0}, 2.4f};
    // Covers BigCentor and any value without a case of its own.
    default:
      return {Place, SubSceneAthlete::DefCameraLocalRotation, 2};
  }
}

}  // namespace

void SubSceneAthlete::OnCreated() {
  MonoSingleton::OnCreated();
  modelTicket.emplace(*this, modelTickets);
}

engine::Camera* SubSceneAthlete::GetSceneCamera() const { return sceneCamera.Get(); }
void SubSceneAthlete::ActivateScene() { GetObject().SetActive(true); }
void SubSceneAthlete::DeactivateScene() { GetObject().SetActive(false); }

std::function<void(SoldierRunBase&)> SubSceneAthlete::Keep(
    std::function<void(SoldierRunBase&)> complete) {
  // Capturing `this` relies on the ticket, which expires with the stage, so the callback does not
  // run after that.
  return [this, complete = std::move(complete)](SoldierRunBase& model) {
    RunBases.emplace_back(&model);
    if (complete) complete(model);
  };
}

void SubSceneAthlete::CreateAnimal(const BigAnimalData& animalData, Vector3 animalLocalPos,
                                   Vector3 contentLocalPos,
                                   std::function<void(SoldierRunBase&)> complete) {
  // All models share this parent, so a new position also shifts those already on the stage.
  animalContent->GetTransform().SetLocalPosition(contentLocalPos);
  SoldierUtil::CreateAnimal(animalData, animalLocalPos, animalContent.Get(), true, *modelTicket,
                            Keep(std::move(complete)));
}

void SubSceneAthlete::CreateAthlete(int athId, Vector3 animalLocalPos, Vector3 contentLocalPos,
                                    std::function<void(SoldierRunBase&)> complete) {
  auto* const roster = core::Context::FindService<Athlete>();
  const auto athlete = roster ? roster->Find(athId) : nullptr;
  // Leaves before the content moves, so an unknown ID changes nothing on the stage. `complete` is
  // not called.
  if (!athlete) return;
  animalContent->GetTransform().SetLocalPosition(contentLocalPos);
  SoldierUtil::CreateAnimal(*athlete, animalLocalPos, animalContent.Get(), *modelTicket,
                            Keep(std::move(complete)));
}

void SubSceneAthlete::ClearAnimals() {
  // Empties RunBases before the loop, so the loop does not depend on the member while models are
  // reset. Loads still under way keep their ticket and are added when they finish.
  for (const auto& model : std::exchange(RunBases, {})) {
    if (model) model->ResetSoldier();
  }
  animalContent->GetTransform().SetRotation({1, 0, 0, 0});
}

void SubSceneAthlete::ClearAthlete(SoldierRunBase& runBase) {
  const auto shown =
      std::ranges::find_if(RunBases, [&](const auto& model) { return model.Get() == &runBase; });
  // A model that is not listed, for example because it was already cleared, is left alone.
  if (shown == RunBases.end()) return;
  RunBases.erase(shown);
  runBase.ResetSoldier();
}

Vector3 SubSceneAthlete::GetContentLocalPos() const {
  return animalContent->GetTransform().GetLocalPosition();
}

void SubSceneAthlete::SetCameraPos(Vector3 localPos, Vector3 localRotation, float cameraSize) {
  // Running tweens must stop first, or they would overwrite the values set below. The size tween
  // is held and stopped separately.
  Tween::KillAll(sceneCamera->GetObject());
  cameraSizeTweener.Kill();
  sceneCamera->GetTransform().SetLocalPosition(localPos);
  sceneCamera->GetTransform().SetLocalEuler(localRotation);
  sceneCamera->orthographicSize = cameraSize;
}

void SubSceneAthlete::CameraAnimationChangePos(Vector3 localPos, Vector3 localRotation,
                                               float cameraSize, float moveDuration,
                                               std::function<void()> onComplete) {
  Tween::KillAll(sceneCamera->GetObject());
  cameraSizeTweener.Kill();
  Tween::LocalMove(*sceneCamera, localPos, moveDuration).SetEase(Ease::InOutSine);
  Tween::LocalRotate(*sceneCamera, localRotation, moveDuration).SetEase(Ease::InOutSine);
  // The three tweens share one duration and easing, so they end together and one callback on the
  // size tween is enough.
  cameraSizeTweener = Tween::OrthographicSize(*sceneCamera, cameraSize, moveDuration)
                          .SetEase(Ease::InOutSine)
                          .OnComplete([onComplete = std::move(onComplete)] {
                            if (onComplete) onComplete();
                          });
}

void SubSceneAthlete::ChangeCameraPos(HomeCameraPos posType, float aniTime,
                                      std::function<void()> onComplete) {
  const auto [position, rotation, size] = GetFraming(posType);
  // A negative time also makes the camera jump. With MidRightUp and a time of 2, the camera glides
  // to (0, 3, 21), rotation (13.6, 178.3, 0) and size 2.4 within two seconds.
  if (aniTime > 0) {
    CameraAnimationChangePos(position, rotation, size, aniTime, std::move(onComplete));
  } else {
    SetCameraPos(position, rotation, size);
  }
}

}  // namespace racer::roster
