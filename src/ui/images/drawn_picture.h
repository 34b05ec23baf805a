#pragma once

#include <string>

#include "engine/scene/scene_object.h"

namespace racer::ui {

// What a template draws, such as the look of a season, in a place of a screen. It stays there as
// long as its name does, however often the screen is filled.
class DrawnPicture {
 public:
  // An empty name leaves the place empty, as one does that no template has: then it gives false.
  bool Show(const std::string& name, engine::SceneObject& place);

 private:
  std::string shown;
  engine::Ref<engine::SceneObject> picture;
};

}  // namespace racer::ui
