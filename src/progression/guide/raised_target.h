#pragma once

#include <string>

#include "engine/ui/canvas.h"

namespace racer::progression {

// Puts an element above the rest of the screen for as long as somebody holds it there.
class RaisedTarget : public engine::Component {
 public:
  static RaisedTarget& Raise(engine::SceneObject& target, const std::string& layer, int order);
  void Release();

 private:
  int holders = 0;
  bool isOwnCanvas = false;
  engine::Ref<engine::Canvas> canvas;
  std::string layer;  // of a canvas that was there before
  int order = 0;
  bool overridesOrder = false;

  BOOST_DESCRIBE_CLASS(RaisedTarget, (Component), (), (), ())
};

}  // namespace racer::progression
