/*
 * Turns pointer input into clicks and long clicks with a small state machine that advances by one
 * step per call of Click. BeginPress casts a ray and sets downing if it hits a collider. HoldPress
 * adds up time and can end the press early, and EndPress judges the release. HitObj keeps its
 * value after the press is over.
 */
#include "core/screen/game_in_out.h"

#include "engine/input/input.h"
#include "engine/loop/engine.h"
#include "engine/loop/time.h"
#include "engine/ui/pointer_events.h"

namespace racer::core {

using namespace engine;

namespace {

// How far a finger may move during a tap, as a fraction of the screen's diagonal.
constexpr float clickFaultTolerance = 0.01f;

float GetSquaredSlip(Vector2 from) {
  const Vector2 way = Input::GetPosition() - from;
  return glm::dot(way, way);
}

float GetSquaredSlop() {
  const Vector2 screen = Engine::Instance().GetHost().GetScreenSize();
  // Comparing squares saves the roots. On a screen of 1080 by 1920, the limit is about 22 pixels.
  return clickFaultTolerance * clickFaultTolerance * glm::dot(screen, screen);
}

}  // namespace

GameInOut::ETouchType GameInOut::Click() {
  // The interface blocks new presses only; one that has begun goes on.
  if (!rayCamera || (!downing && IsTouchOverInterface())) return ETouchType::None;
  if (Input::WasPressed()) {
    BeginPress();
    return ETouchType::None;
  }
  if (!downing) return ETouchType::None;
  if (Input::IsHeld()) return HoldPress();
  // A press that is neither held nor released ends without a click.
  downing = false;
  return Input::WasReleased() ? EndPress() : ETouchType::None;
}

void GameInOut::BeginPress() {
  RayHit hit;
  downing = Raycast(rayCamera->ScreenToRay(Input::GetPosition()), hit, Unlimited, layerMask);
  if (!downing) return;
  HitObj = hit.collider;
  lastTouchDown = Input::GetPosition();
  downTime = 0;
}

GameInOut::ETouchType GameInOut::HoldPress() {
  downTime += Time::UnscaledDelta();
  if (GetSquaredSlip(lastTouchDown) > GetSquaredSlop()) {
    downing = false;
    return ETouchType::None;
  }
  if (downTime <= longClickTime) return ETouchType::None;
  // The long click is reported while the finger is still down, so the press ends here and the
  // later release gives no click.
  downing = false;
  return !GuideGO && IsOnHitObj() ? ETouchType::LongClick : ETouchType::None;
}

GameInOut::ETouchType GameInOut::EndPress() const {
  if (GetSquaredSlip(lastTouchDown) >= GetSquaredSlop() || !IsOnHitObj()) return ETouchType::None;
  if (GuideGO && &HitObj->GetObject() != GuideGO.Get()) return ETouchType::None;
  // A release between 0.2 and 0.5 seconds is neither a click nor a long click.
  return downTime < maxClickTime ? ETouchType::Click : ETouchType::None;
}

bool GameInOut::IsOnHitObj() const {
  RayHit hit;
  return Raycast(rayCamera->ScreenToRay(Input::GetPosition()), hit, Unlimited, layerMask) &&
         HitObj == hit.collider;
}

}  // namespace racer::core
