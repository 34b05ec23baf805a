/*
 * Holds the machine's scene references, its tuning values and the state of the current run. A run
 * goes from feeding to either dispensing or a reset, and the callback passed to that last call
 * marks its end. The private functions split the end animation into steps that are appended to one
 * sequence.
 */
#pragma once

#include <functional>
#include <vector>

#include "core/items/reward_data.h"
#include "engine/scene/scene_object.h"
#include "engine/tween/curve.h"
#include "engine/tween/tween.h"

namespace racer::engine {
class Animator;
class Light;
class MeshRenderer;
class ParticleSystem;
}  // namespace racer::engine
namespace racer::ui {
class AnimEventHelper;
}

namespace racer::athletes {

class CaptureGachaWallControl;

// The capsule machine. It drops in, takes a coin, shakes until the result has arrived, and
// dispenses the capsules.
class CaptureGachaMachine : public engine::Component {
 public:
  using Rewards = std::vector<core::RewardData>;
  using Action = std::function<void()>;

  // MoveCamera zooms through the VertMinusCameraFov it requires from this camera, not through the
  // camera itself.
  engine::Ref<engine::Camera> machineCamera;

  // The callback runs about 0.8 s after the call, once the walls have stopped pushing.
  void PlayMachineEnterAnim(Action onComplete);
  // Starts the machine. It runs until one of the following functions ends it, but at least for a
  // minimum time.
  void PlayMachineFeeding();
  // Dispenses a capsule for each athlete.
  void PlayMachineDispensed(const Rewards& rewardDataList, Action onWorkCompleteAction);
  // Ends a run that brought no result. The end animation is the same, but without capsules and the
  // completion effect.
  void PlayMachineReset(Action onResetCompleteAction);

  void OnFirstFrame() override;
  void OnDestroyed() override;

 private:
  // The values are indices into machineEmoji, which needs an entry for both, as ShowFace reads
  // them with at().
  enum Face { Normal, Charging };

  void OnAnimEventCoin();
  void OnAnimEventLever();
  void OnAnimEventCharging();

  void PlayMachineWorkAnim();
  // Plays the end animation, once the machine has run for its minimum time.
  void EndWork(bool hasCapsules, Action onComplete);
  // Copies the callback into the sequence, so the reference need not outlive the call.
  void PlayMachineEndAnim(bool hasCapsules, const Action& onComplete);
  engine::Tween MoveCamera(float fieldOfView, float light, const engine::Color& background,
                           float seconds, engine::Ease ease);
  // Leaves the height loop running and the machine at its current offset. AppendSquash moves it
  // back.
  void StopShaking();
  void AppendSquash(engine::Tween& sequence, bool hasCapsules);
  void AppendLightsOut(engine::Tween& sequence);
  void AppendCapsules(engine::Tween& sequence);
  void GetOneGaCha(const core::RewardData& reward);
  void ShowFace(Face face);

  engine::Ref<engine::Animator> machineAnimator;
  engine::Ref<ui::AnimEventHelper> animEventHelper;
  engine::Ref<engine::Light> sceneLight, enterLight, completeLight;
  // The work animation dims the scene light to 0.7, and the end animation restores it to
  // sceneLightIntensity.
  float sceneLightIntensity = 1.1f, enterLightIntensity = 1.6f, completeLightIntensity = 1.6f;
  // The final point also gives the rotation to which the machine returns after shaking.
  engine::Ref<engine::SceneObject> machine, machineEnterPoint, machineFinalPoint;
  engine::Curve enterMoveCurve, enterScaleCurve;
  std::vector<engine::Ref<engine::SceneObject>> machineEmoji;  // the machine's faces
  engine::Ref<CaptureGachaWallControl> wallControl;
  // Limits of the random impulse from the walls. With equal limits, as by default, every push has
  // the same strength.
  float forceAmountMinOnDrop = 1, forceAmountMaxOnDrop = 1;
  float forceAmountMinOnCharging = 1, forceAmountMaxOnCharging = 1;
  std::vector<engine::Ref<engine::MeshRenderer>> bgMeshRenderer;
  engine::Color bgMaterialLightColor, bgMaterialDarkColor;
  // The smaller angle makes the machine fill more of the picture while it works.
  float defaultFieldOfView = 52, zoomFieldOfView = 40;
  engine::Ref<engine::ParticleSystem> enterParticle;
  engine::Ref<engine::SceneObject> completeParticle;
  // The duration is that of one loop, not of the whole shaking, which goes on until it is killed.
  float shakeDuration = 10, shakeStrength = 0.1f, shakeRandomness = 90;
  int shakeVibrato = 10;
  float rotateAngle = 5, rotateDuration = 0.5f;
  // Seconds from PlayMachineFeeding to the earliest start of the end animation.
  float workAnimMinTime = 2.6f;
  // New capsules become its children and are pushed along its forward direction.
  engine::Ref<engine::SceneObject> gachaContent;                   // the chute
  std::vector<engine::Ref<engine::SceneObject>> gachaCapsuleList;  // by rarity

  // Kept so that a new run, an ending or the destruction of the machine can kill them.
  engine::Tween scaleSeq, shakeTween, rotateTween, cameraSeq, dispensedWaitSeq, endSeq;
  double workAnimStartTime = 0;
  Rewards rewardList;
  // The machine owns these until the end animation completes and destroys them.
  std::vector<engine::Ref<engine::SceneObject>> genGachaList;  // dispensed capsules

  BOOST_DESCRIBE_CLASS(CaptureGachaMachine, (Component), (machineCamera), (),
                       (machineAnimator, animEventHelper, sceneLight, enterLight, completeLight,
                        sceneLightIntensity, enterLightIntensity, completeLightIntensity, machine,
                        machineEnterPoint, machineFinalPoint, enterMoveCurve, enterScaleCurve,
                        machineEmoji, wallControl, forceAmountMinOnDrop, forceAmountMaxOnDrop,
                        forceAmountMinOnCharging, forceAmountMaxOnCharging, bgMeshRenderer,
                        bgMaterialLightColor, bgMaterialDarkColor, defaultFieldOfView,
                        zoomFieldOfView, enterParticle, completeParticle, shakeDuration,
                        shakeStrength, shakeRandomness, shakeVibrato, rotateAngle, rotateDuration,
                        workAnimMinTime, gachaContent, gachaCapsuleList))
};

}  // namespace racer::athletes
