/*
 * Gathers what the shaders need to know about one image, first from the camera, then from an
 * atmosphere, then from the lights. Both searches skip objects outside the camera's layers and run
 * backwards through lists that are oldest first, so the newest match wins. Values without a match
 * keep their zero defaults.
 */
#include "engine/render/frame_data.h"

#include "engine/render/camera.h"
#include "engine/render/color_space.h"
#include "engine/render/light.h"

namespace racer::engine {
namespace {

bool Sees(const Camera& camera, const Component& component) {
  // The shift binds tighter than the &, so an object on layer 3 is seen if bit 3 (value 8) is set.
  return camera.layers >> component.GetObject().GetLayer() & 1;
}

Vector4 Linear(const Color& color, float power) { return Vector4(ToLinear(color) * power, 0); }

}  // namespace

const Atmosphere* FindAtmosphere(const Camera& camera) {
  const auto& all = Atmosphere::GetAll();
  const auto found = std::find_if(all.rbegin(), all.rend(),
                                  [&](const Atmosphere* air) { return Sees(camera, *air); });
  return found == all.rend() ? nullptr : *found;
}

FrameData::FrameData(const Camera& camera)
    : viewProjection(camera.GetProjection() * camera.GetView()),
      eye(camera.GetTransform().GetPosition(), camera.isOrthographic),
      forward(camera.GetTransform().GetForward(), 0) {
  if (const Atmosphere* air = FindAtmosphere(camera)) {
    skyLight = Linear(air->skyLight, air->lightPower);
    groundLight = Linear(air->groundLight, air->lightPower);
    if (air->fogFar > air->fogNear) {
      fogColor = Vector4(ToLinear(air->fogColor), 1);
      // The test above keeps the divisor positive. Near 10 and far 60 give a factor of 0.02.
      fogRange = {air->fogNear, 1 / (air->fogFar - air->fogNear), 0, 0};
    }
  }
  bool hasSun = false;
  std::size_t spots = 0;
  const auto& lights = Light::GetAll();
  for (auto at = lights.rbegin(); at != lights.rend(); ++at) {
    const Light& light = **at;
    if (!Sees(camera, light)) continue;
    const Vector3 direction = -light.GetTransform().GetForward();
    const Vector4 color = Linear(light.color, light.intensity);
    // The exchange runs for directional lights only, so a spot cannot take the sun's place. Older
    // directional lights fail both tests.
    if (light.kind == LightKind::Directional && !std::exchange(hasSun, true)) {
      lightDirection = Vector4(direction, light.shadowStrength);
      lightColor = color;
    } else if (light.kind == LightKind::Spot && spots < MaxSpots && light.range > 0) {
      spotPosition[spots] = Vector4(light.GetTransform().GetPosition(), 1 / light.range);
      // Half of the full angle: 40 degrees give cos(20°), about 0.94.
      spotDirection[spots] = Vector4(direction, std::cos(glm::radians(light.angle) / 2));
      spotColor[spots++] = color;
    }
  }
}

}  // namespace racer::engine
