/*
 * Fits cameras to the screen's aspect ratio, its width divided by its height. ResizeCamera reacts
 * to screen changes, while VertMinusCameraFov recalculates constantly.
 */
#include "core/screen/camera_fit.h"

#include "core/kits/screen_kit.h"
#include "engine/render/camera.h"
#include "engine/ui/screen_change.h"

namespace racer::core {

RACER_COMPONENT(ResizeCamera);
RACER_COMPONENT(VertMinusCameraFov);

using engine::Camera;

void ResizeCamera::OnCreated() {
  engine::ScreenChange() += engine::Bind<&ResizeCamera::Fit>(this);
  Fit();
}

void ResizeCamera::Fit() {
  constexpr float designAspect = 0.5625f, designSize = 9.6f;
  // A narrower screen needs a larger size for the same width: an aspect of 0.45 gives 0.5625 /
  // 0.45 * 9.6 = 12.
  const float size = designAspect / ScreenKit::GetAspectRatio() * designSize;
  Require<Camera>().orthographicSize = std::max(size, minSize);
}

float VertMinusCameraFov::AdjustFieldOfView(float vfov) {
  const bool isWide = ScreenKit::CalcScreenMatchType() == ScreenKit::ScreenMatchType::Height;
  const float designTimeWidth = isWide ? 1440 : 1080, designTimeHeight = 1920;
  const float designAspect = designTimeWidth / designTimeHeight;
  // The lower limit of 1 keeps the designed height on wider screens. For a design width of 1080
  // and an aspect of 0.45, the zoom is 1.25, and 60 degrees become about 71.6.
  const float zoom = std::max(designAspect / ScreenKit::GetAspectRatio(), 1.0f);
  return glm::degrees(2 * std::atan(std::tan(glm::radians(vfov) / 2) * zoom));
}

engine::Tween VertMinusCameraFov::Zoom(float vfov, float seconds) {
  // Animates the designed value, because Fit would overwrite a change to the camera itself.
  return engine::Tween::To(
      *this, [this] { return designTimeVerticalFieldOfView; },
      [this](float view) { designTimeVerticalFieldOfView = view; }, vfov, seconds);
}

void VertMinusCameraFov::Fit() {
  Require<Camera>().fieldOfView = AdjustFieldOfView(designTimeVerticalFieldOfView);
}

}  // namespace racer::core
