#pragma once

#include "engine/physics/queries.h"
#include "engine/render/camera.h"

namespace racer::race {

// Finds taps and long presses on 3D objects. Its owner asks once a frame.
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

  engine::RayHit HitObj;
  // While set, only this one can be tapped.
  engine::Ref<engine::SceneObject> GuideGO;

 private:
  engine::Ref<engine::Camera> rayCamera;
  std::uint32_t layerMask;
  bool downing = false;
  engine::Vector3 lastTouchDown{0};
  float downTime = 0;
};

}  // namespace racer::race
