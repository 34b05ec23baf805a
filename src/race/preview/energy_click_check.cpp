#include "race/preview/energy_click_check.h"

#include "engine/input/input.h"
#include "engine/physics/queries.h"
#include "engine/ui/pointer_events.h"

namespace racer::race {

using namespace engine;

RACER_COMPONENT(EnergyClickCheck);

void EnergyClickCheck::OnUpdate() {
  // A tap that closes a popup above the track is no tap on the track.
  if (Input::WasPressed()) isPressed = !IsTouchOverInterface();
  if (!Input::WasReleased() || !std::exchange(isPressed, false) || IsTouchOverInterface()) return;
  RayHit hit;
  const Ray ray = viewCamera->ScreenToRay(Input::GetPosition());
  if (!Raycast(ray, hit, Unlimited, viewCamera->layers)) return;
  const SceneObject& object = hit.collider->GetObject();
  const bool isOfPath = object.GetComponent<EnergyMark>() || object.GetName() == meshName;
  if (isOfPath && mapPreview->OnPathClick) mapPreview->OnPathClick();
}

}  // namespace racer::race
