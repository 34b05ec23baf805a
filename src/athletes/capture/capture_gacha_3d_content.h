/*
 * Gives the capsule machine's screens one scene to talk to. Calls for its animations go straight
 * to CaptureGachaMachine, which also provides the camera, while the scene itself only handles
 * visibility.
 */
#pragma once

#include "athletes/capture/capture_gacha_machine.h"
#include "core/screen/sub_scene_base.h"

namespace racer::economy {
struct EventShowRewardList;
}

namespace racer::athletes {

// The capsule machine's 3D scene. Hidden while the list of rewards is open.
class CaptureGacha3DContent : public core::SubSceneBase {
 public:
  core::SubSceneType GetSceneType() const override { return core::SubSceneType::Gacha; }
  // The camera belongs to the machine, so gachaMachine must be set before anyone asks for it.
  engine::Camera* GetSceneCamera() const override { return gachaMachine->machineCamera.Get(); }

  using Action = CaptureGachaMachine::Action;
  void Setup(Action onComplete) { gachaMachine->PlayMachineEnterAnim(std::move(onComplete)); }
  void MachineFeeding() { gachaMachine->PlayMachineFeeding(); }
  // The callback is moved on, so the machine alone decides when it runs.
  void MachineDispensed(const CaptureGachaMachine::Rewards& rewardList, Action onCaptureComplete) {
    gachaMachine->PlayMachineDispensed(rewardList, std::move(onCaptureComplete));
  }
  void MachineReset(Action onResetComplete) {
    gachaMachine->PlayMachineReset(std::move(onResetComplete));
  }

  void OnCreated() override;

 private:
  void OnShowRewardList(const economy::EventShowRewardList& event);

  engine::Ref<CaptureGachaMachine> gachaMachine;
  // The object that OnShowRewardList() switches on and off.
  engine::Ref<engine::SceneObject> machine;

  BOOST_DESCRIBE_CLASS(CaptureGacha3DContent, (SubSceneBase), (), (), (gachaMachine, machine))
};

}  // namespace racer::athletes
