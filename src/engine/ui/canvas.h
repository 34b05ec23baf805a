#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/render/camera.h"
#include "engine/scene/rect_transform.h"

namespace racer::engine {

class CanvasContent;

// The ground that interface elements stand on. A canvas without another one above it fills the view
// of the interface camera: its rectangle is 1080 wide on phones (9:16 and taller) and 1920 high on
// wider screens. It stands in the world, 10 in front of the camera, so that world sprites can fly
// to its elements.
//
// Canvases are drawn by layer, then by order, then in the order of their creation; touches follow
// the same order. A canvas inside another one is a part of it unless it overrides the order.
class Canvas : public Component {
 public:
  static constexpr Vector2 ReferenceSize{1080, 1920};

  // The camera that shows it. None: the uppermost orthographic one that sees the object's layer.
  Ref<Camera> camera;
  Camera* GetCamera() const;

  int GetOrder() const { return order; }
  void SetOrder(int value) { order = value; }
  // "Default", or "UI" above it; the world's sprites use the same names.
  const std::string& GetSortingLayer() const { return sortingLayer; }
  void SetSortingLayer(std::string value) { sortingLayer = std::move(value); }
  bool OverridesOrder() const { return overridesOrder; }
  void SetOverridesOrder(bool value) { overridesOrder = value; }

  // The one around it that has no other above it; itself if there is none.
  Canvas& GetRootCanvas() const;
  // The size of a canvas on this screen.
  static Vector2 GetScreenSize();

  // All that are active, in the order in which they are drawn.
  static const std::vector<Canvas*>& GetAll();

  Canvas();
  ~Canvas() override;
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  friend class CanvasSystem;

  int order = 0;
  std::string sortingLayer = "UI";
  bool overridesOrder = false;
  std::unique_ptr<CanvasContent> content;

  BOOST_DESCRIBE_CLASS(Canvas, (Component), (camera), (), (order, sortingLayer, overridesOrder))
};

}  // namespace racer::engine
