#pragma once

#include <string>

#include "engine/scene/scene_object.h"

namespace racer::ui {

// Shows an instance of a template, such as the artwork of a season, in a part of a screen. The
// instance is kept as long as the name is the same, even if the screen is refreshed.
class TemplateImage {
 public:
  // Shows nothing and returns false if the name is empty or there is no such template.
  bool Show(const std::string& name, engine::SceneObject& place);

 private:
  std::string shown;
  engine::Ref<engine::SceneObject> picture;
};

}  // namespace racer::ui
