#pragma once

#include "engine/ui/graphic.h"

namespace racer::core {

// Draws a running track in perspective, up to the horizon at the upper edge. It moves towards the
// player, so that the athletes in front of it seem to run.
class RunningTrack : public engine::Graphic {
 public:
  int lanes = 6;
  // Widths: of the track at the horizon and at the lower edge, and of a line at the lower edge.
  float farWidth = 90, nearWidth = 1900, lineWidth = 13;
  float speed = 3.2f;  // stripes of the ground per second
  engine::Color farColor, nearColor, lineColor;
  engine::Ref<engine::SceneObject> runners;  // the parent of the athletes, in the 3D world

  void OnEnabled() override;
  void OnUpdate() override { Redraw(); }

 protected:
  void Draw(engine::GraphicMesh& mesh) override;

 private:
  struct Strip;
  // Adds a part of the track in perspective.
  void AddStrip(engine::GraphicMesh& mesh, const Strip& strip) const;

  BOOST_DESCRIBE_CLASS(RunningTrack, (Graphic),
                       (lanes, farWidth, nearWidth, lineWidth, speed, farColor, nearColor,
                        lineColor, runners),
                       (), ())
};

}  // namespace racer::core
