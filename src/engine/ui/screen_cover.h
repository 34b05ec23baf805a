#pragma once

#include "engine/scene/rect_transform.h"

namespace racer::engine {

class Camera;

// Stands beside an opaque picture. While its rectangle covers the whole screen, nothing that lies
// behind the interface is drawn.
class ScreenCover : public Component {
 public:
  void OnEnabled() override;
  void OnDisabled() override;

  // The camera of the interface whose picture hides all that was drawn before it; null when the
  // world can be seen.
  static const Camera* FindCamera();

 private:
  bool IsCovering() const;

  BOOST_DESCRIBE_CLASS(ScreenCover, (Component), (), (), ())
};

}  // namespace racer::engine
