/*
 * Derives the canvas fit from the host's pixel size and maps an element's world position through
 * the camera into canvas units.
 */
#include "core/kits/screen_kit.h"

#include "engine/loop/engine.h"
#include "engine/ui/canvas.h"

namespace racer::core {

using engine::Canvas;
using engine::Vector2;

float ScreenKit::GetAspectRatio() {
  const Vector2 pixels = engine::Engine::Instance().GetHost().GetScreenSize();
  return pixels.x / pixels.y;
}

ScreenKit::ScreenMatchType ScreenKit::CalcScreenMatchType() {
  constexpr float reference = Canvas::ReferenceSize.x / Canvas::ReferenceSize.y;
  // A screen of exactly the reference ratio matches by width.
  return GetAspectRatio() > reference ? ScreenMatchType::Height : ScreenMatchType::Width;
}

Vector2 ScreenKit::GetCanvasSize() { return Canvas::GetScreenSize(); }

engine::Rect ScreenKit::GetScreenRect(const engine::Camera& uiCamera,
                                      const engine::RectTransform& rect) {
  const Vector2 seen(uiCamera.WorldToViewport(rect.GetPosition())), size = rect.GetSize();
  // Subtracting 0.5 puts the origin at the canvas center: 0.75 on a 1080-wide canvas is 270, and a
  // 100-wide element's corner is 220.
  const Vector2 corner = (seen - Vector2(0.5f)) * GetCanvasSize() - size / 2.0f;
  return {corner.x, corner.y, size.x, size.y};
}

}  // namespace racer::core
