#pragma once

#include "engine/scene/rect_transform.h"

namespace racer::engine {

class Camera;

// Put it on the object of an opaque image. While the image covers the whole screen, the world
// behind the interface is not drawn.
class ScreenCover : public Component {
 public:
  void OnEnabled() override;
  void OnDisabled() override;

  // Returns the interface camera that hides everything drawn before it, or null if the world is
  // visible.
  static const Camera* FindCamera();

 private:
  bool IsCovering() const;

  BOOST_DESCRIBE_CLASS(ScreenCover, (Component), (), (), ())
};

}  // namespace racer::engine
