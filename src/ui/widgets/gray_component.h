#pragma once

#include "engine/ui/graphic.h"

namespace racer::ui {

// Removes the color from the images and texts on an object, and restores it. Gray texts are white
// with a dark outline, to be readable on any background.
//   GrayComponent::SetGray(icon.GetObject(), !isOwned);
class GrayComponent : public engine::Component {
 public:
  static void SetGray(engine::SceneObject& object, bool isGray);
  void SetGray(bool isGray);

  void OnCreated() override;

 private:
  struct Look {
    engine::Ref<engine::Graphic> graphic;
    engine::Ref<engine::Material> material;
    std::string face;  // of a text; empty for images
    engine::Color color;
  };
  std::vector<Look> originals;

  BOOST_DESCRIBE_CLASS(GrayComponent, (Component), (), (), ())
};

}  // namespace racer::ui
