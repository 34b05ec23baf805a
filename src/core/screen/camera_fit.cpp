#include "core/screen/camera_fit.h"

#include "core/kits/screen_kit.h"
#include "engine/render/camera.h"

namespace racer::core {

RACER_COMPONENT(ResizeCamera);
RACER_COMPONENT(VertMinusCameraFov);

using engine::Camera;
using engine::Ref;

void ResizeCamera::OnCreated() {
  constexpr float designAspect = 0.5625f, designSize = 9.6f;
  const float size = designAspect / ScreenKit::GetAspectRatio() * designSize;
  Ref(GetComponent<Camera>())->orthographicSize = std::max(size, minSize);
}

float VertMinusCameraFov::AdjustFieldOfView(float vfov) {
  const bool isWide = ScreenKit::CalcScreenMatchType() == ScreenKit::ScreenMatchType::Height;
  const float designTimeWidth = isWide ? 1440 : 1080, designTimeHeight = 1920;
  const float halfWidth = std::tan(glm::radians(vfov) / 2) * designTimeWidth / designTimeHeight;
  return glm::degrees(2 * std::atan(halfWidth / ScreenKit::GetAspectRatio()));
}

void VertMinusCameraFov::OnFirstFrame() {
  Ref(GetComponent<Camera>())->fieldOfView = AdjustFieldOfView(designTimeVerticalFieldOfView);
}

}  // namespace racer::core
