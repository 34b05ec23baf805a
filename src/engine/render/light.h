#pragma once

#include "engine/scene/transform.h"

namespace racer::engine {

enum class LightKind { Directional, Spot };
BOOST_DESCRIBE_ENUM(LightKind, Directional, Spot)

// Shines along the object's forward axis. Among the lights on its layers, a camera uses the
// directional light and the two spots that were enabled last.
class Light : public Component {
 public:
  LightKind kind = LightKind::Directional;
  Color color{1, 0.941f, 0.847f, 1};
  float intensity = 0.8f;
  float shadowStrength = 0.5f;  // 0 to 1; for directional lights only
  float range = 10;             // in meters; for spots only
  float angle = 40;             // full angle of the cone in degrees; for spots only

  void OnEnabled() override;
  void OnDisabled() override;
  static const std::vector<Light*>& GetAll();  // active and enabled, oldest first

 private:
  BOOST_DESCRIBE_CLASS(Light, (Component), (kind, color, intensity, shadowStrength, range, angle),
                       (), ())
};

// The largest width of shadow maps in texels. SetShadowWidth can lower it to another power of two.
constexpr int MaxShadowWidth = 2048;
void SetShadowWidth(int most);

// The ambient light, fog and sky of a scene. A camera uses the Atmosphere on its layers that was
// enabled last.
class Atmosphere : public Component {
 public:
  Color skyLight{1, 0.965f, 0.925f, 1}, groundLight{0.945f, 0.847f, 0.776f, 1};
  float lightPower = 0.57f;

  Color fogColor;
  float fogNear = 0, fogFar = 0;  // in meters; no fog unless far is greater than near

  // If true, cameras with clearsColor draw the sky behind everything else. skyBottom is the color
  // at the horizon.
  bool showsSky = false;
  Color skyTop, skyMiddle, skyBottom;

  void OnEnabled() override;
  void OnDisabled() override;
  static const std::vector<Atmosphere*>& GetAll();  // active and enabled, oldest first

 private:
  BOOST_DESCRIBE_CLASS(Atmosphere, (Component),
                       (skyLight, groundLight, lightPower, fogColor, fogNear, fogFar, showsSky,
                        skyTop, skyMiddle, skyBottom),
                       (), ())
};

}  // namespace racer::engine
