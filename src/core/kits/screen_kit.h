#pragma once

#include "engine/scene/rect_transform.h"

namespace racer::engine {
class Camera;
}

namespace racer::core {

// The size of the screen as the interface sees it: 1080 wide on phones, 1920 high on wider screens.
class ScreenKit {
 public:
  enum class ScreenMatchType { Width, Height };

  static float GetAspectRatio();  // width by height
  static ScreenMatchType CalcScreenMatchType();

  static engine::Vector2 GetCanvasSize();
  static float GetCanvasWidth() { return GetCanvasSize().x; }
  static float GetCanvasHeight() { return GetCanvasSize().y; }
  // Of an element with its pivot in the middle; seen from the middle of the canvas.
  static engine::Rect GetScreenRect(const engine::Camera& uiCamera,
                                    const engine::RectTransform& rect);
};

}  // namespace racer::core
