#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/render/camera.h"
#include "engine/scene/rect_transform.h"

namespace racer::engine {

class CanvasContent;

// The root of interface elements. A canvas without another canvas above it fills the view of the
// interface camera: it is 1080 units wide on phones (9:16 and taller) and 1920 high on wider
// screens. It is in the 3D world, 10 units in front of the camera, so that world sprites can fly to
// its elements.
//
// Canvases are drawn by sorting layer, then by order, then in the order of their creation. Touches
// go to the canvas on top. A canvas inside another canvas is drawn as a part of it, unless it
// overrides the order.
class Canvas : public Component {
 public:
  static constexpr Vector2 ReferenceSize{1080, 1920};
  static constexpr float Distance = 10;         // from the camera
  static constexpr float DefaultScale = 0.01f;  // world units per canvas unit, without a camera

  // The camera that shows the canvas. If null, the uppermost orthographic camera that draws on the
  // screen is used.
  Ref<Camera> camera;
  Camera* GetCamera() const;  // null: the canvas is not drawn

  int GetOrder() const { return order; }
  void SetOrder(int value);
  // "Default", or "UI", which is drawn above "Default".
  const std::string& GetSortingLayer() const { return sortingLayer; }
  void SetSortingLayer(std::string value);
  // Whether a canvas inside another one is drawn separately, by its own layer and order.
  bool OverridesOrder() const { return overridesOrder; }
  void SetOverridesOrder(bool value);

  // Returns the outermost canvas around this one, or the canvas itself.
  Canvas& GetRootCanvas() const;
  // Returns the size of a root canvas on this screen.
  static Vector2 GetScreenSize();

  // Returns the canvases that are not drawn as part of another canvas, in drawing order.
  static const std::vector<Canvas*>& GetAll();
  CanvasContent& GetContent() { return *content; }

  Canvas();
  ~Canvas() override;
  void OnEnabled() override;
  void OnDisabled() override;

  // Makes a root canvas fill its camera's view. Called when it is enabled and before each layout.
  void FitToScreen();

 private:
  struct View {
    Vector2 size{0};
    Vector3 center{0};
    Quaternion rotation{1, 0, 0, 0};
    float scale = 0;
    friend bool operator==(const View&, const View&) = default;
  };
  View GetView() const;

  int order = 0;
  std::string sortingLayer = "UI";
  bool overridesOrder = false;
  View fitted;
  std::unique_ptr<CanvasContent> content;

  BOOST_DESCRIBE_CLASS(Canvas, (Component), (camera), (), (order, sortingLayer, overridesOrder))
};

}  // namespace racer::engine
