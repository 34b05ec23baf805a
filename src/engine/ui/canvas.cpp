#include "engine/ui/canvas.h"

namespace racer::engine {

RACER_COMPONENT(Canvas);

class CanvasContent {};

Canvas::Canvas() = default;
Canvas::~Canvas() = default;
void Canvas::OnCreated() {}
void Canvas::OnEnabled() {}
void Canvas::OnDisabled() {}

Camera* Canvas::GetCamera() const { return camera.Get(); }
Canvas& Canvas::GetRootCanvas() const { return const_cast<Canvas&>(*this); }
Vector2 Canvas::GetScreenSize() { return ReferenceSize; }
const std::vector<Canvas*>& Canvas::GetAll() {
  static const std::vector<Canvas*> canvases;
  return canvases;
}

}  // namespace racer::engine
