/*
 * Picks a virtual camera, advances it and writes its view to the Camera, once per frame or on
 * request. Advance runs the whole path: Choose finds the camera, Switch starts a blend if it is a
 * new one, Blend mixes the views, and the shake is added last. `live`, `earlier`, `start` and
 * `blended` hold the state of the blend between frames. CameraImpulse feeds its shake into the
 * blenders.
 */
#include "engine/camera/camera_blender.h"

#include "engine/loop/time.h"
#include "engine/render/camera.h"

namespace racer::engine {

RACER_COMPONENT(CameraBlender);
RACER_COMPONENT(CameraImpulse);

VirtualCamera* CameraBlender::Choose() const {
  const Camera& camera = Require<Camera>();
  VirtualCamera* best = nullptr;
  for (VirtualCamera* candidate : VirtualCamera::GetAll()) {
    const bool isSeen = camera.layers >> (candidate->GetObject().GetLayer() & 31) & 1;
    // `>=` lets the later candidate win a tie; GetAll lists cameras in the order of enabling, so
    // that is the one enabled last.
    if (isSeen && (!best || candidate->priority >= best->priority)) best = candidate;
  }
  return best;
}

void CameraBlender::OnLateUpdate() { Advance(Time::Delta()); }

void CameraBlender::Advance(float seconds) {
  if (!GetComponent<Camera>()) return;
  VirtualCamera* next = Choose();
  if (!next) return;
  if (next != live.Get()) Switch(*next);
  if (!live) return;  // a BecameLive handler may have destroyed the camera
  const View goal = live->Advance(seconds, Require<Camera>());
  shown = Blend(seconds, goal);
  View shaken = shown;
  // `shown` stays free of the shake, because Switch copies it as the start of the next blend.
  shaken.position += shaken.rotation * GetShakeOffset(seconds);
  Show(shaken);
}

void CameraBlender::Switch(VirtualCamera& next) {
  // The first camera counts as fully blended, because there is no earlier view to start from.
  const bool isFirst = !live && blended == 0;
  // If this interrupts a blend, the new blend starts from the view that was shown last.
  earlier = IsBlending() ? nullptr : live;
  start = shown;
  live = &next;
  blended = isFirst ? blendSeconds : 0;
  next.BecameLive();
}

CameraBlender::View CameraBlender::Blend(float seconds, const View& to) {
  // Ends the blend slightly early, because rounded frame times could make it a frame longer.
  constexpr float rounding = 1e-4f;
  blended += seconds;
  if (blended > blendSeconds - rounding) blended = blendSeconds;
  // Also returns before the division below if blendSeconds is 0.
  if (!IsBlending()) return to;
  // The earlier camera keeps following its target during the blend, even if it is disabled.
  const View from = earlier ? earlier->Advance(seconds, Require<Camera>()) : start;
  const float way = Evaluate(blendEase, blended / blendSeconds);
  return {Lerp(from.position, to.position, way), Slerp(from.rotation, to.rotation, way),
          Lerp(from.fieldOfView, to.fieldOfView, way),
          Lerp(from.orthographicSize, to.orthographicSize, way)};
}

void CameraBlender::Show(const View& view) {
  GetTransform().SetPosition(view.position);
  GetTransform().SetRotation(view.rotation);
  Camera& camera = Require<Camera>();
  camera.fieldOfView = view.fieldOfView;
  camera.orthographicSize = view.orthographicSize;
}

void CameraBlender::Shake(Vector3 strength, float seconds) {
  swings.push_back({strength, seconds, 0});
}

Vector3 CameraBlender::GetShakeOffset(float seconds) {
  constexpr float SwingsPerSecond = 9;
  Vector3 sum(0);
  for (Swing& swing : swings) {
    swing.age += seconds;
    // The swing fades with the square of the rest: a strength of 0.2 over 0.4 s gives, at age 0.1,
    // 0.2 * 0.75 * 0.75 * sin(0.9 turns), about -0.07.
    const float rest = std::max(0.0f, 1 - swing.age / swing.seconds);
    sum += swing.strength * (rest * rest * std::sin(swing.age * SwingsPerSecond * 2 * Pi));
  }
  std::erase_if(swings, [](const Swing& swing) { return swing.age >= swing.seconds; });
  return sum;
}

void CameraImpulse::Fire() {
  for (Camera* camera : Camera::GetAll()) {
    if (auto* blender = camera->GetComponent<CameraBlender>()) blender->Shake(strength, seconds);
  }
}

}  // namespace racer::engine
