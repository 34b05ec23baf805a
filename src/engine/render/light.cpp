/*
 * Keeps one list per component type, which components join when enabled and leave when disabled.
 */
#include "engine/render/light.h"

namespace racer::engine {

RACER_COMPONENT(Light);
RACER_COMPONENT(Atmosphere);

namespace {

template <class T>
std::vector<T*>& All() {
  static std::vector<T*> all;
  return all;
}

}  // namespace

const std::vector<Light*>& Light::GetAll() { return All<Light>(); }
void Light::OnEnabled() { All<Light>().push_back(this); }
// Erasing keeps the order of the others, which FrameData needs to find the lights enabled last.
void Light::OnDisabled() { std::erase(All<Light>(), this); }

const std::vector<Atmosphere*>& Atmosphere::GetAll() { return All<Atmosphere>(); }
void Atmosphere::OnEnabled() { All<Atmosphere>().push_back(this); }
void Atmosphere::OnDisabled() { std::erase(All<Atmosphere>(), this); }

}  // namespace racer::engine
