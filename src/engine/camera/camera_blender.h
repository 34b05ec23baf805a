#pragma once

#include "engine/camera/virtual_camera.h"
#include "engine/tween/ease.h"

namespace racer::engine {

// Makes the Camera on the same object show the view of the live virtual camera, which is the
// enabled virtual camera with the highest priority. Blends when another virtual camera becomes
// live. Ignores virtual cameras on layers that the Camera does not see.
class CameraBlender : public Component {
 public:
  static constexpr int executionOrder = 1000;  // after the late hooks that move objects

  float blendSeconds = 2;  // 0 switches without a blend
  Ease blendEase = Ease::InOutSine;

  // Updates the Camera now instead of at the end of the frame, without advancing the blend.
  void UpdateNow() { Advance(0); }
  // Ends a blend at once, with the live camera's view.
  void EndBlend() {
    blended = blendSeconds;
    UpdateNow();
  }
  bool IsBlending() const { return blended < blendSeconds && live; }
  VirtualCamera* GetLive() const { return live.Get(); }

  // Shakes the camera. `strength` is the largest offset along each axis of the camera.
  void Shake(Vector3 strength, float seconds);

  void OnLateUpdate() override;

 private:
  using View = VirtualCamera::View;
  struct Swing {
    Vector3 strength;
    float seconds, age;
  };

  VirtualCamera* Choose() const;
  void Advance(float seconds);
  void Switch(VirtualCamera& next);
  View Blend(float seconds, const View& to);
  Vector3 GetShakeOffset(float seconds);
  void Show(const View& view);

  Ref<VirtualCamera> live, earlier;
  View shown, start;  // last view shown; start of a blend if `earlier` is null
  float blended = 0;
  std::vector<Swing> swings;

  BOOST_DESCRIBE_CLASS(CameraBlender, (Component), (blendSeconds, blendEase), (), ())
};

// Shakes all cameras, for instance when something heavy lands.
class CameraImpulse : public Component {
 public:
  Vector3 strength{0, 0.2f, 0};  // units, along the camera's axes
  float seconds = 0.4f;

  void Fire();

 private:
  BOOST_DESCRIBE_CLASS(CameraImpulse, (Component), (strength, seconds, Fire), (), ())
};

}  // namespace racer::engine
