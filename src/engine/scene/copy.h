#pragma once

#include "engine/scene/transform.h"

namespace racer::engine {

// Deep copies of a template or of a live object: references inside the subtree point into the copy,
// others stay; the name gets "(Clone)" behind it, the own active flag is kept. Creation hooks run
// before the call returns, unless the copy or its parent is inactive. Event subscribers made by
// code are not copied.
SceneObject& Instantiate(const SceneObject& source, SceneObject* parent = nullptr);
// At a pose in the world.
SceneObject& Instantiate(const SceneObject& source, Vector3 position, const Quaternion& rotation,
                         SceneObject* parent = nullptr);
// Outside the scene: a template made of an object.
SceneObject& InstantiateDormant(const SceneObject& source);

// Copies the component's whole object and gives the copy's component.
template <class T>
T& Instantiate(const T& source,
               SceneObject* parent = nullptr) requires std::is_base_of_v<Component, T> {
  const auto& all = source.GetObject().GetAllComponents();
  const auto index = std::find(all.begin(), all.end(), &source) - all.begin();
  return static_cast<T&>(*Instantiate(source.GetObject(), parent).GetAllComponents()[index]);
}

}  // namespace racer::engine
