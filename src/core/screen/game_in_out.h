#pragma once

#include "engine/physics/queries.h"
#include "engine/render/camera.h"

namespace racer::core {

// Detects taps and long presses on 3D objects. A press must begin and end on the same collider. The
// owner calls Click once per frame.
class GameInOut {
 public:
  enum class ETouchType { None = 0, Click = 1, LongClick = 2 };
  struct IClick {
    virtual ~IClick() = default;
    virtual void Click3D() = 0;
  };
  struct ILongClick {
    virtual ~ILongClick() = default;
    virtual void LongClick3D() = 0;
  };

  GameInOut(engine::Ref<engine::Camera> camera, std::uint32_t layerMask)
      : rayCamera(std::move(camera)), layerMask(layerMask) {}

  ETouchType Click();

  engine::Ref<engine::Collider> HitObj;  // where the press began
  // While set, only this object can be tapped, and long presses are not reported.
  engine::Ref<engine::SceneObject> GuideGO;

 private:
  static constexpr float longClickTime = 0.5f, maxClickTime = 0.2f;  // seconds

  void BeginPress();
  ETouchType HoldPress();
  ETouchType EndPress() const;
  bool IsOnHitObj() const;

  engine::Ref<engine::Camera> rayCamera;
  std::uint32_t layerMask;
  bool downing = false;
  engine::Vector2 lastTouchDown{0};
  float downTime = 0;
};

}  // namespace racer::core
