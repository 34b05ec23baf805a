#pragma once

#include "engine/animation/clip.h"
#include "engine/scene/transform.h"

namespace racer::engine {

// Creates the object for a node or joint of a model. Without a parent, the object stays outside the
// scene.
inline SceneObject& MakeNode(const std::string& name, const JointPose& pose, SceneObject* parent,
                             int layer) {
  SceneObject& object = SceneObject::CreateDormant(name, false);
  object.SetLayer(layer);
  object.GetTransform().SetLocalPosition(pose.position);
  object.GetTransform().SetLocalRotation(pose.rotation);
  object.GetTransform().SetLocalScale(pose.scale);
  if (parent) object.SetParent(parent, false);
  return object;
}

}  // namespace racer::engine
