/*
 * Passes touches on 3D objects to the component that handles them. Each frame OnUpdate() asks
 * inOut which collider was hit and what kind of touch it was, then calls Click3D() or
 * LongClick3D() on that object. Objects without the matching interface ignore the touch.
 */
#include "home/lobby/athlete_click_3d.h"

#include "engine/input/input.h"
#include "engine/ui/pointer_events.h"

namespace racer::home {

RACER_COMPONENT(AthleteClick3D);

namespace {

constexpr std::string_view CatapultTag = "Catapult";

void Tap(const engine::SceneObject& object) {
  if (auto* target = object.GetComponent<core::GameInOut::IClick>()) target->Click3D();
}

}  // namespace

void AthleteClick3D::OnUpdate() {
  const engine::Ref<engine::Collider>& pressed = inOut->HitObj;
  // Lifting the finger releases the catapult, so even a long press on it counts as a tap.
  const bool isLifted = engine::Input::WasReleased() && !engine::IsTouchOverInterface();
  if (isLifted && pressed && pressed->GetObject().GetTag() == CatapultTag) {
    Tap(pressed->GetObject());
  }
  // pressed is a reference to HitObj itself, so the test below sees the value as it stands after
  // Click().
  const core::GameInOut::ETouchType touch = inOut->Click();
  if (touch == core::GameInOut::ETouchType::None || !pressed) return;
  const engine::SceneObject& object = pressed->GetObject();
  if (touch == core::GameInOut::ETouchType::Click) return Tap(object);
  if (auto* target = object.GetComponent<core::GameInOut::ILongClick>()) target->LongClick3D();
}

}  // namespace racer::home
