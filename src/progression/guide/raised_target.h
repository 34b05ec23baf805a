#pragma once

#include <string>

#include "engine/ui/canvas.h"

namespace racer::progression {

// Raises an element above the rest of the screen until each Raise() is matched by a Release().
class RaisedTarget : public engine::Component {
 public:
  static RaisedTarget& Raise(engine::SceneObject& target, const std::string& layer, int order);
  void Release();

 private:
  int holders = 0;
  bool isOwnCanvas = false;
  engine::Ref<engine::Canvas> canvas;
  // The values that the canvas had before Raise(). Not needed if Raise() has created the canvas.
  std::string layer;
  int order = 0;
  bool overridesOrder = false;

  BOOST_DESCRIBE_CLASS(RaisedTarget, (Component), (), (), ())
};

}  // namespace racer::progression
