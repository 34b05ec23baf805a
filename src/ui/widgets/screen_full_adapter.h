#pragma once

#include "engine/scene/rect_transform.h"

namespace racer::ui {

// Scales up an image that is narrower than the screen, so that it fills the width.
class ScreenFullAdapter : public engine::Component {
 public:
  void OnFirstFrame() override;

 private:
  void Fit();

  engine::Vector3 designed{1};  // the original scale
  BOOST_DESCRIBE_CLASS(ScreenFullAdapter, (Component), (), (), ())
};

}  // namespace racer::ui
