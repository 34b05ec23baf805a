#pragma once

#include "engine/ui/graphic.h"

namespace racer::core {

// A running track seen along its lanes: the upper edge is the horizon. It comes towards the player,
// so that the runners that a view shows above it get on.
class RunningTrack : public engine::Graphic {
 public:
  int lanes = 6;
  float farWidth = 90, nearWidth = 1900, lineWidth = 13;  // near: at the lower edge
  float speed = 3.2f;                                     // bands of the ground a second
  engine::Color farColor, nearColor, lineColor;
  engine::Ref<engine::SceneObject> runners;  // holds the athletes, in the world

  void OnEnabled() override;
  void OnUpdate() override { Redraw(); }

 protected:
  void Draw(engine::GraphicMesh& mesh) override;

 private:
  struct Strip;
  // What lies between two shares of the way from the middle line to the edges, and between two
  // shares of the height below the horizon.
  void AddStrip(engine::GraphicMesh& mesh, const Strip& strip) const;

  BOOST_DESCRIBE_CLASS(RunningTrack, (Graphic),
                       (lanes, farWidth, nearWidth, lineWidth, speed, farColor, nearColor,
                        lineColor, runners),
                       (), ())
};

}  // namespace racer::core
