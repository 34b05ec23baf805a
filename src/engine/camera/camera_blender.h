#pragma once

#include "engine/camera/virtual_camera.h"
#include "engine/tween/ease.h"

namespace racer::engine {

// Stands beside a Camera and shows through it what the live virtual camera sees, after all late
// hooks of a frame. When another one becomes live it blends over. Virtual cameras count when their
// object is on a layer that the camera sees.
class CameraBlender : public Component {
 public:
  static constexpr int executionOrder = 1000;

  float blendSeconds = 2;  // 0 cuts
  Ease blendEase = Ease::InOutSine;

  // Takes over changes now instead of at the frame's end; no time passes.
  void UpdateNow() { Advance(0); }
  // Shows the live camera's whole picture at once.
  void EndBlend() {
    blended = blendSeconds;
    UpdateNow();
  }
  bool IsBlending() const { return blended < blendSeconds && live; }
  VirtualCamera* GetLive() const { return live.Get(); }

  // Jolts the picture: it swings by that much along its own axes and comes to rest.
  void Jolt(Vector3 strength, float seconds);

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
  Vector3 Swings(float seconds);
  void Show(const View& view);

  Ref<VirtualCamera> live, earlier;
  View shown, start;  // the last picture, and where a blend began that has no earlier camera
  float blended = 0;
  std::vector<Swing> swings;

  BOOST_DESCRIBE_CLASS(CameraBlender, (Component), (blendSeconds, blendEase), (), ())
};

// Jolts all cameras when something heavy happens beside it.
class CameraImpulse : public Component {
 public:
  Vector3 strength{0, 0.2f, 0};  // units, along the camera's axes
  float seconds = 0.4f;

  void Fire();

 private:
  BOOST_DESCRIBE_CLASS(CameraImpulse, (Component), (strength, seconds, Fire), (), ())
};

}  // namespace racer::engine
