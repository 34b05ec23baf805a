#pragma once

#include "engine/scene/rect_transform.h"

namespace racer::engine {
class Camera;
}

namespace racer::core {

// The screen's size in canvas units: 1080 wide on phones, 1920 high on wider screens.
class ScreenKit {
 public:
  enum class ScreenMatchType { Width, Height };

  static float GetAspectRatio();  // width / height
  static ScreenMatchType CalcScreenMatchType();

  static engine::Vector2 GetCanvasSize();
  static float GetCanvasWidth() { return GetCanvasSize().x; }
  static float GetCanvasHeight() { return GetCanvasSize().y; }
  // Returns the element's area relative to the center of the canvas. Its pivot must be centered.
  static engine::Rect GetScreenRect(const engine::Camera& uiCamera,
                                    const engine::RectTransform& rect);
};

}  // namespace racer::core
