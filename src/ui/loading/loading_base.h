#pragma once

#include <string>

#include "engine/base/delegate.h"
#include "engine/scene/scene_object.h"

namespace racer::ui {

// Stands on the root of every template that LoadingSystem makes instances of. Whoever gets an
// instance puts it in place with RetPos and gives it back with Recycle, which keeps it for the next
// one.
class LoadingBase : public engine::Component {
 public:
  std::string address;     // of its template
  bool Activated = false;  // somebody has it
  engine::Delegate<void(LoadingBase&)> onRecycle;

  // Position and degrees relative to the parent.
  void RetPos(engine::Vector3 pos, engine::Vector3 rotation, engine::SceneObject* parent);
  // Harmless when it was given back already.
  void Recycle();

 private:
  BOOST_DESCRIBE_CLASS(LoadingBase, (Component), (), (), ())
};

}  // namespace racer::ui
