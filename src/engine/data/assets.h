#pragma once

#include <string_view>
#include <typeinfo>

#include "engine/base/object.h"

// Assets as objects, found by name and loaded once: FindAsset<Sprite>("icon_coins"). A template's
// field of type Ref<Sprite> takes the same names. Each class of assets says in its .cpp how one is
// loaded:
//   RACER_ASSET(Sprite, &LoadSprite);  // Sprite* LoadSprite(std::string_view name)
namespace racer::engine {

// Gives a new object, or null when there is none of that name.
using AssetLoader = Object* (*)(std::string_view name);
bool RegisterAsset(const std::type_info& type, AssetLoader loader);
bool HasAssetLoader(const std::type_info& type);

#define RACER_ASSET(Class, loader)                                                            \
  [[maybe_unused]] static const bool registeredAsset##Class = ::racer::engine::RegisterAsset( \
      typeid(Class),                                                                          \
      [](std::string_view name) { return static_cast<::racer::engine::Object*>((loader)(name)); })

// Kept until it is destroyed or the engine ends; null when there is none of that name.
Object* FindAsset(const std::type_info& type, std::string_view name);
template <class T>
T* FindAsset(std::string_view name) {
  return static_cast<T*>(FindAsset(typeid(T), name));
}

}  // namespace racer::engine
