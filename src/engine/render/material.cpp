/*
 * Creates materials, either from a given surface or by name from a JSON asset, and maps property
 * names used in assets to fields that callers can then change in place.
 */
#include "engine/render/material.h"

#include "engine/base/find_value.h"
#include "engine/data/assets.h"
#include "engine/data/read_asset.h"

namespace racer::engine {
namespace {

Material* LoadMaterial(std::string_view name) {
  std::map<std::string, Surface, std::less<>> surfaces;
  ReadAsset("materials.json", surfaces);
  const auto* const found = FindValue(surfaces, name);
  return found ? &Material::Create(*found) : nullptr;
}
RACER_ASSET(Material, &LoadMaterial);

}  // namespace

// Copies only the surface, so the new material starts as shared even if it is copied from a
// renderer's own.
Material& Material::Create(const Surface& surface) { return *new Material(surface); }

Color* Material::FindColor(std::string_view property) {
  for (const char* name : {"_Color", "_BaseColor", "_Main_Tex_Color", "_TintColor"}) {
    if (property == name) return &color;
  }
  return nullptr;
}

float* Material::FindFloat(std::string_view property) {
  if (property == "_ColorToWhite") return &whiteness;
  // This name reaches the alpha alone, without the rest of the color.
  if (property == "_Float15") return &color.a;
  return nullptr;
}

}  // namespace racer::engine
