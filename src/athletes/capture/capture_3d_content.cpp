/*
 * Connects the claw, the animals and the joystick. The scene passes each request to the claw tool
 * or the animal creator and chains their callbacks, so that the claw appears only after the
 * animals. The panel creates the scene, steers it and destroys it.
 */
#include "athletes/capture/capture_3d_content.h"

#include "engine/scene/copy.h"

namespace racer::athletes {

RACER_COMPONENT(Capture3DContent);
RACER_COMPONENT(ClawPanel);

void Capture3DContent::OnCreated() {
  SubSceneBase::OnCreated();
  capturedEntityParent->SetParent(captureTool->moveTransform.Get(), false);
}

// The creator keeps this callback for every later CreateAnimal() too, so a replaced set of animals
// also brings the claw back and runs onComplete again. It must be set first, because an empty list
// completes at once.
void Capture3DContent::Setup(const std::vector<CaptureData>& animals, Action onComplete) {
  captureTool->Setup(captureParams);
  animalCreator->Setup(captureParams, [this, onComplete = std::move(onComplete)] {
    captureTool->ShowCaptureTool(onComplete);
  });
  animalCreator->CreateAnimal(animals);
}

void Capture3DContent::CreateAnimal(std::vector<CaptureData> animals) {
  captureTool->RecycleCaptureTool(
      [this, animals = std::move(animals)] { animalCreator->CreateAnimal(animals); });
}

void Capture3DContent::Capture(const roster::AthleteBasicInfo* won, Action onCaptureComplete) {
  // Copies the athlete, because the claw runs this later, when the pointer may no longer be valid.
  const auto grab = [this, won = won ? std::optional(*won) : std::nullopt] {
    if (!won) return;
    animalCreator->CreateCapturedEntity(
        *won, *capturedEntityParent, [this](CaptureEntity& entity) { capturedEntity = &entity; });
  };
  captureTool->Capture(grab, [onCaptureComplete = std::move(onCaptureComplete)](CaptureEntity*) {
    onCaptureComplete();
  });
}

void Capture3DContent::GiveUpCapture() {
  captureTool->GiveUpCapture({});
  if (capturedEntity) engine::Destroy(&capturedEntity->GetObject());
}

void ClawPanel::CreateContent(const std::vector<CaptureData>& animals,
                              std::function<void()> onComplete) {
  capture3D = engine::Instantiate(*capture3DPre).GetComponent<Capture3DContent>();
  capture3D->Setup(animals, std::move(onComplete));
}

// The camera faces the claw, so both axes are reversed.
void ClawPanel::OnFixedUpdate() {
  // There is nothing to steer before CreateContent() has run.
  if (!couldTouch || !capture3D) return;
  capture3D->OnJoystickTouch({-joystick->GetHorizontal(), 0, -joystick->GetVertical()});
}

void ClawPanel::OnDestroyed() {
  if (capture3D) engine::Destroy(&capture3D->GetObject());
}

}  // namespace racer::athletes
