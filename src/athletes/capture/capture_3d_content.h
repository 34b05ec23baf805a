#pragma once

#include "athletes/capture/capture_animal_creator.h"
#include "core/screen/sub_scene_base.h"
#include "engine/widgets/joystick.h"

namespace racer::athletes {

// The 3D scene with the claw and the athletes below it.
class Capture3DContent : public core::SubSceneBase {
 public:
  using Action = std::function<void()>;

  core::SubSceneType GetSceneType() const override { return core::SubSceneType::Gacha; }
  engine::Camera* GetSceneCamera() const override { return clawCamera.Get(); }

  // Drops the animals, then shows the claw.
  void Setup(const std::vector<CaptureData>& animals, Action onComplete);
  // Withdraws the claw, replaces the animals, and shows the claw again.
  void CreateAnimal(std::vector<CaptureData> animals);
  // Lifts the won athlete out in a package. If `won` is null, the claw comes back empty.
  void Capture(const roster::AthleteBasicInfo* won, Action onCaptureComplete);
  void GiveUpCapture();
  void OnJoystickTouch(engine::Vector3 direction) { captureTool->DoToolMove(direction); }
  ToolClaw& GetTool() const { return *captureTool; }
  CaptureAnimalCreator& GetCreator() const { return *animalCreator; }

  void OnCreated() override;

 private:
  engine::Ref<engine::Camera> clawCamera;
  CaptureParams captureParams;
  engine::Ref<CaptureAnimalCreator> animalCreator;
  engine::Ref<ToolClaw> captureTool;
  engine::Ref<engine::SceneObject> capturedEntityParent;
  engine::Ref<CaptureEntity> capturedEntity;

  BOOST_DESCRIBE_CLASS(Capture3DContent, (SubSceneBase), (), (),
                       (clawCamera, captureParams, animalCreator, captureTool,
                        capturedEntityParent))
};

// Base class of the screens with a claw, which the player steers with a joystick.
class ClawPanel : public engine::Component {
 public:
  void SetPanelActive(bool enable) { GetObject().SetActive(enable); }

  void OnFixedUpdate() override;
  void OnDestroyed() override;

 protected:
  void CreateContent(const std::vector<CaptureData>& animals, std::function<void()> onComplete);

  engine::Ref<Capture3DContent> capture3D;
  bool couldTouch = false;  // the claw may be steered

 private:
  engine::Ref<engine::SceneObject> capture3DPre;  // a Capture3DContent
  engine::Ref<engine::Joystick> joystick;

  BOOST_DESCRIBE_CLASS(ClawPanel, (Component), (), (), (capture3DPre, joystick))
};

}  // namespace racer::athletes
