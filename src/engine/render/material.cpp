#include "engine/render/material.h"

namespace racer::engine {

Material& Material::Create(const Surface& surface) { return *new Material(surface); }

Color* Material::FindColor(std::string_view property) {
  for (const char* name : {"_Color", "_BaseColor", "_Main_Tex_Color", "_TintColor"}) {
    if (property == name) return &color;
  }
  return nullptr;
}

float* Material::FindFloat(std::string_view property) {
  if (property == "_ColorToWhite") return &whiteness;
  if (property == "_Float15") return &color.a;
  return nullptr;
}

}  // namespace racer::engine
