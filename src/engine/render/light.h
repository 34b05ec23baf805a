#pragma once

#include "engine/scene/transform.h"

namespace racer::engine {

enum class LightKind { Directional, Spot };
BOOST_DESCRIBE_ENUM(LightKind, Directional, Spot)

// Shines along the object's forward axis. Of several directional lights on layers that a camera
// sees the youngest counts, and so do the two youngest spots.
class Light : public Component {
 public:
  LightKind kind = LightKind::Directional;
  Color color{1, 0.941f, 0.847f, 1};
  float intensity = 0.8f;
  float shadowStrength = 0.5f;  // 0: none, 1: no light in the shadow; directional only
  float range = 10;             // spots only: metres, and the full angle of the cone in degrees
  float angle = 40;

  void OnEnabled() override;
  void OnDisabled() override;
  static const std::vector<Light*>& GetAll();  // active and enabled, oldest first

 private:
  BOOST_DESCRIBE_CLASS(Light, (Component), (kind, color, intensity, shadowStrength, range, angle),
                       (), ())
};

// How many texels the maps of shadows may be wide, a power of two.
constexpr int FinestShadow = 2048;
void SetShadowWidth(int most);

// The air of a scene: light from sky and ground, fog, and the sky itself. Of several on layers that
// a camera sees the youngest counts.
class Atmosphere : public Component {
 public:
  Color skyLight{1, 0.965f, 0.925f, 1}, groundLight{0.945f, 0.847f, 0.776f, 1};
  float lightPower = 0.57f;

  Color fogColor;
  float fogNear = 0, fogFar = 0;  // metres; no fog when far is not above near

  // Drawn behind everything by cameras that clear their picture; the bottom colour is the
  // horizon's.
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
