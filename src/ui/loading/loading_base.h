#pragma once

#include <string>

#include "engine/base/delegate.h"
#include "engine/scene/scene_object.h"

namespace racer::ui {

// Required on the root of every template that LoadingSystem instantiates. The caller places an
// instance with RetPos and returns it with Recycle, which keeps it for reuse.
class LoadingBase : public engine::Component {
 public:
  std::string address;     // of its template
  bool Activated = false;  // in use
  engine::Delegate<void(LoadingBase&)> onRecycle;

  // Places the instance. Position and rotation are relative to the parent, and the rotation is in
  // degrees.
  void RetPos(engine::Vector3 pos, engine::Vector3 rotation, engine::SceneObject* parent);
  // Does nothing if the instance has already been returned.
  void Recycle();

 private:
  BOOST_DESCRIBE_CLASS(LoadingBase, (Component), (), (), ())
};

}  // namespace racer::ui
