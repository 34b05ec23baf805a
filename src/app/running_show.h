#pragma once

#include <string>
#include <vector>

#include "engine/animation/animator.h"
#include "engine/render/camera.h"
#include "engine/scenery/scenery.h"

namespace racer::app {

// Athletes who run along a track, with the camera behind them: what a race looks like before there
// is one.
class RunningShow : public engine::Component {
 public:
  void Setup(const std::string& theme);
  void OnUpdate() override;

 private:
  struct Runner {
    engine::Ref<engine::Transform> place;
    float lane, start, speed;
  };
  void Place(engine::Transform& object, float distance, float lane) const;
  void AddRunner(const char* species, float lane, float start);

  engine::TrackLine line;
  std::vector<Runner> runners;
  engine::Ref<engine::Camera> camera;
  float seconds = 0;
};

RunningShow& ShowRunners(const std::string& theme);

}  // namespace racer::app
