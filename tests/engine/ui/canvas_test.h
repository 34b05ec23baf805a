#pragma once

#include "engine/render/camera.h"
#include "engine/render/picture.h"
#include "engine/ui/canvas.h"
#include "engine/ui/shape.h"
#include "support/engine_test.h"

namespace racer::engine {

// The screen has half the reference size, so a pixel covers two canvas units.
class CanvasTest : public test::EngineTest {
 protected:
  CanvasTest() : EngineTest(MakeOffscreenHost({540, 960})) {
    Camera& camera = SceneObject::Create("camera").AddComponent<Camera>();
    camera.isOrthographic = true;
    camera.orthographicSize = 9.6f;
    camera.background = {0, 0, 0, 1};
    camera.GetTransform().SetPosition({0, 0, -10});
    canvas = &MakeCanvas("canvas");
  }

  static SceneObject& MakeCanvas(const std::string& name) {
    SceneObject& object = SceneObject::CreateRect(name);
    object.AddComponent<Canvas>();
    return object;
  }

  // Places a shape by its upper left corner, as in the layouts of the style guide.
  Shape& Place(Rect place, const std::string& fill, SceneObject* parent = nullptr) {
    SceneObject& object = SceneObject::CreateRect("shape", parent ? parent : canvas.Get());
    object.GetRect()->SetAnchors({0, 1}, {0, 1});
    object.GetRect()->SetPivot({0, 1});
    object.GetRect()->SetSizeDelta({place.width, place.height});
    object.GetRect()->SetAnchoredPosition({place.x, -place.y});
    Shape& shape = object.AddComponent<Shape>();
    shape.SetFill(fill);
    return shape;
  }

  // Returns the color at a point of the reference canvas, from the upper left corner.
  std::string Look(Vector2 point) {
    Run(0);
    const auto pixel =
        ReadScreen().At(static_cast<int>(point.x / 2), static_cast<int>((1920 - point.y) / 2));
    return fmt::format("#{:02X}{:02X}{:02X}", pixel[0], pixel[1], pixel[2]);
  }

  Ref<SceneObject> canvas;
};

}  // namespace racer::engine
