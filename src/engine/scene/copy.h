#pragma once

#include "engine/scene/transform.h"

namespace racer::engine {

// Makes a deep copy of a template or a live object. References to objects inside the subtree are
// redirected to their copies; other references are kept. The copy has the active flag of the
// source, and its name with "(Clone)" appended. OnCreated runs before the call returns, unless the
// copy or its parent is inactive. Event subscribers added by code are not copied.
SceneObject& Instantiate(const SceneObject& source, SceneObject* parent = nullptr);
// Places the copy at a position in world space.
SceneObject& Instantiate(const SceneObject& source, Vector3 position, const Quaternion& rotation,
                         SceneObject* parent = nullptr);
// Makes a copy outside the scene, for use as a template.
SceneObject& InstantiateDormant(const SceneObject& source);

// Copies the component's whole object and returns the copied component.
template <class T>
T& Instantiate(const T& source,
               SceneObject* parent = nullptr) requires std::is_base_of_v<Component, T> {
  const auto& all = source.GetObject().GetAllComponents();
  const auto index = std::ranges::find(all, &source) - all.begin();
  return static_cast<T&>(*Instantiate(source.GetObject(), parent).GetAllComponents()[index]);
}

}  // namespace racer::engine
