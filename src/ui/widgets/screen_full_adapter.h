#pragma once

#include "engine/scene/rect_transform.h"

namespace racer::ui {

// Enlarges a picture that is narrower than the screen until it covers the width.
class ScreenFullAdapter : public engine::Component {
 public:
  void OnFirstFrame() override;

 private:
  void Fit();

  engine::Vector3 designed{1};  // its scale
  BOOST_DESCRIBE_CLASS(ScreenFullAdapter, (Component), (), (), ())
};

}  // namespace racer::ui
